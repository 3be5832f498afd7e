/*
 * Carries the talk of one chat room over TCP on a detached thread. Send puts frames in a queue,
 * from which the thread writes one per step before it reads what has arrived. Results go back
 * through the GameThreadQueue, so the callbacks run wherever that queue is drained. Both sides
 * hold the shared Line, which therefore lives until the last of them lets go. Disconnect only
 * raises a flag that the thread looks at between its actions.
 */
#include "net/chat/NetChatRoomTask.h"

#include <thread>
#include <utility>

#include "engine/services/TcpSocket.h"
#include "net/chat/ChatFrames.h"
#include "net/rooms/GameThreadQueue.h"

namespace {

constexpr std::chrono::milliseconds kFirstStepDelay(50);
constexpr std::chrono::milliseconds kStepInterval(30);

}  // namespace

/// What the two threads share.
struct NetChatRoomTask::Line {
  // The port and the callbacks are set before the thread starts and not changed afterwards, so
  // they are read without a lock. The flag is atomic, and sendQueue may be touched only under
  // sendMutex.
  int port = 0;
  TMGNet::OnChatCount changedPlayersCallback;
  TMGNet::OnChatLine chatCallback;
  std::atomic<bool> disconnect = false;
  std::mutex sendMutex;
  std::deque<std::string> sendQueue;

  void ProcessReadChat(const std::string& body) const {
    if (const std::optional<int> count = ChatFrames::ParseCount(body)) {
      if (changedPlayersCallback) changedPlayersCallback(port, *count);
    } else if (chatCallback) {
      const ChatFrames::Line said = ChatFrames::ParseLine(body);
      chatCallback(port, said.playerId, said.playerName, said.chat);
    }
  }
};

/// The chat thread's side. It touches nothing of the game, whose end it may outlive.
class NetChatRoomTask::Worker {
public:
  static void ThreadProc(std::string host, std::shared_ptr<Line> line, std::weak_ptr<GameThreadQueue> gameThread) {
    Worker worker(std::move(line), std::move(gameThread));
    std::this_thread::sleep_for(kFirstStepDelay);
    if (!worker.Connect(host)) return;
    while (worker.Step()) std::this_thread::sleep_for(kStepInterval);
  }

private:
  Worker(std::shared_ptr<Line> shared, std::weak_ptr<GameThreadQueue> queue)
      : line(std::move(shared)), gameThread(std::move(queue)) {}

  bool Connect(const std::string& host) {
    if (line->disconnect) return false;
    return socket.Connect(host, line->port, [this] { return line->disconnect.load(); }) || Fail("connect");
  }

  // The first part to give false ends the thread for good, as nothing here reconnects. With one
  // frame to a step, a long queue drains at no more than about 33 frames a second.
  bool Step() { return !line->disconnect && SendOne() && Receive(); }

  bool SendOne() {
    std::unique_lock lock(line->sendMutex);
    if (line->sendQueue.empty()) return true;
    const std::string frame = std::move(line->sendQueue.front());
    line->sendQueue.pop_front();
    // Released before the write, so that a slow network does not hold up a caller of Send.
    lock.unlock();
    return socket.Write(frame) || Fail("Write");
  }

  bool Receive() {
    while (!line->disconnect) {
      const std::optional<std::string> bytes = socket.Read();
      if (!bytes) return Fail("Read");
      if (bytes->empty()) break;
      for (const std::string& body : frames.ProcessReadStream(*bytes)) {
        HandOver([body](const Line& shared) { shared.ProcessReadChat(body); });
      }
    }
    return true;
  }

  bool Fail(const char* step) {
    const std::string text = fmt::format("NetChatRoomTask: TcpClient {} exception {}", step, socket.Error());
    HandOver([text](const Line&) { TMGNet::InternalLogError(text); });
    return false;
  }

  void HandOver(const std::function<void(const Line&)>& result) {
    if (const std::shared_ptr<GameThreadQueue> queue = gameThread.lock()) {
      queue->Add([shared = line, result] {
        // Looked at again when the queued call runs, since Disconnect may have come in between;
        // results still waiting are then dropped, errors included.
        if (!shared->disconnect) result(*shared);
      });
    }
  }

  std::shared_ptr<Line> line;
  std::weak_ptr<GameThreadQueue> gameThread;
  TcpSocket socket;
  ChatFrames frames;
};

NetChatRoomTask::NetChatRoomTask(int port, uint32_t playerID, const std::string& playerName,
                                 TMGNet::OnChatCount changedPlayersCallback, TMGNet::OnChatLine chatCallback,
                                 std::shared_ptr<GameThreadQueue> gameThread)
    : line(std::make_shared<Line>()), introduction(fmt::format(":{}:{}:", playerID, playerName)) {
  line->port = port;
  line->changedPlayersCallback = std::move(changedPlayersCallback);
  line->chatCallback = std::move(chatCallback);
  std::thread(Worker::ThreadProc, NetConfig::chatHost, line, std::weak_ptr(gameThread)).detach();
}

int NetChatRoomTask::GetPort() const { return line->port; }

void NetChatRoomTask::Send(const std::string& chat) {
  if (chat.empty()) return;
  // The introduction is spent on the first text that is not empty: player 7 named Ann sends
  // ":7:Ann:hi" first, and after that the bare text.
  const std::string text = std::exchange(introduction, "") + chat;
  if (text.size() > ChatFrames::max_body_length) {
    TMGNet::InternalLogError(fmt::format("NetChatRoomTask: send chat length in UTF8 should be no more then {}",
                                         ChatFrames::max_body_length));
  }
  const std::lock_guard lock(line->sendMutex);
  line->sendQueue.push_back(ChatFrames::PrepareWriteStream(text));
}

void NetChatRoomTask::Disconnect() { line->disconnect = true; }
