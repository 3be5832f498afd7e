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

std::string Welcome(Server& server, const Account& account) {
  std::string reply = fmt::format(
      "<LOGIN_OK><MIN_SAVE_DELAY={}><EVERY_ENTER_LOGINS=0><ACCOUNT_ID={}><NEWSLETTER={:d}><PLAYER_NAME={}><BAN_INFO={}"
      ">",
      kMinutesBetweenUploads, account.id, account.newsletter, Encoding::ToBase64(account.playerName), account.ban);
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

void SetBan(Server& server, const std::string& email, const std::string& reason) {
  server.db.Execute("UPDATE accounts SET ban = ? WHERE id = ?", reason, server.accounts.Require(email).id);
}

void Ban(Server& server, const Command::Arguments& arguments) {
  const std::string& reason = arguments[1];
  if (reason.empty() || reason.find_first_of("<>") != reason.npos)
    throw std::runtime_error("give a reason, without < or >");
  SetBan(server, arguments[0], reason);
}

const bool kRegistered = Command::Add({
    {"accounts", "Lists the accounts", ListAccounts},
    {"ban EMAIL REASON", "Bars an account from multiplayer; its player reads the reason", Ban},
    {"unban EMAIL", "Lifts a ban",
     [](Server& server, const Command::Arguments& arguments) { SetBan(server, arguments[0], ""); }},
});

}  // namespace

void AccountActions::Install(Server& server) {
  const auto registrations = std::make_shared<Throttle>(kRegistrationsOfSenderPerHour, Clock::kHour);
  server.actions.AddOpen("Register", [&server, registrations](const Form& form) {
    registrations->Check(form.Sender());
    registrations->Count(form.Sender());
    return Welcome(server, server.accounts.Create(form.Text("Mail"), form.Digest("Password"), form.Flag("Newsletter")));
  });
  server.actions.Add("Login", [&server](const Form& form, const Account& account) {
    return Welcome(server, account) + Saves::LoginTags(server, form, account);
  });
  // Open, so that the slow hash does not hold up the database.
  server.actions.AddOpen("ChangePassword", [&server](const Form& form) {
    const Account account = server.accounts.Authenticate(form);
    server.accounts.SetPasswordHash(account.id, Crypto::HashPassword(form.Digest("NewPassword")));
    return "<CHANGE_OK>";
  });
  server.actions.Add("SetNewsletter", [&server](const Form& form, const Account& account) {
    server.db.Execute("UPDATE accounts SET newsletter = ? WHERE id = ?", form.Flag("Newsletter"), account.id);
    return "<OK>";
  });
  server.actions.Add("DeleteAccount", [&server](const Form&, const Account& account) {
    server.db.Execute("DELETE FROM accounts WHERE id = ?", account.id);
    return "<OK>";
  });
}
