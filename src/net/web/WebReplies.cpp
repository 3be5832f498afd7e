/*
 * Turns the web server's text replies into the game's records. Block cuts out the text inside a
 * named tag, KeyList splits it into keys and values, and the parsers read the keys they want over
 * a record's defaults. Leaderboard rows, whether they come in a plain reply or encoded inside a
 * tournament, pass through ParseRows, which can add the local player's or clan's row from the
 * logged-in session. The parsers keep no state of their own between calls.
 */
#include "net/web/WebReplies.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "frame/server/CloudSave_Utils.h"
#include "lobby/menu/PlayerNames.h"
#include "net/ParseId.h"
#include "net/session/MultiplayerConfig.h"
#include "ui/text/Trl.h"

namespace {

using Account = CloudSave_UserSession;

constexpr std::string_view kPlayerRow = "SCORE_PLAYER";
constexpr std::string_view kClanRow = "SCORE_CLAN";

/// The "KEY=value,..." of one block. A field keeps its value when its key is missing or unreadable.
class KeyList {
public:
  // Keys are stored in upper case, so every lookup must ask in upper case too; a key that comes
  // twice keeps its last value.
  explicit KeyList(std::string_view block) {
    for (auto& [key, value] : CloudSave_Utils::ParseKeysAssignedValues(block, ',')) values[Str::ToUpper(key)] = value;
  }

  bool Has(const std::string& key) const { return values.contains(key); }
  std::string Plain(const std::string& key) const { return Has(key) ? values.at(key) : ""; }
  // Base64 has no comma, so a name that holds one cannot break the comma-separated list.
  std::string Decoded(const std::string& key) const { return CloudSave_Utils::DecodeBase64(Plain(key)); }
  /// What a player has written.
  std::string Written(const std::string& key) const { return PlayerNames::OneLine(Decoded(key)); }
  bool Flag(const std::string& key) const { return Str::ParseInt(Plain(key)).value_or(0) > 0; }
  void Read(const std::string& key, int& field) const { field = Str::ParseInt(Plain(key)).value_or(field); }
  void Read(const std::string& key, uint32_t& field) const { field = ParseId(Plain(key)).value_or(field); }
  void Read(const std::string& key, DateTime& field) const { field = DateTime::Parse(Plain(key)).value_or(field); }

  /// For the keys that end in their board's type.
  void ReadAny(std::string_view prefix, int& field) const {
    // Each match overwrites the field, so of several readable ones the last in key order stays:
    // with POINTS_1 and POINTS_2 it is POINTS_2.
    for (const auto& [key, value] : values) {
      if (key.starts_with(prefix)) Read(key, field);
    }
  }

private:
  std::map<std::string, std::string> values;
};

std::optional<std::string> Block(std::string_view reply, std::string_view name) {
  std::string block;
  if (!CloudSave_Utils::GetValueInsideTag(reply, name, block)) return std::nullopt;
  return block;
}

std::string NameOrStandIn(const std::string& name, uint32_t accountId) {
  return name.empty() ? Trl::GetFormat("tNetLeaderboardPlayerNoName", accountId) : name;
}

void ReadScores(const KeyList& keys, const std::string& prefix, std::vector<int>& scores) {
  // The vector has 13 entries, so this tries GAMES_1 to GAMES_12. The named keys are read
  // afterwards and win: GAMES_MONTHLY replaces what GAMES_12 put in entry 12.
  for (int type = 1; type < std::ssize(scores); ++type) keys.Read(prefix + std::to_string(type), scores[type]);
  keys.Read(prefix + "TOTAL", scores[PlayerScores::kTotal]);
  keys.Read(prefix + "TOURNAMENT", scores[PlayerScores::kTournament]);
  keys.Read(prefix + "MONTHLY", scores[PlayerScores::kMonthly]);
}

LeaderboardScore ReadRow(const KeyList& keys) {
  LeaderboardScore row;
  // One field holds the id for both kinds of board; ACCOUNT_ID is read second and wins when both
  // keys are readable.
  keys.Read("CLAN_ID", row.account_id);
  keys.Read("ACCOUNT_ID", row.account_id);
  row.playerName = PlayerNames::OneLine(keys.Has("TAG") ? keys.Plain("TAG") : keys.Decoded("NAME"));
  keys.ReadAny("GAMES_", row.gamesCnt);
  keys.ReadAny("POINTS", row.points);
  keys.ReadAny("POSITION", row.position);
  return row;
}

// Only the id and name are filled, so position, games and points stay 0, which marks the row as
// not ranked.
LeaderboardScore EmptyOwnRow(bool clans) {
  if (clans) return {Account::logged_clan_id, Account::logged_clan_tag};
  const std::string name = NameOrStandIn(Account::logged_player_name, Account::logged_account_id);
  return {Account::logged_account_id, MultiplayerConfig::AddClanToName(name, Account::logged_clan_tag)};
}

}  // namespace

WWWReplyResult WebReplies::ParseResult(std::string_view reply) {
  const std::string name = Block(reply, "RESULT").value_or("");
  // Names are compared exactly, case included. A missing RESULT becomes "", matches no enumerator
  // and ends as Unknown.
  for (const WWWReplyResult result : EnumValues<WWWReplyResult>()) {
    if (EnumName(result) == name) return result;
  }
  return WWWReplyResult::Unknown;
}

