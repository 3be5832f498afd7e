#include "server/base/Listening.h"

#include <fmt/format.h>

#include <cerrno>
#include <system_error>

std::runtime_error CannotListen(const char* protocol, const std::string& address, int port) {
  const int reason = errno;
  const char* advice = "";
  if (reason == EADDRINUSE) {
    advice = ". Another server is running, perhaps that of scripts/play: end it, or choose another --port";
  } else if (reason == EADDRNOTAVAIL) {
    advice = ". --listen takes an address of this machine, or 0.0.0.0 for all of them";
  }
  return std::runtime_error(fmt::format("cannot listen on {} {}:{}: {}{}", protocol, address, port,
                                        std::generic_category().message(reason), advice));
}
