#pragma once

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <string>
#include <thread>

/// The open connections of a listener that serves each on a thread of its own, of which there are only so many. Peers
/// that take their time are cut off, so that nobody keeps the others waiting.
class Connections {
public:
  Connections();
  ~Connections();

  /// Whoever connects has to wait until a thread is free. Called for each before it is served.
  void Queue();
  // The next six are called on the thread that serves the connection.
  void Dequeue();
  /// Again for the same connection changes nothing. In a crowd, the network that has the most, and more than its share,
  /// loses its oldest one, but rather one that keeps the server waiting than one that waits for the server.
  void Begin(int socket);
  /// A request has come in whole.
  void Heard();
  /// Its answer is ready, and goes out as fast as the peer takes it.
  void Answering();
  /// A request has been answered, so the next has all its time.
  void Answered();
  void End();

  /// Nothing more is read. What has been asked is still answered, if the peer is quick to take it.
  void Finish();

private:
  using Clock = std::chrono::steady_clock;

  struct Connection {
    /// A second descriptor, for the first may already be closed and belong to another peer.
    int socket;
    std::string network;
    Clock::time_point since = Clock::now();
    bool waits = false, cutOff = false;
  };

  void SetWaits(bool waits);
  void Watch();
  static void CutOff(Connection& connection);

  std::mutex mutex;
  std::condition_variable finished;
  std::map<std::thread::id, Connection> open;
  int queued = 0;
  bool finishing = false, ended = false;
  std::thread watcher;
};