// A nullopt means that the reply has no CLAN_INFO block; a block without a CLAN_ID still gives a
// record, with id 0.
std::optional<ClanInfo> WebReplies::ParseClanInfo(std::string_view reply) {
  const std::optional<std::string> block = Block(reply, "CLAN_INFO");
  if (!block) return std::nullopt;
  const KeyList keys(*block);
  ClanInfo clan{.tag = PlayerNames::OneLine(keys.Plain("TAG")),
                .name = keys.Written("NAME"),
                .public_www = keys.Written("PUBLIC_WWW"),
                .private_www = keys.Written("PRIVATE_WWW")};
  keys.Read("CLAN_ID", clan.clan_id);
  keys.Read("OWNER_ID", clan.owner_id);
  return clan;
}

PlayerScores WebReplies::ParsePlayerScore(std::string_view reply) {
  PlayerScores scores;
  if (Str::Contains(reply, "<NO_SCORE_PLAYER>") || Str::Contains(reply, "<NO_SCORE_CLAN>")) return scores;
  // The player's block is preferred to the clan's; with neither, every figure stays 0.
  const KeyList keys(Block(reply, kPlayerRow).value_or(Block(reply, kClanRow).value_or("")));
  ReadScores(keys, "GAMES_", scores.games);
  ReadScores(keys, "POINTS_", scores.points);
  ReadScores(keys, "POSITION_", scores.positions);
  return scores;
}

std::vector<LeaderboardScore> WebReplies::ParseRows(bool clans, std::string_view reply,
                                                    bool includeEmptyLocalPlayerScore) {
  std::vector<LeaderboardScore> rows;
  for (const std::string& block : CloudSave_Utils::GetValuesInsideTags(reply, clans ? kClanRow : kPlayerRow)) {
    LeaderboardScore row = ReadRow(KeyList(block));
    // A row without a readable id is dropped, since nothing could match it to a player or clan.
    if (row.account_id == 0) continue;
    if (!clans) row.playerName = NameOrStandIn(row.playerName, row.account_id);
    rows.push_back(std::move(row));
  }
  const LeaderboardScore own = EmptyOwnRow(clans);
  const bool listed = std::ranges::count(rows, own.account_id, &LeaderboardScore::account_id) > 0;
  // The listed rows keep the server's order and the own row goes last. A session id of 0 adds
  // none.
  if (includeEmptyLocalPlayerScore && own.account_id != 0 && !listed) rows.push_back(own);
  return rows;
}

WebReplies::Leaderboard WebReplies::ParseLeaderboard(bool clans, std::string_view reply,
                                                     bool includeEmptyLocalPlayerScore) {
  Leaderboard board;
  const bool typed = CloudSave_Utils::GetValueOfTag(reply, "LEADERBOARD", board.type);
  // A missing type counts as the total, the board that PlayerScores keeps at index 0.
  if (!typed || Str::EqualsIgnoreCase(board.type, "TOTAL")) board.type = "0";
  board.rows = ParseRows(clans, reply, includeEmptyLocalPlayerScore);
  CloudSave_Utils::GetIntValueOfTag(reply, "<PAST_PERIOD_MIN=", board.pastPeriodMin);
  CloudSave_Utils::GetIntValueOfTag(reply, "<PAST_PERIOD_MAX=", board.pastPeriodMax);
  return board;
}

std::optional<TournamentInfo> WebReplies::ParseTournamentInfo(std::string_view reply) {
  const std::optional<std::string> block = Block(reply, "TOURNAMENT");
  if (!block) return std::nullopt;
  const KeyList keys(*block);
  TournamentInfo info{.official_name = keys.Decoded("NAME"),
                      .prize_1 = keys.Decoded("PRIZE_1"),
                      .prize_2 = keys.Decoded("PRIZE_2"),
                      .prize_3 = keys.Decoded("PRIZE_3"),
                      .isactive = keys.Flag("ISACTIVE"),
                      .isfinished = keys.Flag("ISFINISHED")};
  keys.Read("TYPE", info.type);
  keys.Read("ID", info.tournament_id);
  keys.Read("START_DATE", info.start_date);
  keys.Read("END_DATE", info.end_date);
  keys.Read("MIN_TYPE", info.min_type);
  keys.Read("MAX_TYPE", info.max_type);
  if (keys.Has("LEADERBOARD")) {
    // The player's own row comes outside the tournament's block.
    const std::string own = fmt::format("<{0}>{1}</{0}>", kPlayerRow, Block(reply, kPlayerRow).value_or(""));
    // The encoded rows and the own row are parsed as one list. Only type 0, which is also the
    // default when TYPE is missing, may get an empty own row. If the reply has no own block, the
    // empty tags carry no id and ParseRows adds nothing for them.
    info.leaderboard = ParseRows(false, keys.Decoded("LEADERBOARD") + own, info.type == 0);
  }
  return info;
}

std::vector<PlayerMessage> WebReplies::ParsePlayerMessages(std::string_view reply) {
  std::vector<PlayerMessage> messages;
  for (const std::string& block : CloudSave_Utils::GetValuesInsideTags(reply, "PLAYER_MESSAGE")) {
    const KeyList keys(block);
    PlayerMessage& message = messages.emplace_back();
    keys.Read("ID", message.id);
    keys.Read("TYPE", message.type);
    keys.Read("SENDER_ID", message.sender_id);
    keys.Read("ADD_DATE", message.add_date);
    message.sender_name = NameOrStandIn(keys.Written("SENDER_NAME"), message.sender_id);
    message.message = keys.Written("MESSAGE");
    // The text "12;ABC" becomes two parameters, "12" and "ABC"; an empty text leaves the vector
    // empty.
    if (const std::string listed = keys.Written("PARAMS"); !listed.empty())
      message.parameters = Str::Split(listed, ';');
  }
  return messages;
}
