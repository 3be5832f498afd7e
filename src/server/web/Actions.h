#pragma once

#include <functional>

#include "server/web/Form.h"

class Accounts;
class Database;
struct Account;
struct ServerOptions;

/// What the game can ask at the one endpoint, by the form's field "Action". A handler returns the
/// reply, or throws a `Refusal`. All are added before the first request.
///
/// A form that changes something may carry a "RequestId", 32 random hexadecimal digits. A client that had no answer
/// sends the same form again, and gets the answer that it missed.
class Actions {
public:
  using Handler = std::function<std::string(const Form&, const Account&)>;
  using OpenHandler = std::function<std::string(const Form&)>;

  Actions(const ServerOptions& options, Database& db, Accounts& accounts);

  /// For a change. It runs once the password has been checked, in a transaction that is durable before the reply
  /// leaves. The reply is kept for a repeat, so it is short. A barred player is refused whatever reaches others.
  void Add(const std::string& name, Handler handler);
  /// The same for what may as well be answered afresh each time.
  void AddQuestion(const std::string& name, Handler handler);
  /// Runs with only the game's token checked, and outside any transaction.
  void AddOpen(const std::string& name, OpenHandler handler);
  /// Makes a change in a transaction, unless this is the repeat of a form that made it before. An open handler that
  /// changes something does so here.
  std::string Once(const Form& form, const std::function<std::string()>& change);

  std::string Answer(std::string_view body, const std::string& sender) const;

private:
  void Keep(const Form& form, const std::string& reply);
  std::optional<std::string> FirstAnswer(const Form& form) const;

  const ServerOptions& options;
  Database& db;
  Accounts& accounts;
  std::map<std::string, OpenHandler> handlers;
};
