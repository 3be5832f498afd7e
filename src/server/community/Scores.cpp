// Match results, the leaderboards made of them, and the tally of daily challenges.
#include "engine/core/Encoding.h"
#include "engine/core/Str.h"
#include "server/Server.h"
#include "server/base/Clock.h"
#include "server/base/Crypto.h"
#include "server/community/Board.h"
#include "server/community/Community.h"
#include "server/web/Form.h"

using namespace Community;

namespace {

constexpr int kFewestPoints = -1;
constexpr int kMostPoints = 2;
/// Results carry no match id, so this is all that stands against one sent over and over.
constexpr int kResultsPerHour = 60;
/// A challenge may be finished offline, and is reported at the next port.
constexpr int kChallengeGraceDays = 8;

// The pair as primary key is what lets CompleteChallenge count a challenge once for each account.
constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS challenges_done (
    account INTEGER REFERENCES accounts ON DELETE CASCADE,
    challenge INTEGER,
    PRIMARY KEY (account, challenge)))";

/// Year times 100 plus month, as the game counts periods.
int CurrentMonth() { return *Str::ParseInt(Str::Replace(Clock::DateText(Clock::Now()).substr(0, 7), "-", "")); }
// Month 0 stands for the current one, so in December 2026 it gives "month202612".
std::string MonthBoard(int64_t month) { return fmt::format("month{}", month == 0 ? CurrentMonth() : month); }

// Joins the named fields in the order given, then the session's id and key and the server's salt,
// and compares the MD5 of that with the one sent. There are no separators, so the order in each
// caller's list is part of the agreement with the game.
void CheckHash(Server& server, const Form& form, std::initializer_list<const char*> fields) {
  std::string signedText;
  for (const char* field : fields) signedText += form.Text(field);
  signedText += form.Text("SessionID") + form.Text("SessionKey") + server.options.saveSalt;
  if (!Crypto::Equal(Encoding::Md5(signedText), form.Digest("SessionHash"))) throw Refusal();
}

// Enters one player's result on up to four boards of players and three of clans. The hash is
// checked before the result counts towards the hourly limit, so a form with a wrong hash uses none
// of it.
std::string AddScore(Server& server, Throttle& results, const Form& form, const Account& account) {
  CheckHash(server, form, {"AddPoints", "Type"});
  const int type = int(form.Int("Type", 1, kLastScoreType));
  const int64_t points = form.Int("AddPoints", kFewestPoints, kMostPoints);
  const int64_t tournamentPoints = form.Int("TournamentPoints", kFewestPoints, kMostPoints);
  results.Check(account.email);
  results.Count(account.email);

  if (!form.Flag("NotSetPoints")) {
    // The clan is the one he belongs to now; points already entered stay with a clan when a member
    // leaves it.
    const std::optional<Clan> clan = form.Flag("ClansOnlyGame") ? ClanOf(server, account.id) : std::nullopt;
    // A match of type 3 in December 2026 goes on "TOTAL", "3" and "month202612". Clans use the
    // same names, and only the ofClans flag keeps the two kinds apart.
    for (const std::string& name : {std::string("TOTAL"), std::to_string(type), MonthBoard(0)}) {
      Board{server.db, name}.AddGame(account.id, points);
      if (clan) Board{server.db, name, true}.AddGame(clan->id, points);
    }
  }
  // The tournament has its own points and its own flag, so a match that leaves the ordinary boards
  // alone may still count here. There is no clan board for it.
  const std::optional<std::string> tournament = TournamentBoard(server, type);
  if (tournament && !form.Flag("NotSetTournamentPoints"))
    Board{server.db, *tournament}.AddGame(account.id, tournamentPoints);
  return "<ADDSCORE_OK>";
}

// Boards on which the player has no standing are left out, so the reply may lack any of the keys.
std::string OwnScore(Server& server, const Form&, const Account& account) {
  std::vector<std::string> fields;
  const auto add = [&](const std::string& key, const std::string& board) {
    if (const auto own = Board{server.db, board}.StandingOf(account.id)) {
      fields.push_back(
          fmt::format("GAMES_{0}={1},POINTS_{0}={2},POSITION_{0}={3}", key, own->games, own->points, own->position));
    }
  };
  add("TOTAL", "TOTAL");
  add("MONTHLY", MonthBoard(0));
  if (const std::optional<std::string> tournament = TournamentBoard(server)) add("TOURNAMENT", *tournament);
  for (int type = 1; type <= kLastScoreType; ++type) add(std::to_string(type), std::to_string(type));
  return fields.empty() ? "<NO_SCORE_PLAYER>" : Block("SCORE_PLAYER", Str::Join(fields, ","));
}

/// The form's board type as it is safe to repeat: "TOTAL", "monthly" or a score type.
std::string TypeOf(const Form& form) {
  const std::string& type = form.Text("Type");
  return type == "TOTAL" || type == "monthly" ? type : std::to_string(form.Int("Type", 1, kLastScoreType));
}

std::string Standings(const Board& board, const Form& form, int64_t own) {
  // The player's own row is added only below the shown ones, so he is not listed twice.
  return board.Rows(board.Top()) + (form.Flag("IncludePlayerScore") ? board.RowBelowTop(own) : "");
}

