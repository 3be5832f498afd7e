/*
 * Opens the database, builds the parts that work on it, and then has each service install itself
 * on the finished server.
 */
#include "server/Server.h"

#include "server/accounts/AccountActions.h"
#include "server/accounts/Challenges.h"
#include "server/accounts/Grants.h"
#include "server/accounts/PasswordReset.h"
#include "server/accounts/Saves.h"
#include "server/community/Community.h"

// Members are built in the order of their declaration, not of this list: options must stay ahead
// of db, which takes its path from there, and db ahead of accounts and actions.
Server::Server(ServerOptions chosen)
    : options(std::move(chosen)), db(options.data / "galleonix.db"), accounts(db), actions(options, db, accounts) {
  AccountActions::Install(*this);
  Saves::Install(*this);
  PasswordReset::Install(*this);
  Grants::Install(*this);
  Challenges::Install(*this);
  Community::InstallPlayers(*this);
  Community::InstallClans(*this);
  Community::InstallScores(*this);
  Community::InstallTournaments(*this);
  Community::InstallGifts(*this);
}
