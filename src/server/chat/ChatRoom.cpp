#include "server/chat/ChatRoom.h"

#include <fmt/core.h>

#include <utility>
// Asio's coroutine header needs <utility> first.
#include <asio.hpp>
#include <set>

#include "engine/core/Str.h"
#include "server/base/Listening.h"
#include "server/base/RateLimit.h"

namespace {

using asio::ip::tcp;

constexpr size_t kHeaderBytes = 4;
constexpr size_t kMaxBodyBytes = 512;
constexpr size_t kMaxNameBytes = 128;
constexpr size_t kMaxConnections = 900;
/// Past it, a newcomer takes the place of his network's oldest connection, and in a full room of the oldest of all, but
/// rather of one that never said a word.
constexpr size_t kShareOfNetwork = 100;
/// A listener that falls this far behind is not reading.
constexpr size_t kMaxBacklogBytes = 256 << 10;

struct Guest {
  explicit Guest(tcp::socket accepted) : socket(std::move(accepted)), network(NetworkOf(socket.native_handle())) {}

  tcp::socket socket;
  const std::string network;
  const std::chrono::steady_clock::time_point arrived = std::chrono::steady_clock::now();
  std::string incoming, sending, backlog;
  /// ":id:name:", once it has spoken.
  std::string signature;
  RateLimit lines{1, 10};
};

/// The length of the ":id:name:" that a first line must begin with.
std::optional<size_t> SignatureLength(const std::string& line) {
  const std::vector<std::string> parts = Str::Split(line, ':');
  if (parts.size() < 4 || !parts[0].empty() || parts[2].size() > kMaxNameBytes) return std::nullopt;
  if (parts[1].size() > 10 || Str::ParseInt64(parts[1]).value_or(-1) < 0) return std::nullopt;
  return parts[1].size() + parts[2].size() + 3;
}

}  // namespace

class ChatRoom::Service {
public:
  Service(const std::string& host, int port) {
    try {
      acceptor = tcp::acceptor(context, {asio::ip::make_address(host), uint16_t(port)});
    } catch (const std::system_error& problem) {
      errno = problem.code().value();
      throw CannotListen("TCP", host, port);
    }
    boundPort = acceptor.local_endpoint().port();
    Accept();
  }

  asio::io_context context;
  int boundPort = 0;

private:
  using GuestPtr = std::shared_ptr<Guest>;

  void Accept() {
    acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
      if (error) {
        // Out of descriptors, most likely: trying again at once would only spin.
        retry.expires_after(std::chrono::seconds(1));
        return retry.async_wait([this](std::error_code) { Accept(); });
      }
      Welcome(std::make_shared<Guest>(std::move(socket)));
      Accept();
    });
  }

  void Welcome(const GuestPtr& guest) {
    std::error_code ignored;
    guest->socket.set_option(tcp::socket::keep_alive(true), ignored);
    MakeRoom(guest->network);
    guests.insert(guest);
    AnnounceCount();
    ReadFrame(guest);
  }

  void MakeRoom(const std::string& network) {
    const bool isFull = guests.size() >= kMaxConnections;
    std::vector<GuestPtr> neighbours;
    std::ranges::copy_if(guests, std::back_inserter(neighbours),
                         [&](const GuestPtr& guest) { return isFull || guest->network == network; });
    if (neighbours.size() < kShareOfNetwork) return;
    Drop(*std::ranges::min_element(
        neighbours, {}, [](const GuestPtr& guest) { return std::pair(!guest->signature.empty(), guest->arrived); }));
  }

  void Read(const GuestPtr& guest, size_t count, std::function<void()> then) {
    guest->incoming.resize(count);
    asio::async_read(
        guest->socket, asio::buffer(guest->incoming),
        [this, guest, then = std::move(then)](std::error_code error, size_t) { error ? Drop(guest) : then(); });
  }

  void ReadFrame(const GuestPtr& guest) {
    Read(guest, kHeaderBytes, [this, guest] {
      const int length = Str::ParseInt(guest->incoming).value_or(-1);
      if (length < 0 || length > int(kMaxBodyBytes)) return Drop(guest);
      Read(guest, length, [this, guest] { Hear(*guest) ? ReadFrame(guest) : Drop(guest); });
    });
  }

  /// False for a line that breaks the protocol. Lines that come too fast are passed over.
  bool Hear(Guest& guest) {
    std::string text = Str::Encode(Str::Decode(guest.incoming));
    if (guest.signature.empty()) {
      const std::optional<size_t> length = SignatureLength(text);
      if (!length) return false;
      guest.signature = text.substr(0, *length);
      text.erase(0, *length);
    }
    if (!text.empty() && guest.lines.Spend()) Broadcast(Str::CutToBytes(guest.signature + text, kMaxBodyBytes));
    return true;
  }

  void Drop(const GuestPtr& guest) {
    std::error_code ignored;
    guest->socket.close(ignored);
    if (guests.erase(guest)) AnnounceCount();
  }

  void AnnounceCount() { Broadcast(fmt::format(":CNT={}", guests.size())); }

  void Broadcast(const std::string& line) {
    const std::string frame = fmt::format("{:{}}{}", line.size(), kHeaderBytes, line);
    for (const GuestPtr& guest : guests) {
      guest->backlog += frame;
      // Closing fails its pending read, which drops it once this loop is over.
      if (std::error_code ignored; guest->backlog.size() > kMaxBacklogBytes) guest->socket.close(ignored);
      if (guest->sending.empty()) Flush(guest);
    }
  }

  void Flush(const GuestPtr& guest) {
    guest->sending = std::exchange(guest->backlog, {});
    if (guest->sending.empty()) return;
    asio::async_write(guest->socket, asio::buffer(guest->sending),
                      [this, guest](std::error_code error, size_t) { error ? Drop(guest) : Flush(guest); });
  }

  tcp::acceptor acceptor{context};
  asio::steady_timer retry{context};
  std::set<GuestPtr> guests;
};

ChatRoom::ChatRoom(const std::string& host, int port)
    : service(std::make_unique<Service>(host, port)), thread([this] { service->context.run(); }) {}

ChatRoom::~ChatRoom() {
  service->context.stop();
  thread.join();
}

int ChatRoom::Port() const { return service->boundPort; }
