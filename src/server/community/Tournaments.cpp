// One tournament runs at a time. Where the operator has planned none there is a weekly one, from Monday to
// Monday; the calendar is filled in, and prizes are paid, whenever somebody asks.
#include <regex>

#include "engine/core/Encoding.h"
#include "engine/core/Str.h"
#include "server/Command.h"
#include "server/Server.h"
#include "server/accounts/Catalogue.h"
#include "server/accounts/Grants.h"
#include "server/base/Clock.h"
#include "server/community/Board.h"
#include "server/community/Community.h"
#include "server/web/Form.h"

using namespace Community;

namespace {

constexpr int64_t kWeek = 7 * Clock::kDay;
// Day 0, the first of January 1970, was a Thursday, so day 4 was the first Monday.
constexpr int64_t kFirstMonday = 4 * Clock::kDay;
constexpr size_t kPrizeCount = 3;

// Ids are not reused after a DELETE, which matters because BoardName is made from them: a new
// tournament cannot inherit the scores of a removed one.
constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS tournaments (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL,
    begins INTEGER NOT NULL,
    ends INTEGER NOT NULL,
    min_type INTEGER NOT NULL,
    max_type INTEGER NOT NULL,
    prizes TEXT NOT NULL,
    paid INTEGER NOT NULL DEFAULT 0))";

/// As the game asks for them.
enum When { kPrevious = -1, kCurrent, kNext };

// The defaults describe the weekly tournament, and its name is also the mark by which the other
// functions tell it from a planned one. From reads by position, so the columns must keep the order
// of the table.
struct Tournament {
  int64_t id = 0;
  std::string name = "tNetTournamentWeekly";
  int64_t begins = 0, ends = 0;
  int64_t minType = 1, maxType = 6;
  /// Up to three of "first-last|item;item", between blanks.
  std::string prizes = "1-1|rubins=10 2-3|rubins=5 4-10|rubins=2";

  static Tournament From(const Database::Row& row) {
    return {row.Int(0), row.Text(1), row.Int(2), row.Int(3), row.Int(4), row.Int(5), row.Text(6)};
  }

  std::string BoardName() const { return fmt::format("tournament{}", id); }
};

// An id of 0 becomes NULL and gets a fresh number; any other replaces its row and so keeps its
// board. The last column sets paid back to 0, so storing a tournament that has been paid would
// have it paid again.
void Store(Database& db, const Tournament& planned) {
  db.Execute("REPLACE INTO tournaments VALUES (nullif(?, 0), ?, ?, ?, ?, ?, ?, 0)", planned.id, planned.name,
             planned.begins, planned.ends, planned.minType, planned.maxType, planned.prizes);
}

// A tournament includes its beginning but not its end. At the very moment when one ends and
// another begins, the first is previous and the second current.
std::optional<Tournament> Find(Database& db, When when) {
  const char* query = when == kPrevious  ? "SELECT * FROM tournaments WHERE ends <= ? ORDER BY ends DESC LIMIT 1"
                      : when == kCurrent ? "SELECT * FROM tournaments WHERE begins <= ?1 AND ends > ?1"
                                         : "SELECT * FROM tournaments WHERE begins > ? ORDER BY begins LIMIT 1";
  const auto row = db.First(query, Clock::Now());
  return row ? std::optional(Tournament::From(*row)) : std::nullopt;
}

// The Monday strictly after the moment: day 10 gives 10 - 6 + 7 = 11, and day 11, itself a Monday,
// gives 18. It holds from the first Monday on, since before that the remainder is negative.
int64_t MondayAfter(int64_t moment) { return moment - (moment - kFirstMonday) % kWeek + kWeek; }

