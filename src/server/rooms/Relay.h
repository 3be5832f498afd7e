#pragma once

#include <memory>
#include <string>
#include <thread>

class Tickets;

/// One region's rooms service: `Rooms` on a UDP port, served by a thread of its own for as long as this lives.
/// A peer that talks nonsense, too much or not at all is dismissed, and nobody else notices.
class Relay {
public:
  struct Options {
    std::string host = "127.0.0.1";
    int port = 0;  ///< 0 takes a free one.
    int maxPlayers = 2000;
  };

  /// Throws when the port cannot be had.
  Relay(const Options& options, Tickets& tickets);
  ~Relay();

  int Port() const;

private:
  class Service;

  std::unique_ptr<Service> service;
  std::jthread thread;
};
