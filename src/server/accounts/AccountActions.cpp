/*
 * Answers the requests by which players make and manage their accounts, and gives the operator
 * commands to list, ban and unban them. Install defines the table with the server's id, then
 * registers the handlers. Register and Login both reply with the tags of Welcome, followed by that
 * of CareerTag; a login adds those of the saves.
 */
#include "server/accounts/AccountActions.h"

#include "engine/core/Encoding.h"
#include "server/Command.h"
#include "server/Server.h"
#include "server/accounts/Saves.h"
#include "server/base/Clock.h"
#include "server/base/Crypto.h"

namespace {

constexpr int kMinutesBetweenUploads = 1;
constexpr int kRegistrationsOfSenderPerHour = 100;

/// Tells servers apart, wherever each is reached. It goes with the data.
constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS server (id TEXT NOT NULL);
  INSERT INTO server SELECT lower(hex(randomblob(8))) WHERE NOT EXISTS (SELECT 1 FROM server))";

// Relies on the row that kTables inserts, so Install must have defined that first.
std::string ServerId(Server& server) { return server.db.First("SELECT id FROM server").value().Text(0); }

/// A career belongs to an account of one server, and the game names both. Here it is free if that is another server, or
/// if the account is gone.
std::string CareerTag(Server& server, const Form& form, const Account& player) {
  if (!form.Has("CareerAccount")) return {};
  const int64_t owner = form.Int("CareerAccount");
  const std::string& home = form.Text("CareerServer");
  // A career from another server is free whatever its account number. Otherwise the account
  // decides: for player 7, a career of account 7 is not free, and one of account 9 is free only if
  // there is no account 9.
  const bool isFree =
      (!home.empty() && home != ServerId(server)) || (owner != player.id && !server.accounts.Find(owner));
  return fmt::format("<CAREER_IS_FREE={:d}>", isFree);
}

std::string Welcome(Server& server, const Account& account) {
  // The name goes out in Base64, so that a < or > in it cannot break the tags. The ban's reason
  // goes out as it is, which is why Ban refuses those characters.
  std::string reply = fmt::format(
      "<LOGIN_OK><MIN_SAVE_DELAY={}><EVERY_ENTER_LOGINS=0><ACCOUNT_ID={}><NEWSLETTER={:d}><PLAYER_NAME={}><BAN_INFO={}>"
      "<SERVER_ID={}>",
      kMinutesBetweenUploads, account.id, account.newsletter, Encoding::ToBase64(account.playerName), account.ban,
      ServerId(server));
  // The login tags are gathered in one transaction; a callback that throws keeps Commit from being
  // reached.
  Database::Transaction transaction(server.db);
  for (const auto& tags : server.loginTags) reply += tags(account);
  transaction.Commit();
  return reply;
}

void ListAccounts(Server& server, const Command::Arguments&) {
  for (const auto& row : server.db.Query("SELECT id, email, player_name, newsletter, ban FROM accounts ORDER BY id")) {
    fmt::print("{}\t{}\t{}\t{}\t{}\n", row.Int(0), row.Text(1), row.Text(2), row.Int(3) ? "newsletter" : "",
               row.Text(4));
  }
}

// Both commands write the same column, so a second ban replaces the reason of the first.
void SetBan(Server& server, const std::string& email, const std::string& reason) {
  server.db.Execute("UPDATE accounts SET ban = ? WHERE id = ?", reason, server.accounts.Require(email).id);
}

void Ban(Server& server, const Command::Arguments& arguments) {
  const std::string& reason = arguments[1];
  // An argument that was left out arrives as an empty string and is refused here too.
  if (reason.empty() || reason.find_first_of("<>") != reason.npos)
    throw std::runtime_error("give a reason, without < or >");
  SetBan(server, arguments[0], reason);
}

// The constant exists for its initialiser, which adds the commands as the program starts.
const bool kRegistered = Command::Add({
    {"accounts", "Lists the accounts", ListAccounts},
    {"ban EMAIL REASON", "Bars an account from multiplayer and from giving; its player reads the reason", Ban},
    {"unban EMAIL", "Lifts a ban",
     [](Server& server, const Command::Arguments& arguments) { SetBan(server, arguments[0], ""); }},
});

}  // namespace

void AccountActions::Install(Server& server) {
  server.db.Define(kTables);
  // Shared with the handler, which goes on using it after Install has returned.
  const auto registrations = std::make_shared<Throttle>(kRegistrationsOfSenderPerHour, Clock::kHour);
  server.actions.AddOpen("Register", [&server, registrations](const Form& form) {
    registrations->Check(form.Sender());
    // Counted before the account is made, so an attempt that fails later still uses up one of the
    // sender's hundred an hour.
    registrations->Count(form.Sender());
    // The slow hash comes first, so that it does not hold up the database.
    const std::string hash = Crypto::HashPassword(form.Digest("Password"));
    return server.actions.Once(form, [&] {
      const Account account = server.accounts.Create(form.Text("Mail"), hash, form.Flag("Newsletter"));
      return Welcome(server, account) + CareerTag(server, form, account);
    });
  });
  server.actions.AddQuestion("Login", [&server](const Form& form, const Account& account) {
    return Welcome(server, account) + CareerTag(server, form, account) + Saves::LoginTags(server, form, account);
  });
  // Nobody is logged in here, so an empty account takes the player's place in CareerTag.
  server.actions.AddOpen("GetCareerOwner",
                         [&server](const Form& form) { return "<OK>" + CareerTag(server, form, {}); });
  server.actions.AddOpen("ChangePassword", [&server](const Form& form) {
    // The account is authenticated before the slow hash is spent on it, and the hash is again made
    // outside Once.
    const Account account = server.accounts.Authenticate(form);
    const std::string hash = Crypto::HashPassword(form.Digest("NewPassword"));
    return server.actions.Once(form, [&] {
      server.accounts.SetPasswordHash(account.id, hash);
      return "<CHANGE_OK>";
    });
  });
  server.actions.Add("SetNewsletter", [&server](const Form& form, const Account& account) {
    server.db.Execute("UPDATE accounts SET newsletter = ? WHERE id = ?", form.Flag("Newsletter"), account.id);
    return "<OK>";
  });
  server.actions.Add("DeleteAccount", [&server](const Form&, const Account& account) {
    // Once the row is gone, CareerTag finds no owner, and a career of this account counts as free.
    server.db.Execute("DELETE FROM accounts WHERE id = ?", account.id);
    return "<OK>";
  });
}
