#pragma once

struct Server;

/// Registering, logging in and keeping an account, and the operator's list and bans.
namespace AccountActions {

void Install(Server& server);

}  // namespace AccountActions
