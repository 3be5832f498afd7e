#include "server/rooms/RoomsService.h"

#include <ctime>

#include "server/Server.h"
#include "server/web/Form.h"

namespace {

/// Empty for a guest.
std::string UserId(Server& server, const Form& form) {
  if (form.Text("Mail").empty()) return "";
  const Account account = server.accounts.Authenticate(form);
  if (!account.ban.empty()) throw Refusal();
  return std::to_string(account.id);
}

}  // namespace

RoomsService::RoomsService(Server& server)
    : tickets(server.options.data / "rooms.key"),
      relay({server.options.listen, server.options.RoomsPort(), server.options.maxPlayers}, tickets) {
  server.actions.AddOpen("Rooms_GetTicket", [this, &server](const Form& form) {
    const ServerOptions& options = server.options;
    return fmt::format("<ROOMS_TICKET>{}</ROOMS_TICKET><REGIONS>{}=:{};{}</REGIONS>",
                       tickets.Issue(UserId(server, form), std::time(nullptr)), options.region, options.RoomsPort(),
                       fmt::join(options.otherRegions, ";"));
  });
}
