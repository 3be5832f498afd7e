/*
 * Words the error for a port that cannot be opened, and reduces a peer's address to bytes that can
 * stand for its network.
 */
#include "server/base/Listening.h"

#include <fmt/format.h>
#include <netinet/in.h>

#include <cerrno>
#include <system_error>

std::runtime_error CannotListen(const char* protocol, const std::string& address, int port) {
  // Copied first, as building the text may change `errno`.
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

std::string NetworkOf(int socket) {
  sockaddr_storage peer{};
  socklen_t size = sizeof peer;
  if (getpeername(socket, reinterpret_cast<sockaddr*>(&peer), &size) != 0) return {};
  if (peer.ss_family == AF_INET) {
    const auto& address = reinterpret_cast<const sockaddr_in&>(peer).sin_addr;
    return {reinterpret_cast<const char*>(&address), sizeof address};
  }
  constexpr size_t kHouseholdBytes = 8;
  const in6_addr& address = reinterpret_cast<const sockaddr_in6&>(peer).sin6_addr;
  // A mapped IPv4 address keeps all 16 bytes: its first 8 are zero for everyone, so cutting it
  // would put all such peers in one network. Plain IPv6 keeps its first 64 bits.
  return {reinterpret_cast<const char*>(&address), IN6_IS_ADDR_V4MAPPED(&address) ? sizeof address : kHouseholdBytes};
}