// Board names are compared as text. Month names all have six digits and so sort by date, "TOTAL",
// the types and "challenge" sort before 'month', and "tournament7" sorts after "month202612". The
// current month is left out by the strict comparison. With no past month, min and max still give
// one row, of nulls, which turn into 0.
std::string PastMonths(Database& db, bool ofClans) {
  const auto months =
      db.First("SELECT min(board), max(board) FROM scores WHERE of_clans = ? AND board > 'month' AND board < ?",
               ofClans, MonthBoard(0));
  const auto number = [&](size_t column) {
    return months->IsNull(column) ? "0" : Str::Replace(months->Text(column), "month", "");
  };
  return fmt::format("<PAST_PERIOD_MIN={}><PAST_PERIOD_MAX={}>", number(0), number(1));
}

std::string Leaderboard(Server& server, bool ofClans, const Form& form, const Account& account) {
  const std::string type = TypeOf(form);
  const Board board{server.db, type == "monthly" ? MonthBoard(form.Int("PastPeriod", 0)) : type, ofClans};
  // A player without a clan asks for the row of clan 0, which no clan has, as ids start at 1.
  const int64_t own = ofClans ? ClanOf(server, account.id).value_or(Clan()).id : account.id;
  // The block is named after the type asked for, so a past month comes back as LEADERBOARDmonthly
  // and not under its board's name.
  return Block("LEADERBOARD" + type, Standings(board, form, own)) + PastMonths(server.db, ofClans);
}

// Ranks a clan's members among themselves on a players' board, so the positions differ from those
// on the whole board.
std::string ClanMembers(Server& server, const Form& form, const Account&) {
  const Board board{server.db, TypeOf(form)};
  std::vector<Board::Standing> members;
  for (const auto& row :
       server.db.Query("SELECT account FROM clan_members WHERE clan = ? ORDER BY seniority", form.Int("ClanId"))) {
    // A member who has not played on this board is still listed, with zero games and points. He
    // comes above one whose points are negative.
    members.push_back(board.StandingOf(row.Int(0)).value_or(Board::Standing{row.Int(0)}));
  }
  if (members.empty()) return Result("GetClanMembers_ClanNotFound");
  const auto rank = [](const Board::Standing& member) { return std::pair(-member.points, member.games); };
  // The stable sort leaves equals in the order of the query, the longest in the clan first.
  std::ranges::stable_sort(members, {}, rank);
  // Equals share a position and the next ones skip: points 5, 5, 4 with the same number of games
  // give 1, 1, 3.
  for (size_t i = 0; i < members.size(); ++i) {
    const bool isEqual = i > 0 && rank(members[i]) == rank(members[i - 1]);
    members[i].position = isEqual ? members[i - 1].position : int64_t(i) + 1;
  }
  return Block("LEADERBOARD" + board.name, board.Rows(members)) + Result("OK");
}

// A challenge's id is its day's number, and players east of Greenwich are a day ahead.
std::string CompleteChallenge(Server& server, const Form& form, const Account& account) {
  // Whole days since the start of 1970 in UTC. On day 20000 the ids 19992 to 20001 are accepted.
  const int64_t today = Clock::Now() / Clock::kDay;
  const int64_t challenge = form.Int("ChallangeId", today - kChallengeGraceDays, today + 1);
  // A repeated report inserts nothing and adds no point, yet still gets OK, so the game can send
  // it again after a lost reply.
  if (server.db.Execute("INSERT OR IGNORE INTO challenges_done VALUES (?, ?)", account.id, challenge)) {
    Board{server.db, "challenge"}.AddGame(account.id, 1);
  }
  return "<OK>";
}

}  // namespace

void Community::InstallScores(Server& server) {
  Board::Define(server.db);
  server.db.Define(kTables);
  // The handler holds the throttle by shared pointer, so copies of the handler count against the
  // same limit and keep it alive.
  const auto results = std::make_shared<Throttle>(kResultsPerHour, Clock::kHour);
  server.actions.Add("Multi_AddPlayerScore", [&server, results](const Form& form, const Account& account) {
    return AddScore(server, *results, form, account);
  });
  // Only the hash is checked; nothing about the match is stored, and AddScore does not ask for an
  // earlier start.
  server.actions.Add("Multi_StartingGame", [&server](const Form& form, const Account&) {
    CheckHash(server, form, {"PlayersIDs", "PlayersTypes"});
    return "<STARTINGGAME_OK>";
  });
  server.actions.AddQuestion("Multi_GetPlayerScore", std::bind_front(OwnScore, std::ref(server)));
  server.actions.AddQuestion("Multi_GetScoreLeaderboard", std::bind_front(Leaderboard, std::ref(server), false));
  server.actions.AddQuestion("Multi_GetScoreClanLeaderboard", std::bind_front(Leaderboard, std::ref(server), true));
  server.actions.AddQuestion("Multi_GetClanMembers", std::bind_front(ClanMembers, std::ref(server)));
  server.actions.Add("CompletedChallangeOfTheDay", std::bind_front(CompleteChallenge, std::ref(server)));
  server.actions.AddQuestion("GetChallangeOfTheDayLeaderboard", [&server](const Form& form, const Account& account) {
    return Block("LEADERBOARD", Standings({server.db, "challenge"}, form, account.id));
  });
}
