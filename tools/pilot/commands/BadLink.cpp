// A slow and lossy stretch of network between this game and the rooms relay.
#include <enet/enet.h>

#include <atomic>
#include <deque>
#include <thread>

#include "../Pilot.h"
#include "engine/services/rooms/RoomsClient.h"

namespace {

using Clock = std::chrono::steady_clock;

/// Forwards datagrams between one client and the relay, from a loopback port of its own.
class BadLink {
public:
  // own starts zeroed, so binding it to port 0 lets the system choose a free port, which is then
  // read back for Entrance. The thread starts last, once the socket and both addresses are ready.
  BadLink(const RoomsClient::Address& target, Clock::duration delayEachWay, float loss)
      : delay(delayEachWay), loss(loss) {
    enet_address_set_host(&relay, target.host.c_str());
    relay.port = uint16_t(target.port);
    enet_address_set_host_ip(&own, "127.0.0.1");
    enet_socket_bind(socket, &own);
    enet_socket_get_address(socket, &own);
    // Without this, Collect would wait for the next datagram and hold up those that Deliver has to
    // send.
    enet_socket_set_option(socket, ENET_SOCKOPT_NONBLOCK, 1);
    thread = std::jthread([this](const std::stop_token& stop) {
      for (; !stop.stop_requested(); std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
        Collect();
        Deliver();
      }
      enet_socket_destroy(socket);
    });
  }

  /// Of every link.
  static inline std::atomic<Clock::time_point> outageEnd{};

  RoomsClient::Address Entrance() const { return {"127.0.0.1", own.port}; }

private:
  struct Datagram {
    Clock::time_point due;
    ENetAddress to;
    std::string bytes;
  };

  // The sender's port alone tells the relay from the client. The client's address is learnt from
  // its own datagrams, and answers go to the latest one seen.
  void Collect() {
    char bytes[ENET_PROTOCOL_MAXIMUM_MTU];
    ENetBuffer buffer{.data = bytes, .dataLength = sizeof bytes};
    ENetAddress from;
    for (int size; (size = enet_socket_receive(socket, &from, &buffer, 1)) > 0;) {
      const bool fromRelay = from.port == relay.port;
      if (!fromRelay) client = from;
      // Loss is decided on arrival, anew for each datagram. Those already under way when an outage
      // begins are still delivered.
      if (luck.Value() >= loss && Clock::now() >= outageEnd.load())
        underWay.push_back({Clock::now() + delay, fromRelay ? client : relay, std::string(bytes, size)});
    }
  }

  // Every datagram of a link waits equally long, so the queue is in order of due time and only its
  // front needs a look.
  void Deliver() {
    for (; !underWay.empty() && underWay.front().due <= Clock::now(); underWay.pop_front()) {
      Datagram& datagram = underWay.front();
      const ENetBuffer buffer{.data = datagram.bytes.data(), .dataLength = datagram.bytes.size()};
      enet_socket_send(socket, &datagram.to, &buffer, 1);
    }
  }

  const ENetSocket socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
  ENetAddress own{}, relay{}, client{};
  Clock::duration delay;
  float loss;
  RandomStream luck;
  std::deque<Datagram> underWay;
  // Must stay the last field: it is destroyed first, and so stops and joins before the queue and
  // the addresses that it uses are gone.
  std::jthread thread;
};

void SpoilTheLink(Pilot&, Words& words) {
  const std::chrono::milliseconds delay(words.Int());
  const float loss = words.Float() / 100;
  // Each connection gets a link of its own with the numbers of the latest command. The links last
  // until the program ends, and a deque never moves them, which matters because their threads hold
  // on to this.
  RoomsClient::detour = [=](const RoomsClient::Address& relay) {
    static std::deque<BadLink> links;
    return links.emplace_back(relay, delay, loss).Entrance();
  };
}

/// The game goes on meanwhile.
void BreakTheLink(Pilot&, Words& words) {
  // A new outage replaces the end of the one before rather than adding to it. 1.5 seconds become
  // 1500 milliseconds.
  BadLink::outageEnd = Clock::now() + std::chrono::milliseconds(int(words.Float() * 1000));
}

const bool kRegistered = Pilot::AddCommands({
    {"bad-link MILLISECONDS PERCENT", "delays and loses the datagrams of later rooms connections, each way",
     SpoilTheLink},
    {"outage SECONDS", "loses every datagram of the connections behind a bad-link for so long", BreakTheLink},
});

}  // namespace
