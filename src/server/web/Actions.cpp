#include "server/web/Actions.h"

#include "engine/core/Log.h"
#include "engine/core/Str.h"
#include "server/ServerOptions.h"
#include "server/accounts/Accounts.h"
#include "server/base/Clock.h"
#include "server/base/Crypto.h"
#include "server/base/Database.h"

namespace {

/// A game that was switched off between a request and its answer asks again when it is next played.
constexpr int64_t kMemorySeconds = 365 * Clock::kDay;

constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS answers (request TEXT PRIMARY KEY, reply TEXT NOT NULL, given INTEGER NOT NULL);
  CREATE INDEX IF NOT EXISTS answers_by_age ON answers (given))";

/// The number is unguessable, so it proves who sent the form even if the password has changed since, perhaps by this
/// very form. Only its hash is kept.
std::string KeyOf(const Form& form) {
  return Crypto::Hash(form.Digest("RequestId") + form.Text("Action") + Str::ToLower(form.Text("Mail")));
}

}  // namespace

Actions::Actions(const ServerOptions& options, Database& db, Accounts& accounts)
    : options(options), db(db), accounts(accounts) {
  db.Define(kTables);
}

void Actions::Add(const std::string& name, Handler handler) {
  AddOpen(name, [this, handler = std::move(handler)](const Form& form) {
    const Account account = accounts.Authenticate(form);
    return Once(form, [&] { return handler(form, account); });
  });
}

void Actions::AddOpen(const std::string& name, OpenHandler handler) {
  if (!handlers.emplace(name, std::move(handler)).second) throw std::logic_error("two actions are called " + name);
}

std::string Actions::Once(const Form& form, const std::function<std::string()>& change) {
  Database::Transaction transaction(db);
  if (const std::optional<std::string> reply = FirstAnswer(form)) return *reply;
  std::string reply = change();
  if (form.Has("RequestId")) {
    db.Execute("DELETE FROM answers WHERE given < ?", Clock::Now() - kMemorySeconds);
    db.Execute("INSERT INTO answers VALUES (?, ?, ?)", KeyOf(form), reply, Clock::Now());
  }
  transaction.Commit();
  return reply;
}

std::optional<std::string> Actions::FirstAnswer(const Form& form) const {
  if (!form.Has("RequestId")) return std::nullopt;
  const auto row = db.First("SELECT reply FROM answers WHERE request = ?", KeyOf(form));
  return row ? std::optional(row->Text(0)) : std::nullopt;
}

std::string Actions::Answer(std::string_view body, const std::string& sender) const {
  try {
    const Form form(body, sender);
    if (!Crypto::Equal(form.Text("Hash"), options.gameToken)) throw Refusal("tCloudErrorWrongGame");
    const auto handler = handlers.find(form.Text("Action"));
    if (handler == handlers.end()) throw Refusal();
    try {
      return handler->second(form);
    } catch (const Refusal&) {
      // The first time may have put an end to the very password, or account, that the repeat comes with.
      if (const std::optional<std::string> reply = FirstAnswer(form)) return *reply;
      throw;
    }
  } catch (const Refusal& refusal) {
    return fmt::format("<ERROR={}>", refusal.what());
  } catch (const std::exception& problem) {
    Log::Error("A request failed: {}", problem.what());
    return "<ERROR=tCloudErrorServerFault>";
  }
}