// Makes sure that there is a current tournament and a next one, putting weekly ones in the gaps.
// Weeks in which nobody asked are not filled in afterwards.
void FillCalendar(Database& db) {
  const std::optional<Tournament> previous = Find(db, kPrevious), next = Find(db, kNext);
  if (!Find(db, kCurrent)) {
    const int64_t monday = MondayAfter(Clock::Now());
    // The gap is cut to fit its neighbours. If a planned tournament ended on Wednesday and the
    // next begins on Saturday, the weekly one runs from Wednesday to Saturday; without neighbours
    // it runs from Monday to Monday.
    Store(db, {.begins = std::max(monday - kWeek, previous ? previous->ends : 0),
               .ends = next ? std::min(monday, next->begins) : monday});
  }
  if (next) return;
  // There is a current one by now, found or just stored. If it ends on a Wednesday, its follower
  // is a short one up to the next Monday.
  const int64_t begins = Find(db, kCurrent).value().ends;
  Store(db, {.begins = begins, .ends = MondayAfter(begins)});
}

// For "2-3|rubins=5" the halves are "2-3" and "rubins=5", and the places "2" and "3". The at()
// calls and dereferences count on the form that CheckPrize enforces for the operator's prizes.
void PayPrizes(Server& server, const Tournament& finished) {
  for (const std::string& prize : Str::Words(finished.prizes)) {
    const std::vector<std::string> halves = Str::Split(prize, '|'), places = Str::Split(halves.at(0), '-');
    const Board board{server.db, finished.BoardName()};
    // No limit on rows is given, so all who share a position are paid. Two at position 1 both get
    // the first prize, position 2 stays empty, and "2-3" goes to whoever is third.
    for (const Board::Standing& winner : board.Between(*Str::ParseInt(places.at(0)), *Str::ParseInt(places.at(1)))) {
      // On a board with few players even somebody with no points can have a high position; he gets
      // nothing.
      if (winner.points <= 0) continue;
      for (const std::string& item : Str::Words(halves.at(1), ";"))
        Grants::Add(server, winner.holder, "(prize)" + item);
    }
  }
}

void BringUpToDate(Server& server) {
  FillCalendar(server.db);
  // Marking and fetching in one statement hands each finished tournament to PayPrizes once: a
  // later call no longer finds it unpaid. Several may come up together after a quiet time.
  for (const auto& row :
       server.db.Query("UPDATE tournaments SET paid = 1 WHERE ends <= ? AND NOT paid RETURNING *", Clock::Now())) {
    PayPrizes(server, Tournament::From(row));
  }
}

std::string Fields(const Tournament& tournament, When when) {
  std::string fields = fmt::format(
      "TYPE={},ID={},NAME={},START_DATE={},END_DATE={},MIN_TYPE={},MAX_TYPE={},ISACTIVE={:d},ISFINISHED={:d}",
      int(when), tournament.id, Encoding::ToBase64(tournament.name), MomentText(tournament.begins),
      MomentText(tournament.ends), tournament.minType, tournament.maxType, when == kCurrent, when == kPrevious);
  std::vector<std::string> prizes = Str::Words(tournament.prizes);
  // The reply has three prize fields whatever the tournament offers; missing ones are sent empty.
  prizes.resize(kPrizeCount);
  for (size_t i = 0; i < kPrizeCount; ++i) fields += fmt::format(",PRIZE_{}={}", i + 1, Encoding::ToBase64(prizes[i]));
  return fields;
}

std::string Info(Server& server, const Form& form, const Account& account) {
  BringUpToDate(server);
  // The range given to Int is that of the enum, so the cast yields one of its three values.
  const auto when = When(form.Int("Type", kPrevious, kNext));
  const std::optional<Tournament> tournament = Find(server.db, when);
  // Likely for the previous one on a new server, where nothing has finished yet.
  if (!tournament) return "<OK>";
  const Board board{server.db, tournament->BoardName()};
  // The rows are themselves blocks with commas in them, so they are wrapped in Base64 to fit into
  // one field.
  return Block("TOURNAMENT",
               Fields(*tournament, when) + ",LEADERBOARD=" + Encoding::ToBase64(board.Rows(board.Top()))) +
         (form.Flag("IncludePlayerScore") ? board.RowBelowTop(account.id) : "");
}

