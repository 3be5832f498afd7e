#pragma once

#include "server/ServerOptions.h"
#include "server/accounts/Accounts.h"
#include "server/base/Database.h"
#include "server/web/Actions.h"

/// What the listeners and the operator's commands share. Making one opens the data folder and brings
/// its tables into being, but listens to nothing. Its parts are safe on any thread.
struct Server {
  explicit Server(ServerOptions chosen);

  const ServerOptions options;
  Database db;
  Accounts accounts;
  Actions actions;
  /// Each adds tags to the reply to a login, inside that login's transaction.
  std::vector<std::function<std::string(const Account&)>> loginTags;
};
