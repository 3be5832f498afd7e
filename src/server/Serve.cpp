#include "server/Serve.h"

#include <csignal>

#include "server/Backup.h"
#include "server/Server.h"
#include "server/chat/ChatRoom.h"
#include "server/rooms/RoomsService.h"
#include "server/web/WebServer.h"

namespace {

/// Call before any thread starts, so that all inherit the block.
sigset_t BlockEndingSignals() {
  sigset_t signals;
  sigemptyset(&signals);
  for (const int ending : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&signals, ending);
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);
  std::signal(SIGPIPE, SIG_IGN);
  return signals;
}

}  // namespace

void Serve(const ServerOptions& options) {
  const sigset_t ending = BlockEndingSignals();
  const DataFolderLock lock(options.data);
  Server server(options);
  RoomsService rooms(server);
  const ChatRoom chat(options.listen, options.ChatPort());
  const WebServer web(server);

  fmt::print("Listening at https://{}:{}\n", options.host, options.port);
  std::fflush(stdout);
  int received = 0;
  sigwait(&ending, &received);
}
