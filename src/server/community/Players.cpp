// Player names and messages, and the pieces of a reply that all the community's actions use.
#include <fmt/chrono.h>

#include "engine/core/Encoding.h"
#include "engine/core/Str.h"
#include "server/Server.h"
#include "server/base/Clock.h"
#include "server/community/Community.h"
#include "server/web/Form.h"

using namespace Community;

namespace {

constexpr size_t kShortestName = 4;
constexpr size_t kLongestName = 15;
constexpr std::string_view kSignsInNames = R"( !@#$%^&*|_-=<>,."'?`~/\)";

// The index on player_name belongs to the accounts table, which must therefore exist before this
// is run. Its NOCASE matches the comparison in ChangeName.
constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS messages (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    type INTEGER NOT NULL,
    sender INTEGER NOT NULL,
    sender_name TEXT NOT NULL,
    parameters TEXT NOT NULL,
    added INTEGER NOT NULL);
  CREATE INDEX IF NOT EXISTS messages_of_account ON messages (account);
  CREATE INDEX IF NOT EXISTS accounts_by_name ON accounts (player_name COLLATE NOCASE))";

// The length is checked after trimming and in bytes, so blanks at the ends do not help a short
// name to four.
std::string ChangeName(Database& db, const Form& form, const Account& account) {
  const std::string name = Str::Trim(form.Text("PlayerName"));
  const auto allowed = [](unsigned char c) {
    return std::isalnum(c) || kSignsInNames.find(char(c)) != std::string::npos;
  };
  if (name.size() < kShortestName || name.size() > kLongestName || !std::ranges::all_of(name, allowed)) throw Refusal();
  // Leaving out the player's own id lets him change "anna" to "Anna", which would otherwise count
  // as taken.
  if (db.First("SELECT 1 FROM accounts WHERE player_name = ? COLLATE NOCASE AND id != ?", name, account.id))
    throw Refusal();
  db.Execute("UPDATE accounts SET player_name = ? WHERE id = ?", name, account.id);
  return "<CHANGENAME_OK>";
}

// Oldest first, and at most 50. Reading deletes nothing: the game acknowledges each message by its
// id, and later ones move up into the next reply.
std::string Messages(Database& db, const Account& account) {
  std::string reply = Result("OK");
  for (const auto& row : db.Query("SELECT id, type, sender, sender_name, parameters, added FROM messages WHERE account "
                                  "= ? ORDER BY id LIMIT 50",
                                  account.id)) {
    reply +=
        Block("PLAYER_MESSAGE", fmt::format("ID={},TYPE={},SENDER_ID={},SENDER_NAME={},PARAMS={},MESSAGE=,ADD_DATE={}",
                                            row.Int(0), row.Int(1), row.Int(2), Encoding::ToBase64(row.Text(3)),
                                            Encoding::ToBase64(row.Text(4)), MomentText(row.Int(5))));
  }
  return reply;
}

}  // namespace

std::string Community::Block(std::string_view name, std::string_view content) {
  return fmt::format("<{0}>{1}</{0}>", name, content);
}
std::string Community::Result(std::string_view name) { return Block("RESULT", name); }
std::string Community::MomentText(int64_t moment) { return fmt::format("{:%Y-%m-%dT%H:%M:%S}", fmt::gmtime(moment)); }

std::optional<Account> Community::FindPlayer(Server& server, const std::string& account) {
  // Whatever reads as a number is taken for an id and is not tried as an address afterwards.
  const std::optional<int64_t> id = Str::ParseInt64(account);
  return id ? server.accounts.Find(*id) : server.accounts.FindByEmail(account);
}

// A receiver has at most one message of a type from the same sender. The replacement gets a new
// id, so acknowledging the old one late does not remove it. The sender's name is copied as it is
// now, and a later change of name does not reach it.
void Community::SendMessage(Server& server, const Account& sender, int64_t receiver, MessageType type, int64_t clan,
                            std::string_view detail) {
  // For clan 12 with the tag ABC this is "12;ABC"; for an accepted invitation, "12;1".
  const std::string parameters = fmt::format("{};{}", clan, detail);
  // Saying it again replaces what has not been read, so that nobody can be buried in messages.
  server.db.Execute("DELETE FROM messages WHERE account = ? AND sender = ? AND type = ?", receiver, sender.id, type);
  // Selecting from accounts means that a receiver whose account is gone gets no row, instead of
  // breaking the reference. That can happen when the sender of an invitation is deleted before it
  // is answered.
  server.db.Execute(
      "INSERT INTO messages (account, type, sender, sender_name, parameters, added) SELECT id, ?, ?, ?, ?, ? FROM "
      "accounts WHERE id = ?",
      type, sender.id, sender.playerName, parameters, Clock::Now(), receiver);
}

void Community::InstallPlayers(Server& server) {
  Database& db = server.db;
  db.Define(kTables);
  server.actions.Add("Multi_ChangePlayerName",
                     [&db](const Form& form, const Account& account) { return ChangeName(db, form, account); });
  server.actions.AddQuestion("Multi_GetPlayerMessages",
                             [&db](const Form&, const Account& account) { return Messages(db, account); });
  server.actions.AddQuestion("Multi_SetReceivedPlayerMessage", [&db](const Form& form, const Account& account) {
    // The account in the condition keeps a player to his own messages. The reply is OK even when
    // nothing matched, so the game may repeat the request.
    db.Execute("DELETE FROM messages WHERE id = ? AND account = ?", form.Int("MessageId"), account.id);
    return Result("OK");
  });
}
