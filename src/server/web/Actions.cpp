#include "server/web/Actions.h"

#include "engine/core/Encoding.h"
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

/// More changes than any game makes before it hears of the first.
constexpr int kAnswersOfAccount = 1000;

constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS change_answers (
    id INTEGER PRIMARY KEY,
    request TEXT NOT NULL UNIQUE,
    account TEXT NOT NULL,
    reply TEXT NOT NULL,
    given INTEGER NOT NULL);
  CREATE INDEX IF NOT EXISTS change_answers_by_age ON change_answers (given);
  CREATE INDEX IF NOT EXISTS change_answers_of_account ON change_answers (account))";

/// The former table had the replies to mere questions too, whole saves among them.
constexpr const char* kTakeOverAnswers = R"(
  INSERT INTO change_answers SELECT NULL, request, '', reply, given FROM answers WHERE length(reply) < 4096;
  DROP TABLE answers)";

/// The number is unguessable, so it proves who sent the form even if the password has changed since, perhaps by this
/// very form. Only its hash is kept.
std::string KeyOf(const Form& form) {
  return Crypto::Hash(form.Digest("RequestId") + form.Text("Action") + Str::ToLower(form.Text("Mail")));
}

/// A ban leaves him his career and his account. He may also take his leave of others, and return what they gave him.
bool IsForbiddenToBarred(const Form& form) {
  const std::string& action = form.Text("Action");
  if (action == "AddPlayerGift") return form.Text("Message") != Encoding::ToBase64("tGiftGiverRefuseMessage");
  return action == "CompletedChallangeOfTheDay" || (action.starts_with("Multi_") && action != "Multi_LeaveClan");
}

}  // namespace

Actions::Actions(const ServerOptions& options, Database& db, Accounts& accounts)
    : options(options), db(db), accounts(accounts) {
  Database::Transaction transaction(db);
  db.Define(kTables);
  if (db.First("SELECT 1 FROM sqlite_master WHERE name = 'answers'")) db.Define(kTakeOverAnswers);
  transaction.Commit();
}

void Actions::AddQuestion(const std::string& name, Handler handler) {
  AddOpen(name, [this, handler = std::move(handler)](const Form& form) {
    const Account account = accounts.Authenticate(form);
    Database::Transaction transaction(db);
    std::string reply = handler(form, account);
    transaction.Commit();
    return reply;
  });
}

void Actions::Add(const std::string& name, Handler handler) {
  AddOpen(name, [this, handler = std::move(handler)](const Form& form) {
    const Account account = accounts.Authenticate(form);
    if (!account.ban.empty() && IsForbiddenToBarred(form)) throw Refusal();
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
  if (form.Has("RequestId")) Keep(form, reply);
  transaction.Commit();
  return reply;
}

void Actions::Keep(const Form& form, const std::string& reply) {
  // By its address, for the account may just have ended.
  const std::string account = Crypto::Hash(Str::ToLower(form.Text("Mail")));
  db.Execute("DELETE FROM change_answers WHERE given < ?", Clock::Now() - kMemorySeconds);
  db.Execute("INSERT INTO change_answers VALUES (NULL, ?, ?, ?, ?)", KeyOf(form), account, reply, Clock::Now());
  db.Execute(R"(
    DELETE FROM change_answers WHERE account = ?1
    AND id <= (SELECT id FROM change_answers WHERE account = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2))",
             account, kAnswersOfAccount);
}

std::optional<std::string> Actions::FirstAnswer(const Form& form) const {
  if (!form.Has("RequestId")) return std::nullopt;
  const auto row = db.First("SELECT reply FROM change_answers WHERE request = ?", KeyOf(form));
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
