#pragma once

#include <filesystem>

#include "harness/ChildProcess.h"

/// The real server on free loopback ports, with its calendar set to this process's. Failures throw.
class ServerProcess {
public:
  /// Starts nothing yet.
  explicit ServerProcess(std::filesystem::path dataFolder) : folder(std::move(dataFolder)) {}

  /// Returns once it listens, with the game's settings pointing at it. It keeps its ports from one start to the next.
  void Start(const std::vector<std::string>& options = {});
  /// As `kill -9` does.
  void Kill() { process.reset(); }
  /// It still takes connections, but answers none.
  void Freeze() const;
  void Thaw() const;
  /// As the operator does after renewing its certificate.
  void Hangup() const;
  /// Runs an operator's command, whether or not the server is up, and returns what it printed.
  std::string Run(std::vector<std::string> command) const;

  int Port() const { return port; }
  int RoomsPort() const { return port + 1; }
  int ChatPort() const { return port + 2; }
  std::string Url() const { return "https://127.0.0.1:" + std::to_string(port); }
  const std::filesystem::path& DataFolder() const { return folder; }
  std::string CertificateFile() const { return folder / "certificate.pem"; }
  /// Takes a mail out of the outbox, and returns the link in it; empty when there is no mail.
  std::string TakeMailedLink() const;

private:
  bool TryStart(std::vector<std::string> options);
  std::vector<std::string> WithCommonOptions(std::vector<std::string> arguments) const;

  std::filesystem::path folder;
  int port = 0;
  std::optional<ChildProcess> process;
};
