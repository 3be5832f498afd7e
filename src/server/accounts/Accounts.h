#pragma once

#include <optional>

#include "server/base/Throttle.h"

class Database;
class Form;

/// A row of the table `accounts`.
struct Account {
  int64_t id = 0;
  std::string email;
  std::string playerName;
  /// Why it is barred from multiplayer; empty when it is not.
  std::string ban;
  bool newsletter = false;
};

/// Who has an account, and the check of their passwords. A table that belongs to an account says
/// `REFERENCES accounts ON DELETE CASCADE`. Ids are never used twice.
///
/// A password here is the digest that the game sends in its place.
class Accounts {
public:
  explicit Accounts(Database& db);

  std::optional<Account> Find(int64_t id);
  std::optional<Account> FindByEmail(const std::string& email);
  /// For the operator's commands: throws when there is none.
  Account Require(const std::string& email);

  /// The account of the form's "Mail" and "Password", or a `Refusal`. Slow the first time.
  Account Authenticate(const Form& form);
  /// Throws a `Refusal` when the address is unfit or taken. Takes what `Crypto::HashPassword` gives, as the next does.
  Account Create(const std::string& email, const std::string& passwordHash, bool newsletter);
  void SetPasswordHash(int64_t id, const std::string& hash);

private:
  bool Verify(int64_t id, const std::string& password);
  std::string Fingerprint(int64_t id, const std::string& password);
  bool IsKnownWrong(const std::string& guess);

  /// A check that has succeeded, so that the next request need not repeat the slow hash.
  struct Proof {
    std::string fingerprint;
    int64_t until = 0;
  };

  Database& db;
  /// By address and sender together, so that nobody can lock another player out.
  Throttle failuresOfAccount;
  Throttle failuresOfSender;
  const std::string proofKey;
  std::mutex proofMutex;
  std::map<int64_t, Proof> proofs;
  /// Fingerprints, and until when they are remembered.
  std::map<std::string, int64_t> wrongGuesses;
};
