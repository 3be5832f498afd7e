/*
 * Keeps the accounts table and decides whether an address and a password belong together.
 * Authenticate finds the account and asks Verify, which runs the slow password hash unless it
 * remembers a recent success. Two maps under one mutex hold what was lately right and lately
 * wrong. Both rest on fingerprints that include the stored hash, so a changed password voids them
 * without any clearing. They live in memory with a random key, so a restart forgets them.
 */
#include "server/accounts/Accounts.h"

#include "engine/core/Str.h"
#include "server/base/Clock.h"
#include "server/base/Crypto.h"
#include "server/base/Database.h"
#include "server/web/Form.h"

namespace {

// Ten wrong logins from one sender for one address reach the first limit, fifty from one sender
// for whatever addresses the second.
constexpr int kFailuresOfAccount = 10;
constexpr int kFailuresOfSender = 50;
constexpr int64_t kAccountLockoutSeconds = Clock::kMinute;
constexpr int64_t kSenderLockoutSeconds = 5 * Clock::kMinute;
constexpr int64_t kProofSeconds = 15 * Clock::kMinute;

// An id must fit the 28 bits of an account code.
constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS accounts (
    id INTEGER PRIMARY KEY AUTOINCREMENT CHECK (id BETWEEN 1 AND 268435455),
    email TEXT NOT NULL UNIQUE,
    password_hash TEXT NOT NULL,
    player_name TEXT NOT NULL DEFAULT '',
    ban TEXT NOT NULL DEFAULT '',
    newsletter INTEGER NOT NULL,
    created INTEGER NOT NULL))";

/// Stricter than the game's test, for the address goes into mail headers.
bool IsFitAddress(const std::string& email) {
  const std::vector<std::string> halves = Str::Split(email, '@');
  return halves.size() == 2 && !halves[0].empty() && Str::Contains(halves[1], ".") && !email.ends_with('.') &&
         email.find_first_of("<>,;\"\\") == email.npos && std::ranges::all_of(email, [](uint8_t c) { return c > ' '; });
}

}  // namespace

Accounts::Accounts(Database& db)
    : db(db),
      failuresOfAccount(kFailuresOfAccount, kAccountLockoutSeconds),
      failuresOfSender(kFailuresOfSender, kSenderLockoutSeconds),
      proofKey(Crypto::RandomText(64)) {
  db.Define(kTables);
}

std::optional<Account> Accounts::Find(int64_t id) {
  const auto row = db.First("SELECT email, player_name, ban, newsletter FROM accounts WHERE id = ?", id);
  if (!row) return std::nullopt;
  return Account{id, row->Text(0), row->Text(1), row->Text(2), row->Int(3) != 0};
}

std::optional<Account> Accounts::FindByEmail(const std::string& email) {
  const auto row = db.First("SELECT id FROM accounts WHERE email = ?", Str::ToLower(email));
  return row ? Find(row->Int(0)) : std::nullopt;
}

Account Accounts::Require(const std::string& email) {
  if (std::optional<Account> account = FindByEmail(email)) return *account;
  throw std::runtime_error("no account has the address " + email);
}

Account Accounts::Authenticate(const Form& form) {
  const std::string& email = form.Text("Mail");
  const std::string& password = form.Digest("Password");
  const std::string attempt = form.Sender() + ' ' + Str::ToLower(email);
  const std::optional<Account> account = FindByEmail(email);
  // A device that still has an old password tries it over and over. That is no guessing.
  const std::string guess = Fingerprint(account ? account->id : 0, attempt + ' ' + password);
  // A repeat is refused ahead of the counting below, so it cannot lock its own player out.
  if (IsKnownWrong(guess)) throw Refusal("tCloudErrorWrongLogin");
  failuresOfAccount.Check(attempt);
  failuresOfSender.Check(form.Sender());

  const bool correct = account && Verify(account->id, password);
  // Guesses sent all at once have passed the first check together.
  failuresOfAccount.Check(attempt);
  // A right password counts as no failure, but the check above refuses it too while the limit is
  // reached.
  if (correct) return *account;
  failuresOfAccount.Count(attempt);
  failuresOfSender.Count(form.Sender());
  const std::lock_guard lock(proofMutex);
  // Dropping expired entries here keeps the map to the wrong guesses of the last 15 minutes.
  std::erase_if(wrongGuesses, [](const auto& entry) { return Clock::Now() >= entry.second; });
  wrongGuesses[guess] = Clock::Now() + kProofSeconds;
  throw Refusal("tCloudErrorWrongLogin");
}

/// With the stored hash in it, it is void once the password has changed.
std::string Accounts::Fingerprint(int64_t id, const std::string& password) {
  // Ids start at 1, so the 0 that Authenticate passes for an unknown address finds no row, and the
  // hash is left out.
  const auto row = db.First("SELECT password_hash FROM accounts WHERE id = ?", id);
  return Crypto::Hash(proofKey + (row ? row->Text(0) : "") + password);
}

bool Accounts::IsKnownWrong(const std::string& guess) {
  const std::lock_guard lock(proofMutex);
  const auto known = wrongGuesses.find(guess);
  return known != wrongGuesses.end() && Clock::Now() < known->second;
}

bool Accounts::Verify(int64_t id, const std::string& password) {
  const auto row = db.First("SELECT password_hash FROM accounts WHERE id = ?", id);
  if (!row) return false;
  const std::string fingerprint = Fingerprint(id, password);
  const int64_t now = Clock::Now();
  {
    const std::lock_guard lock(proofMutex);
    const auto proof = proofs.find(id);
    // A hit does not extend the proof: a login hashed at 12:00 spares the hash until 12:15, then
    // it runs again.
    if (proof != proofs.end() && now < proof->second.until && Crypto::Equal(proof->second.fingerprint, fingerprint))
      return true;
  }
  // The lock is not held here, so other logins need not wait for the slow hash.
  if (!Crypto::VerifyPassword(row->Text(0), password)) return false;
  const std::lock_guard lock(proofMutex);
  std::erase_if(proofs, [now](const auto& entry) { return now >= entry.second.until; });
  proofs[id] = {fingerprint, now + kProofSeconds};
  return true;
}

Account Accounts::Create(const std::string& email, const std::string& passwordHash, bool newsletter) {
  if (!IsFitAddress(email)) throw Refusal("tCloudEnterValidEmailMessage");
  Database::Transaction transaction(db);
  if (FindByEmail(email)) throw Refusal("tCloudErrorEmailTaken");
  db.Execute("INSERT INTO accounts (email, password_hash, newsletter, created) VALUES (?, ?, ?, ?)",
             Str::ToLower(email), passwordHash, newsletter, Clock::Now());
  transaction.Commit();
  return Require(email);
}

void Accounts::SetPasswordHash(int64_t id, const std::string& hash) {
  // This also fires the trigger that deletes the account's pending reset link.
  db.Execute("UPDATE accounts SET password_hash = ? WHERE id = ?", hash, id);
}
