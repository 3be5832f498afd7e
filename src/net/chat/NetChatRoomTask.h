#pragma once

#include "net/rooms/TMGNet.h"

/// The connection to one room of the chat server, served by a thread of its own. It never reconnects.
///
/// Destroying it disconnects, and drops whatever has not been delivered yet. Nobody waits for the thread, which may
/// be stuck looking up the host.
class NetChatRoomTask {
public:
  NetChatRoomTask(int port, uint32_t playerID, const std::string& playerName,
                  TMGNet::OnChatCount changedPlayersCallback, TMGNet::OnChatLine chatCallback,
                  std::shared_ptr<GameThreadQueue> gameThread);
  NetChatRoomTask(const NetChatRoomTask&) = delete;
  NetChatRoomTask& operator=(const NetChatRoomTask&) = delete;
  ~NetChatRoomTask() { Disconnect(); }

  int GetPort() const;
  /// Texts wait until the connection is open.
  void Send(const std::string& chat);
  void Disconnect();

private:
  struct Line;
  class Worker;

  std::shared_ptr<Line> line;
  /// ":id:name:", which goes in front of the first text.
  std::string introduction;
};
