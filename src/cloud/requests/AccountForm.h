#pragma once

#include "engine/services/HttpRequest.h"

/// The head of every form that goes to the account server.
namespace AccountForm {

/// Action, Hash, GameName, GameVersion, SID and Mail. Needs the game adapter.
HttpFields Anonymous(const std::string& action, const std::string& email);
/// The same, and the password's digest.
HttpFields Signed(const std::string& action, const std::string& email, const std::string& password);
/// The same, for the account that is logged in.
HttpFields OfSession(const std::string& action);

HttpRequest Post(const HttpFields& form);

}  // namespace AccountForm