void CheckPrize(const Catalogue& catalogue, const std::string& prize) {
  std::smatch parts;
  // Places have at most four digits and no leading zero, so stoi cannot overflow and place 0 is
  // impossible. In "2-3|a=1;b=2" the parts are "2", "3" and "a=1;b=2". Commas are kept out.
  if (!std::regex_match(prize, parts, std::regex(R"(([1-9]\d{0,3})-([1-9]\d{0,3})\|([^;|,]+(;[^;|,]+)*))")) ||
      std::stoi(parts[1]) > std::stoi(parts[2]) || Str::Contains(prize, "gold=")) {
    throw std::runtime_error(
        "PRIZES is up to three of FIRST-LAST|ITEM;ITEM, between blanks, such as '1-1|rubins=20'; gold is no prize");
  }
  for (const std::string& item : Str::Words(parts[3].str(), ";")) catalogue.CheckItem(item);
}

Tournament Read(Server& server, const Command::Arguments& arguments) {
  // The weekly name is reserved, because FitWeekly deletes and reshapes whatever bears it.
  if (Str::Trim(arguments[0]).empty() || arguments[0] == Tournament().name)
    throw std::runtime_error("NAME is what the players read, and not that of the weekly tournament");
  constexpr int kMostDays = 366;
  // The fallbacks lie outside the allowed ranges, so a text that is no number gets the same
  // message as a wrong one.
  const int wait = Str::ParseInt(arguments[1]).value_or(-1), days = Str::ParseInt(arguments[2]).value_or(0);
  if (wait < 0 || wait > kMostDays || days < 1 || days > kMostDays)
    throw std::runtime_error(fmt::format("IN_DAYS is 0 to {0}, and DAYS is 1 to {0}", kMostDays));
  std::smatch types;
  // "2-4" fills the first two groups and "7" the third. Comparing them as text is enough because
  // both are single digits; for a single type both are empty and pass.
  if (!std::regex_match(arguments[3], types, std::regex("([1-6])-([1-6])|([1-9]|10)")) ||
      types[1].str() > types[2].str()) {
    throw std::runtime_error("TYPES is a range of tiers such as 2-4, or one type from 1 to 10");
  }
  const std::vector<std::string> prizes = Str::Words(arguments[4]);
  if (prizes.size() > kPrizeCount) throw std::runtime_error("there are at most three PRIZES");
  const Catalogue catalogue(server.options.content);
  for (const std::string& prize : prizes) CheckPrize(catalogue, prize);

  // Days are counted from midnight UTC, but a tournament for today begins now. IN_DAYS 0 and DAYS
  // 1 at 15:00 give nine hours; IN_DAYS 2 and DAYS 3 run from the second midnight ahead to the
  // fifth.
  const int64_t now = Clock::Now(), today = now - now % Clock::kDay;
  return {0,
          arguments[0],
          std::max(today + wait * Clock::kDay, now),
          today + (wait + days) * Clock::kDay,
          std::stoi(types[types[3].matched ? 3 : 1]),
          std::stoi(types[types[3].matched ? 3 : 2]),
          arguments[4]};
}

/// The weekly ones have what the operator leaves them.
void FitWeekly(Database& db) {
  // Weekly ones to come are simply dropped, as FillCalendar makes new ones to suit at the next
  // request.
  db.Execute("DELETE FROM tournaments WHERE name = ? AND begins >= ?", Tournament().name, Clock::Now());
  const auto running = db.First("SELECT * FROM tournaments WHERE name = ? AND NOT paid", Tournament().name);
  if (!running) return;
  Tournament weekly = Tournament::From(*running);
  const auto next = db.First("SELECT min(begins) FROM tournaments WHERE begins > ?", weekly.begins);
  // The end is worked out afresh from the beginning, so it can grow as well as shrink. A week cut
  // off at Wednesday for a planned tournament reaches to Monday again once that is cancelled. The
  // id stays, and with it the scores.
  weekly.ends = MondayAfter(weekly.begins);
  if (!next->IsNull(0)) weekly.ends = std::min(weekly.ends, next->Int(0));
  Store(db, weekly);
}

/// The operator's tournament of that name, to come or running. Old calendars may hold several: the last.
std::optional<Tournament> FindPlanned(Database& db, const std::string& name) {
  const auto row = db.First("SELECT * FROM tournaments WHERE name = ? AND name != ? AND ends > ? ORDER BY begins DESC",
                            name, Tournament().name, Clock::Now());
  return row ? std::optional(Tournament::From(*row)) : std::nullopt;
}

