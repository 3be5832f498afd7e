// Whatever is said to the chat room inside one connection.
#include <sys/socket.h>

#include "engine/core/Str.h"
#include "fuzz/ServerTarget.h"
#include "server/chat/ChatRoom.h"

namespace {

constexpr size_t kHeaderBytes = 4;
constexpr int kMaxBodyBytes = 512;

class ChatTarget : public ServerTarget {
public:
  bool Take(std::string_view input) override {
    const Connection connection(room.Port());
    // Nonsense at the end has the room break off. A polite goodbye would tie up a port for a minute.
    const std::string said = std::string(input) + std::string(2 * kMaxBodyBytes, 'x');
    send(connection.socket, said.data(), said.size(), 0);
    std::string heard;
    char bytes[4096];
    for (ssize_t count; (count = recv(connection.socket, bytes, sizeof bytes, 0)) > 0;) heard.append(bytes, count);
    CheckFrames(heard);
    return true;
  }

private:
  /// The last may be cut short, when the room has hung up.
  static void CheckFrames(std::string_view heard) {
    for (bool first = true; heard.size() >= kHeaderBytes; first = false) {
      const int length = Str::ParseInt(heard.substr(0, kHeaderBytes)).value_or(-1);
      Require(length > 0 && length <= kMaxBodyBytes, "a frame has no fit length");
      if (heard.size() < kHeaderBytes + length) return;
      const std::string_view body = heard.substr(kHeaderBytes, length);
      RequireEqual(body, Str::Encode(Str::Decode(body)), "a line is not UTF-8");
      Require(body.starts_with(":CNT=") == first, "a guest's line poses as the count");
      heard.remove_prefix(kHeaderBytes + length);
    }
  }

  const ChatRoom room{server.options.listen, 0};
};

const bool kRegistered = FuzzTarget::Add<ChatTarget>("chat");

}  // namespace
