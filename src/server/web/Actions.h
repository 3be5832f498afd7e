#pragma once

#include <functional>

#include "server/web/Form.h"

class Accounts;
class Database;
struct Account;
struct ServerOptions;

/// What the game can ask at the one endpoint, by the form's field "Action". A handler returns the
/// reply, or throws a `Refusal`. All are added before the first request.
class Actions {
public:
  using Handler = std::function<std::string(const Form&, const Account&)>;
  using OpenHandler = std::function<std::string(const Form&)>;

  Actions(const ServerOptions& options, Database& db, Accounts& accounts)
      : options(options), db(db), accounts(accounts) {}

  /// Runs once the password has been checked, in a transaction that is durable before the reply leaves.
  void Add(const std::string& name, Handler handler);
  /// Runs with only the game's token checked, and outside any transaction.
  void AddOpen(const std::string& name, OpenHandler handler);

  std::string Answer(std::string_view body, const std::string& sender) const;

private:
  const ServerOptions& options;
  Database& db;
  Accounts& accounts;
  std::map<std::string, OpenHandler> handlers;
};
