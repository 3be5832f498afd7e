/*
 * Lets a player who cannot log in choose a new password through a mailed link. The game's
 * SendResetPassword request makes a random token, stores its hash and mails the token in a link.
 * ShowPage turns the link into a form, and SubmitPage takes the form, sets the password and
 * thereby voids the link through the trigger on accounts. AccountOf is the one test of a token for
 * both pages, so a wrong, expired or used one gets the same reply.
 */
#include "server/accounts/PasswordReset.h"

#include "engine/core/Encoding.h"
#include "engine/core/Str.h"
#include "server/Server.h"
#include "server/base/Clock.h"
#include "server/base/Crypto.h"
#include "server/base/Mail.h"

namespace {

constexpr int64_t kLinkSeconds = Clock::kHour;
constexpr int kMailsOfAddressPerHour = 5;
constexpr int kMailsOfSenderPerHour = 20;
constexpr size_t kTokenLength = 48;
constexpr int kMinPasswordLength = 4;

// Only a token's hash is kept. A link dies with the password that it was to replace.
constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS resets (
    account INTEGER PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
    token_hash TEXT NOT NULL UNIQUE,
    expires INTEGER NOT NULL);
  CREATE TRIGGER IF NOT EXISTS void_reset AFTER UPDATE OF password_hash ON accounts
    BEGIN DELETE FROM resets WHERE account = NEW.id; END)";

constexpr const char* kPageHead = R"(<!doctype html><html lang="en"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>Galleonix</title>
<style>
  body { background: #12293A; color: #2B2118; font: 1.2rem Georgia, serif }
  main { background: #EADBB8; border: 4px solid #C9A24B; max-width: 24rem; margin: 15vh auto; padding: 1rem 2rem 2rem }
  input, button { font: inherit; box-sizing: border-box; width: 100%; margin-top: .6rem; padding: .4rem }
</style><main><h1>Galleonix</h1>)";

// Neither argument is escaped, so pass fixed text or a token already found in the table, not what
// a visitor typed.
std::string Page(std::string_view message, std::string_view form = {}) {
  // The head goes in as an argument because fmt would take the braces of its CSS for placeholders
  // if it stood in the format string.
  return fmt::format("{}<p>{}</p>{}</main></html>", kPageHead, message, form);
}

std::string SpentPage() { return Page("This link is used up or too old. Ask for another in the game."); }

/// Only for a token that is known to be ours.
std::string FormPage(std::string_view message, const std::string& token) {
  // The hidden field carries the token back in the body, where SubmitPage looks for it.
  return Page(message, fmt::format(R"(<form method="post" action="{}"><input type="hidden" name="token" value="{}">
<input type="password" name="password" aria-label="New password" autocomplete="new-password" required autofocus>
<button>Set the password</button></form>)",
                                   PasswordReset::kPath, token));
}

std::optional<int64_t> AccountOf(Server& server, const std::string& token) {
  // The table knows hashes, so the token is hashed before the look-up. An expired row may stay,
  // but it no longer matches.
  const auto row = server.db.First("SELECT account FROM resets WHERE token_hash = ? AND expires > ?",
                                   Crypto::Hash(token), Clock::Now());
  return row ? std::optional(row->Int(0)) : std::nullopt;
}

void MailLink(Server& server, const Account& account, bool spanish) {
  const std::string token = Crypto::RandomText(kTokenLength);
  // The account is the primary key, so a new link replaces the one before. After mails at 10:00
  // and 10:10 the first link is dead, and the second works until 11:10.
  server.db.Execute("REPLACE INTO resets VALUES (?, ?, ?)", account.id, Crypto::Hash(token),
                    Clock::Now() + kLinkSeconds);
  const std::string link =
      fmt::format("https://{}:{}{}?token={}", server.options.host, server.options.port, PasswordReset::kPath, token);
  if (spanish) {
    SendMail(
        server.options, account.email, "Tu cuenta de Galleonix",
        "Elige una nueva contraseña antes de una hora:\n\n" + link + "\n\nSi no la has pedido, ignora este correo.");
  } else {
    SendMail(server.options, account.email, "Your Galleonix password",
             "Choose a new password within the hour:\n\n" + link + "\n\nIf you did not ask for one, ignore this mail.");
  }
}

}  // namespace

void PasswordReset::Install(Server& server) {
  server.db.Define(kTables);
  const auto ofAddress = std::make_shared<Throttle>(kMailsOfAddressPerHour, Clock::kHour);
  const auto ofSender = std::make_shared<Throttle>(kMailsOfSenderPerHour, Clock::kHour);
  server.actions.AddOpen("SendResetPassword", [&server, ofAddress, ofSender](const Form& form) {
    const std::string email = Str::ToLower(form.Text("Mail"));
    // Both checks come before both counts, so a request that one limit turns away does not use up
    // the other. Unknown addresses count as well, so the limit does not give them away either.
    ofAddress->Check(email);
    ofSender->Check(form.Sender());
    ofAddress->Count(email);
    ofSender->Count(form.Sender());
    const bool spanish = form.Text("lang") == "ES";
    // The reply does not tell whether the address has an account.
    if (const auto account = server.accounts.FindByEmail(email)) MailLink(server, *account, spanish);
    return "<SEND_RESETPASSWORD_OK>";
  });
}

std::string PasswordReset::ShowPage(Server& server, const std::string& token) {
  // Looking at the page does not use the link up; that takes a successful submit.
  return AccountOf(server, token) ? FormPage("Choose a new password.", token) : SpentPage();
}

// The try spans the whole function, so a Refusal from reading the form also ends in a page rather
// than an error for the game.
std::string PasswordReset::SubmitPage(Server& server, const std::string& body) try {
  const Form form(body, {});
  const std::string& token = form.Text("token");
  // A field cannot be longer than the body it came in, so this limit lets a password of any length
  // through.
  const std::string& password = form.Text("password", body.size());
  if (!AccountOf(server, token)) return SpentPage();
  if (Str::Length(password) < kMinPasswordLength) {
    // The token goes into the new form, so a password that is too short does not cost the player
    // his link.
    return FormPage(fmt::format("A password needs at least {} characters.", kMinPasswordLength), token);
  }
  // The game sends a digest in place of the password, so the same digest must be made here before
  // hashing, or the new password would fail at login. The slow hash runs ahead of the transaction
  // to keep that short.
  const std::string hash = Crypto::HashPassword(Encoding::Md5(password));

  Database::Transaction transaction(server.db);
  // Another request may have used the link meanwhile.
  const std::optional<int64_t> account = AccountOf(server, token);
  if (!account) return SpentPage();
  // The trigger deletes the reset row within this transaction, so new password and spent link take
  // effect together.
  server.accounts.SetPasswordHash(*account, hash);
  transaction.Commit();
  return Page("Your password is changed. Back to the ship, captain!");
} catch (const Refusal&) {
  return SpentPage();
}
