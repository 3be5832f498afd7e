/*
 * Runs a server inside the fuzzing process, with a temporary data folder, a free port and
 * ready-made accounts. Targets reach it through a plain TCP connection, or run its commands by
 * name. An error that the server logs is a finding.
 */
#include "fuzz/ServerTarget.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sodium.h>
#include <unistd.h>

#include <csignal>

#include "server/Command.h"
#include "server/base/Crypto.h"

namespace {

sockaddr_in Loopback(int port) { return {AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}}; }

int FreePort() {
  const int probe = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address = Loopback(0);
  socklen_t size = sizeof address;
  auto* generic = reinterpret_cast<sockaddr*>(&address);
  // Binding to port 0 lets the system choose a free one, and getsockname tells which.
  FuzzTarget::Require(bind(probe, generic, size) == 0 && getsockname(probe, generic, &size) == 0, "no port is free");
  close(probe);
  return ntohs(address.sin_port);
}

ServerOptions Prepare() {
  // Writing to a connection that the other side has closed would otherwise end the process.
  std::signal(SIGPIPE, SIG_IGN);
  std::string folder = std::filesystem::temp_directory_path() / "galleonix-XXXXXX";
  // mkdtemp replaces the X's in place, so folder then holds the real name.
  FuzzTarget::Require(sodium_init() >= 0 && mkdtemp(folder.data()), "the server cannot be set up");
  return {.data = folder, .content = GALLEONIX_CONTENT, .port = FreePort(), .gameToken = "token", .saveSalt = "salt"};
}

}  // namespace

ServerTarget::Connection::Connection(int port) : socket(::socket(AF_INET, SOCK_STREAM, 0)) {
  const sockaddr_in address = Loopback(port);
  Require(connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0, "nobody listens");
  const int on = 1;
  // Sends small messages at once instead of gathering them.
  setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

ServerTarget::Connection::~Connection() { close(socket); }

ServerTarget::ServerTarget()
    : server(Prepare()),
      listener([](Log::Level level, std::string_view line) { Require(level != Log::Level::error, line); }) {
  // Hashing a password is slow on purpose, so the accounts share one hash.
  const std::string hash = Crypto::HashPassword(kPasswordDigest);
  for (int id = 1; id <= kAccounts; ++id) server.accounts.Create(fmt::format("{}@example.org", id), hash, false);
}

ServerTarget::~ServerTarget() { std::filesystem::remove_all(server.options.data); }

void ServerTarget::Operate(std::string_view name, const std::vector<std::string>& arguments) {
  for (const Command& command : Command::All()) {
    // The space keeps a name from matching a longer one, as "add" would "address". An unknown name
    // does nothing.
    if (std::string_view(command.usage).starts_with(fmt::format("{} ", name))) command.run(server, arguments);
  }
}
