#pragma once

#include <memory>
#include <string>
#include <thread>

/// One chat room on a TCP port, served by a thread of its own for as long as this lives.
///
/// A frame is its length as four blank-padded digits, then at most 512 bytes of UTF-8. A connection's first line is
/// ":id:name:text" and its later ones are bare; everyone, the sender too, gets ":id:name:text". ":CNT=n" tells how
/// many are connected. The protocol has no login, so the id and name are the sender's own word.
class ChatRoom {
public:
  /// Port 0 takes a free one. Throws when the port cannot be had.
  ChatRoom(const std::string& host, int port);
  ~ChatRoom();

  int Port() const;

private:
  class Service;

  std::unique_ptr<Service> service;
  std::thread thread;
};
