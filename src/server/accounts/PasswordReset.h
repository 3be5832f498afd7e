#pragma once

#include <string>

struct Server;

/// A forgotten password: the game asks for a mail, whose link opens a page that sets a new one, once.
namespace PasswordReset {

inline constexpr const char* kPath = "/reset";

void Install(Server& server);

// Both return a web page.
std::string ShowPage(Server& server, const std::string& token);
std::string SubmitPage(Server& server, const std::string& body);

}  // namespace PasswordReset
