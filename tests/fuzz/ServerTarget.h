#pragma once

#include "engine/core/Log.h"
#include "fuzz/FuzzTarget.h"
#include "server/Server.h"

/// A target with a server of its own that listens to nothing yet. No request may make it log an error.
class ServerTarget : public FuzzTarget {
protected:
  /// Of the accounts 1@example.org to 3@example.org, whose ids are those numbers.
  static constexpr int kAccounts = 3;
  static constexpr const char* kPasswordDigest = "5f4dcc3b5aa765d61d8327deb882cf99";

  /// A TCP connection to a port of this machine.
  class Connection {
  public:
    explicit Connection(int port);
    Connection(const Connection&) = delete;
    ~Connection();

    const int socket;
  };

  ServerTarget();
  ~ServerTarget() override;

  /// Runs one of the operator's commands.
  void Operate(std::string_view name, const std::vector<std::string>& arguments);

  Server server;

private:
  Log::Listener listener;
};
