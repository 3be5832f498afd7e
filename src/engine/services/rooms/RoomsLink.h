#pragma once

#include <atomic>
#include <chrono>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/services/rooms/RoomsClient.h"

/// An ENet connection to whichever of some relays answers first, served by its own thread.
class RoomsLink {
public:
  struct News {
    enum class Kind { linked, message, ended };

    Kind kind;
    /// The index of the relay that answered, or the `RoomsWire::Farewell`.
    uint32_t number = 0;
    std::string bytes;
  };

  explicit RoomsLink(std::vector<RoomsClient::Address> relays);
  /// Waits a moment, at most, for what was sent to get through.
  ~RoomsLink();

  void Send(std::string bytes, bool reliable);
  /// Says goodbye once all that was sent has arrived.
  void Close() { closing = true; }
  /// Drops the connection at that time, unless it is moved.
  void SetDeadline(std::chrono::steady_clock::time_point time) { deadline = time; }
  std::optional<News> Next();
  int RoundTripMilliseconds() const { return roundTrip; }

private:
  struct Outgoing {
    std::string bytes;
    bool reliable;
  };
  class Session;

  void Post(News item);

  std::mutex mutex;
  std::deque<News> news;
  std::vector<Outgoing> outgoing;
  std::atomic<int> roundTrip = 0;
  std::atomic<bool> closing = false;
  std::atomic<bool> abandoned = false;
  std::atomic<std::chrono::steady_clock::time_point> deadline = std::chrono::steady_clock::time_point::max();
  std::thread thread;
};
