#pragma once

#include <string>

class Form;
struct Account;
struct Server;

/// The cloud copies of the players' saves, and the last few that each has replaced. The server keeps their bytes and
/// does not judge their progress.
namespace Saves {

void Install(Server& server);

/// For a login that names a save: that save, or only its digest when the client has the same. It must
/// end the reply, for a save may hold anything.
std::string LoginTags(Server& server, const Form& form, const Account& account);

}  // namespace Saves
