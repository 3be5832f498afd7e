/*
 * Keeps an entry for the connection that each worker thread serves, and shuts down the sockets of
 * peers that take too long. The worker reports each stage from `Dequeue` to `End`, while the
 * watcher thread compares the age of every entry with the patience of the moment. Cutting off only
 * shuts the socket down, so that the worker's pending read or write ends; the entry stays until
 * that worker calls `End`. One mutex guards all the shared state.
 */
#include "server/web/Connections.h"

#include <sys/socket.h>
#include <unistd.h>

#include "server/base/Listening.h"

namespace {

using namespace std::chrono_literals;

/// For a request as a whole, and its answer: enough for the largest save on a poor line.
constexpr auto kPatience = 60s;
/// While others wait for a thread.
constexpr auto kPatienceInACrowd = 10s;
constexpr auto kPatienceAtTheEnd = 2s;
constexpr auto kWatchInterval = 500ms;
/// Most of the threads are taken then.
constexpr size_t kCrowd = 96;
/// Many friends may live behind one address.
constexpr size_t kShareOfNetwork = 48;

}  // namespace

// The thread may run at once, so `watcher` must stay the last member: the mutex, map and flags
// that it uses are made before it.
Connections::Connections() : watcher([this] { Watch(); }) {}

Connections::~Connections() {
  {
    // Under the lock, the flag cannot change between the watcher's test and its sleep, where the
    // notification would be lost.
    const std::lock_guard lock(mutex);
    ended = true;
  }
  finished.notify_all();
  watcher.join();
}

void Connections::Queue() {
  const std::lock_guard lock(mutex);
  ++queued;
}

void Connections::Dequeue() {
  const std::lock_guard lock(mutex);
  --queued;
}

void Connections::Begin(int socket) {
  const std::lock_guard lock(mutex);
  const auto [own, isNew] = open.try_emplace(std::this_thread::get_id(), Connection{-1, NetworkOf(socket)});
  if (!isNew) return;
  // Duplicated only for a new entry, so a repeated call leaks no descriptor.
  own->second.socket = dup(socket);
  if (finishing) CutOff(own->second);

  std::map<std::string, std::vector<Connection*>> networks;
  size_t others = 0;
  for (auto& [thread, connection] : open) {
    if (connection.cutOff || &connection == &own->second) continue;
    networks[connection.network].push_back(&connection);
    ++others;
  }
  // Past this line there are at least 96 others, so `networks` is not empty and `max_element` has
  // something to point to.
  if (others < kCrowd) return;
  const auto size = [](const auto& network) { return network.second.size(); };
  const auto& [name, busiest] = *std::ranges::max_element(networks, {}, size);
  // False sorts before true: a peer that the server has awaited since second 50 goes before one
  // that has waited for its answer since second 10.
  const auto rank = [](const Connection* connection) { return std::pair(connection->waits, connection->since); };
  if (busiest.size() >= kShareOfNetwork) CutOff(**std::ranges::min_element(busiest, {}, rank));
}

void Connections::Heard() { SetWaits(true); }
void Connections::Answering() { SetWaits(false); }

void Connections::SetWaits(bool waits) {
  const std::lock_guard lock(mutex);
  if (const auto own = open.find(std::this_thread::get_id()); own != open.end()) own->second.waits = waits;
}

void Connections::Answered() {
  const std::lock_guard lock(mutex);
  // Once finishing, the time is not renewed, so another answer does not prolong the last two
  // seconds.
  if (const auto own = open.find(std::this_thread::get_id()); own != open.end() && !finishing)
    own->second.since = Clock::now();
}

void Connections::End() {
  const std::lock_guard lock(mutex);
  const auto own = open.find(std::this_thread::get_id());
  if (own == open.end()) return;
  close(own->second.socket);
  open.erase(own);
}

void Connections::Finish() {
  const std::lock_guard lock(mutex);
  finishing = true;
  for (auto& [thread, connection] : open) {
    // Only reading is shut, so answers can still go out. The clock starts afresh, or long-lived
    // connections would be overdue at once.
    shutdown(connection.socket, SHUT_RD);
    connection.since = Clock::now();
  }
}

void Connections::Watch() {
  std::unique_lock lock(mutex);
  // The wait gives up the lock, and each pass over the entries holds it.
  while (!finished.wait_for(lock, kWatchInterval, [this] { return ended; })) {
    // For a moment, whoever connects waits though threads are free.
    const bool isCrowded = queued > 0 && open.size() >= kCrowd;
    const auto patience = finishing ? kPatienceAtTheEnd : isCrowded ? kPatienceInACrowd : kPatience;
    for (auto& [thread, connection] : open) {
      if (Clock::now() - connection.since > patience) CutOff(connection);
    }
  }
}

void Connections::CutOff(Connection& connection) {
  // This reaches the worker's descriptor as well, since both refer to one socket. Closing the
  // duplicate is left to `End`.
  shutdown(connection.socket, SHUT_RDWR);
  connection.cutOff = true;
}
