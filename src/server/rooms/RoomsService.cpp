/*
 * Opens this region's relay on the rooms port, and registers the web action through which a player
 * who has signed in gets a ticket for it.
 */
#include "server/rooms/RoomsService.h"

#include <ctime>

#include "server/Server.h"
#include "server/web/Form.h"

RoomsService::RoomsService(Server& server)
    : tickets(server.options.data / "rooms.key"),
      relay({server.options.listen, server.options.RoomsPort(), server.options.maxPlayers}, tickets) {
  server.actions.AddOpen("Rooms_GetTicket", [this, &server](const Form& form) {
    const Account account = server.accounts.Authenticate(form);
    // An open handler gets no ban check from `Actions`, so barred accounts are turned away here.
    if (!account.ban.empty()) throw Refusal();
    const ServerOptions& options = server.options;
    return fmt::format("<ROOMS_TICKET>{}</ROOMS_TICKET><REGIONS>{}=:{};{}</REGIONS>",
                       tickets.Issue(std::to_string(account.id), std::time(nullptr)), options.region,
                       options.RoomsPort(), fmt::join(options.otherRegions, ";"));
  });
}
