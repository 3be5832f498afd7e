#include "server/Serve.h"

#include <sys/resource.h>
#include <unistd.h>

#include <csignal>

#include "server/Backup.h"
#include "server/Server.h"
#include "server/chat/ChatRoom.h"
#include "server/rooms/RoomsService.h"
#include "server/web/WebServer.h"

namespace {

/// The system allows a program more than it gives it at first. Whoever fills one listener must not close the others.
void AllowManyConnections() {
  rlimit files{};
  if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

/// Call before any thread starts, so that all inherit the block.
sigset_t BlockSignals() {
  sigset_t signals;
  sigemptyset(&signals);
  for (const int each : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&signals, each);
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);
  std::signal(SIGPIPE, SIG_IGN);
  return signals;
}

/// SIGHUP also tells that the terminal has just been closed from which the server was started. One that had gone before
/// has left the server running.
void ServeUntilTold(const sigset_t& signals, WebServer& web) {
  constexpr timespec kGlance{.tv_sec = 1, .tv_nsec = 0};
  for (bool hadTerminal = isatty(STDIN_FILENO);;) {
    const int received = sigtimedwait(&signals, nullptr, &kGlance);
    const bool hasTerminal = isatty(STDIN_FILENO);
    const bool isClosed = hadTerminal && !hasTerminal;
    if (received > 0 && (received != SIGHUP || isClosed)) return;
    if (received == SIGHUP) web.ReadCertificate();
    hadTerminal = hasTerminal;
  }
}

/// What has been acknowledged is on the disk, so nothing is lost with a thread that still waits for a mail server.
void EndWithinSeconds() {
  std::thread([] {
    std::this_thread::sleep_for(std::chrono::seconds(5));
    std::_Exit(EXIT_SUCCESS);
  }).detach();
}

}  // namespace

void Serve(const ServerOptions& options) {
  const sigset_t signals = BlockSignals();
  AllowManyConnections();
  const DataFolderLock lock(options.data);
  Server server(options);
  RoomsService rooms(server);
  const ChatRoom chat(options.listen, options.ChatPort());
  WebServer web(server);

  fmt::print("Listening at https://{}:{}\n", options.host, options.port);
  std::fflush(stdout);
  ServeUntilTold(signals, web);
  EndWithinSeconds();
}
