// A thousand players in a hundred rooms, each sending to the other nine at the rate of a match.
#include <enet/enet.h>

#include <barrier>
#include <cstring>
#include <thread>

#include "Bench.h"
#include "engine/Engine.h"
#include "engine/services/Device.h"
#include "engine/services/rooms/RoomsWire.h"
#include "harness/ServerProcess.h"
#include "harness/TestAccount.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr int kCrowds = 4;
constexpr int kCrowdSize = 250;
constexpr int kRoomSize = 10;
constexpr int kPacketsPerSecond = 13;
constexpr int kSeconds = 10;
constexpr size_t kPayloadBytes = 80;

/// Players who share a socket and a thread.
class Crowd {
public:
  std::vector<double> delays;  ///< Milliseconds, one for each packet that arrived.

  Crowd(int port, std::string name) : name(std::move(name)) {
    enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, 4 << 20);
    address.port = uint16_t(port);
    enet_address_set_host_ip(&address, "127.0.0.1");
    // The parameter has been moved from by now, so the name must come from the member. One account
    // serves the whole crowd, with a ticket for each player.
    const TestAccount captain{this->name + "@example.org"};
    captain.Register();
    for (std::string& ticket : tickets) ticket = Str::Words(captain.Post("Rooms_GetTicket"), "<>").at(1);
  }

  // Seats the players one at a time. ENet gives a new connection the first free peer slot, so
  // player i gets slot i, on which Send and ServeUntil rely. It also means that the first of every
  // ten has created the room before the others join.
  void Gather() {
    for (int i = 0; i < kCrowdSize; ++i) {
      enet_host_connect(host.get(), &address, 1, RoomsWire::kProtocol);
      ServeUntil([&] { return seated > i; });
    }
  }

  void Play() {
    constexpr int kTurns = kCrowdSize * kPacketsPerSecond * kSeconds;
    const Clock::time_point begun = Clock::now();
    for (int turn = 0; turn < kTurns; ++turn) {
      // 32,500 turns in ten seconds make one about every 308 microseconds, and 13 a second for
      // each player. Deadlines count from the start, so a late turn does not push back those after
      // it.
      ServeUntil([&] { return Clock::now() >= begun + 1ns * (1'000'000'000LL * kSeconds * turn / kTurns); });
      Speak(turn % kCrowdSize);
    }
    // Nine copies of each packet are due, 292,500 in all; the wait for them ends after five
    // seconds at the latest.
    ServeUntil([&] { return delays.size() == kTurns * (kRoomSize - 1); });
  }

private:
  void Speak(int player) {
    RoomsWire::Raise raise{.payload = std::string(kPayloadBytes, ' ')};
    for (int number = 1; number <= kRoomSize; ++number) {
      // Leaves out the sender, whose number in the room follows from the order of seating: player
      // 23 is number 4 in the third room.
      if (number != player % kRoomSize + 1) raise.targets.push_back(number);
    }
    const Clock::rep now = Clock::now().time_since_epoch().count();
    // The send time travels at the front of the payload. Sender and receiver share a process and
    // thus a steady clock, so Hear can simply subtract it.
    std::memcpy(raise.payload.data(), &now, sizeof now);
    Send(player, raise);
  }

  void Send(int player, const RoomsWire::Request& request) {
    const std::string bytes = RoomsWire::EncodeRequest(request);
    // This only queues the packet. It leaves when the host is next served, and that wait counts
    // towards the delay.
    enet_peer_send(&host->peers[player], 0, enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE));
  }

  // Serves the socket until the condition holds or five seconds have passed, and does not tell the
  // caller which. The condition is tested between batches of events, so a batch may overshoot it.
  void ServeUntil(const std::function<bool()>& done) {
    for (const Clock::time_point limit = Clock::now() + 5s; !done() && Clock::now() < limit;) {
      ENetEvent event;
      for (int got = enet_host_service(host.get(), &event, 1); got > 0;
           got = enet_host_check_events(host.get(), &event)) {
        const int player = int(event.peer - host->peers);
        if (event.type == ENET_EVENT_TYPE_CONNECT) Enter(player);
        if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
        Hear(RoomsWire::DecodeNotice({reinterpret_cast<char*>(event.packet->data), event.packet->dataLength}).value());
        enet_packet_destroy(event.packet);
      }
    }
  }

  void Enter(int player) {
    const std::string room = fmt::format("{}-{}", name, player / kRoomSize);
    Send(player, RoomsWire::Hello{.ticket = tickets[player]});
    // Both requests are reliable and share channel 0, so Hello arrives first.
    Send(player, player % kRoomSize ? RoomsWire::Request(RoomsWire::Join{room}) : RoomsWire::Create{room, kRoomSize});
  }

  void Hear(const RoomsWire::Notice& notice) {
    seated += std::holds_alternative<RoomsWire::Joined>(notice);
    if (const auto* event = std::get_if<RoomsWire::Event>(&notice)) {
      Clock::rep sent = 0;
      std::memcpy(&sent, event->payload.data(), sizeof sent);
      delays.push_back((Clock::now().time_since_epoch() - Clock::duration(sent)) / 1.0ms);
    }
  }

  std::unique_ptr<ENetHost, void (*)(ENetHost*)> host{enet_host_create(nullptr, kCrowdSize, 1, 0, 0),
                                                      enet_host_destroy};
  std::string name;
  ENetAddress address{};
  std::array<std::string, kCrowdSize> tickets;
  int seated = 0;
};

void Measure() {
  ServerProcess server(Device::DataFolder() / "server");
  server.Start();
  std::vector<Crowd> crowds;
  for (int i = 0; i < kCrowds; ++i) crowds.emplace_back(server.RoomsPort(), std::to_string(i));
  // Holds each crowd back until all have finished gathering, so that no match is measured while
  // others still connect.
  std::barrier allSeated(kCrowds);
  std::vector<std::jthread> threads;
  for (Crowd& crowd : crowds) {
    threads.emplace_back([&] {
      crowd.Gather();
      allSeated.arrive_and_wait();
      crowd.Play();
    });
  }
  // Destroying a jthread joins it, so the delays are complete before they are read.
  threads.clear();

  std::vector<double> delays;
  for (const Crowd& crowd : crowds) delays.insert(delays.end(), crowd.delays.begin(), crowd.delays.end());
  Bench::Report("relay_p99_ms", Bench::Percentile(delays, 0.99), "ms");
  const int expected = kCrowds * kCrowdSize * kPacketsPerSecond * kSeconds * (kRoomSize - 1);
  // Out of 1,170,000 expected packets, those that came after the last wait had ended count as lost
  // too.
  Bench::Report("relay_lost", expected - int(delays.size()), "packets");
}

const bool kRegistered = Bench::Add("relay", App::Display::none, Measure);

}  // namespace
