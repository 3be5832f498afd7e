#include "server/web/Actions.h"

#include "engine/core/Log.h"
#include "server/ServerOptions.h"
#include "server/accounts/Accounts.h"
#include "server/base/Crypto.h"
#include "server/base/Database.h"

void Actions::Add(const std::string& name, Handler handler) {
  AddOpen(name, [this, handler = std::move(handler)](const Form& form) {
    const Account account = accounts.Authenticate(form);
    Database::Transaction transaction(db);
    std::string reply = handler(form, account);
    transaction.Commit();
    return reply;
  });
}

void Actions::AddOpen(const std::string& name, OpenHandler handler) {
  if (!handlers.emplace(name, std::move(handler)).second) throw std::logic_error("two actions are called " + name);
}

std::string Actions::Answer(std::string_view body, const std::string& sender) const {
  try {
    const Form form(body, sender);
    if (!Crypto::Equal(form.Text("Hash"), options.gameToken)) throw Refusal("tCloudErrorWrongGame");
    const auto handler = handlers.find(form.Text("Action"));
    if (handler == handlers.end()) throw Refusal();
    return handler->second(form);
  } catch (const Refusal& refusal) {
    return fmt::format("<ERROR={}>", refusal.what());
  } catch (const std::exception& problem) {
    Log::Error("A request failed: {}", problem.what());
    return "<ERROR=tCloudErrorServerFault>";
  }
}
