#pragma once

#include <filesystem>
#include <string>
#include <vector>

/// What the operator chooses on the command line.
struct ServerOptions {
  /// Holds all that the server keeps.
  std::filesystem::path data;
  /// The game's `content` folder.
  std::filesystem::path content;

  std::string listen = "127.0.0.1";
  /// The name by which players reach this machine, for the certificate and for links in mails.
  std::string host = "localhost";
  int port = 7443;

  std::string gameToken;
  std::string saveSalt;

  /// Without one, mails go into the outbox folder.
  std::string smtpUrl;
  std::string mailFrom = "galleonix@localhost";

  /// This relay's code, and those of other servers as "code=host:port".
  std::string region = "main";
  std::vector<std::string> otherRegions;
  int maxPlayers = 2000;

  int RoomsPort() const { return port + 1; }
  int ChatPort() const { return port + 2; }
};