void Plan(Server& server, const Command::Arguments& arguments) {
  // Comes first so that what has finished is paid, and no longer counts as running, before the
  // calendar changes.
  BringUpToDate(server);
  Tournament planned = Read(server, arguments);
  if (const std::optional<Tournament> former = FindPlanned(server.db, planned.name)) {
    // Taking over the id makes the Store below replace the row, so a running tournament keeps its
    // board and its points under the new terms.
    planned.id = former->id;
    const bool runs = former->begins <= Clock::Now();
    if (runs && planned.begins > Clock::Now())
      throw std::runtime_error(planned.name + " is running: cancel it, or give the next one another name");
    // The true beginning is kept, as Read would have it begin now.
    if (runs) planned.begins = former->begins;
  }
  // Two spans overlap if each begins before the other ends, so one may start at the very moment
  // another stops. Weekly ones give way and are not asked about, nor is the row being replaced.
  const auto other =
      server.db.First("SELECT * FROM tournaments WHERE name != ? AND id != ? AND begins < ? AND ends > ?",
                      Tournament().name, planned.id, planned.ends, planned.begins);
  if (other) {
    const Tournament taken = Tournament::From(*other);
    throw std::runtime_error(fmt::format("it would overlap {}, which runs from {} to {}", taken.name,
                                         MomentText(taken.begins), MomentText(taken.ends)));
  }
  Store(server.db, planned);
  // Must follow Store, because it looks in the table for where the next tournament begins.
  FitWeekly(server.db);
}

void Cancel(Server& server, const Command::Arguments& arguments) {
  const std::optional<Tournament> cancelled = FindPlanned(server.db, arguments[0]);
  if (!cancelled)
    throw std::runtime_error("no tournament to come is called " + arguments[0] + "; \"tournaments\" lists them");
  // Without its row BringUpToDate has nothing to pay. The name of the board comes from the copy
  // read before.
  server.db.Execute("DELETE FROM tournaments WHERE id = ?", cancelled->id);
  server.db.Execute("DELETE FROM scores WHERE board = ?", cancelled->BoardName());
  FitWeekly(server.db);
}

void List(Server& server, const Command::Arguments&) {
  BringUpToDate(server);
  for (const auto& row : server.db.Query("SELECT * FROM tournaments ORDER BY begins")) {
    const Tournament each = Tournament::From(row);
    fmt::print("{}\t{}\t{}\t{}-{}\t{}\n", each.name, MomentText(each.begins), MomentText(each.ends), each.minType,
               each.maxType, each.prizes);
  }
}

// Initialised for its effect: the commands are registered when the program starts, before any
// server exists, and each is handed its server when it runs.
const bool kRegistered = Command::Add({
    {"tournament NAME IN_DAYS DAYS TYPES [PRIZES]",
     "Plans a tournament in place of the weekly one, or changes that of this name", Plan},
    {"cancel-tournament NAME", "Removes a planned tournament, also while it runs; nobody has its prizes", Cancel},
    {"tournaments", "Lists the tournaments", List},
});

}  // namespace

// Called for every match result, so this also keeps the calendar and the prizes up to date. With
// tiers 2 to 4 running, type 3 gets the board and type 7 nothing; type 0 skips the range.
std::optional<std::string> Community::TournamentBoard(Server& server, int type) {
  BringUpToDate(server);
  const std::optional<Tournament> running = Find(server.db, kCurrent);
  if (!running || (type != 0 && (type < running->minType || type > running->maxType))) return std::nullopt;
  return running->BoardName();
}

void Community::InstallTournaments(Server& server) {
  server.db.Define(kTables);
  server.actions.AddQuestion("Multi_GetTournamentInfo", std::bind_front(Info, std::ref(server)));
  // First, so that a prize paid now is among the grants of this very login.
  server.loginTags.insert(server.loginTags.begin(), [&server](const Account&) {
    BringUpToDate(server);
    const std::optional<Tournament> running = Find(server.db, kCurrent);
    return running ? Block("TOURNAMENT", Fields(*running, kCurrent)) : "";
  });
}
