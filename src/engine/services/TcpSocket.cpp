/*
 * Runs one non-blocking TCP descriptor, yet lets the caller treat connecting and writing as plain
 * calls that return when done. Both wait in `AwaitWritable`, which polls in short steps; reading
 * takes what is there and returns. A failure goes through `Fail`, which keeps the reason and
 * closes the descriptor, so `IsOpen` turns false with it.
 */
#include "engine/services/TcpSocket.h"

#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <memory>
#include <system_error>
#include <utility>

namespace {

constexpr int kPollMilliseconds = 20;
constexpr int kPatienceMilliseconds = 8000;

std::string Reason(int code) { return std::system_category().message(code); }

}  // namespace

bool TcpSocket::Connect(const std::string& host, int port, const std::function<bool()>& cancelled) {
  Close();
  const addrinfo wanted{.ai_socktype = SOCK_STREAM};
  addrinfo* found = nullptr;
  if (const int code = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found))
    return Fail(gai_strerror(code));
  const std::unique_ptr<addrinfo, void (*)(addrinfo*)> addresses(found, freeaddrinfo);

  for (const addrinfo* address = found; address; address = address->ai_next) {
    descriptor = socket(address->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    // On a non-blocking socket EINPROGRESS means that the attempt is under way, not that it
    // failed.
    if (!IsOpen() || (connect(descriptor, address->ai_addr, address->ai_addrlen) != 0 && errno != EINPROGRESS)) {
      Fail(Reason(errno));
    } else if (AwaitWritable(cancelled)) {
      // Writable means only that the attempt is over. SO_ERROR tells how it went: 0, or for
      // instance ECONNREFUSED.
      int code = 0;
      socklen_t size = sizeof code;
      getsockopt(descriptor, SOL_SOCKET, SO_ERROR, &code, &size);
      if (code == 0) return true;
      Fail(Reason(code));
    }
  }
  return false;
}

bool TcpSocket::Write(std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t sent = send(descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (sent >= 0) {
      // The kernel may take a part: of 10000 bytes with 4000 taken, the next round offers the
      // other 6000.
      bytes.remove_prefix(sent);
    } else if (errno != EAGAIN) {
      return Fail(Reason(errno));
    } else if (!AwaitWritable({})) {
      return false;
    }
  }
  return true;
}

std::optional<std::string> TcpSocket::Read() {
  char buffer[4096];
  const ssize_t received = recv(descriptor, buffer, sizeof buffer, 0);
  if (received > 0) return std::string(buffer, received);
  // Kept away from `Fail`, which would close a healthy connection.
  if (received < 0 && errno == EAGAIN) return "";
  Fail(received == 0 ? "the other end closed the connection" : Reason(errno));
  return std::nullopt;
}

void TcpSocket::Close() {
  if (IsOpen()) close(std::exchange(descriptor, -1));
}

bool TcpSocket::AwaitWritable(const std::function<bool()>& cancelled) {
  // At most 400 polls of 20 ms, with `cancelled` asked before each.
  for (int waited = 0; waited < kPatienceMilliseconds; waited += kPollMilliseconds) {
    if (cancelled && cancelled()) return Fail("cancelled");
    pollfd watched{.fd = descriptor, .events = POLLOUT};
    if (poll(&watched, 1, kPollMilliseconds) > 0) return true;
  }
  return Fail("timed out");
}

bool TcpSocket::Fail(std::string_view reason) {
  error = reason;
  Close();
  return false;
}
