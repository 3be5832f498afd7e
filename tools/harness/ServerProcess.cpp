/*
 * Runs the server program as a child process and points the game's settings at it. Start picks a
 * port and has TryStart launch the child, whose first line of output is the sign that it is ready.
 * Run launches a second, short-lived process on the same data folder, so it does not need the
 * first.
 */
#include "harness/ServerProcess.h"

#include <csignal>
#include <fstream>
#include <random>

#include "engine/core/DateTime.h"
#include "engine/core/Str.h"
#include "engine/services/Settings.h"

namespace {

constexpr const char* kProgram = "galleonix-server";
/// Below the ports that the system hands to outgoing connections.
constexpr int kFirstPort = 12'000, kLastPort = 32'000;
constexpr int kAttempts = 10;

}  // namespace

// A port from an earlier start is tried again each time; otherwise each attempt draws a new one.
// The two ports after it belong to the server too.
void ServerProcess::Start(const std::vector<std::string>& options) {
  const bool hasPorts = port != 0;
  std::random_device dice;
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    if (!hasPorts) port = std::uniform_int_distribution(kFirstPort, kLastPort)(dice);
    if (!TryStart(options)) continue;
    Settings::Set("server_url", Url());
    Settings::Set("trusted_certificate", CertificateFile());
    return;
  }
  throw std::runtime_error("the server does not start");
}

// The first line must come before anything connects. No line at all counts as a failed start.
bool ServerProcess::TryStart(std::vector<std::string> options) {
  options.insert(options.end(), {"--host", "127.0.0.1", "--port", std::to_string(port)});
  process.emplace(kProgram, WithCommonOptions(std::move(options)), true);
  return process->ReadLine().has_value();
}

// Like the two below, this throws when no process has been started.
void ServerProcess::Freeze() const { process.value().Signal(SIGSTOP); }
void ServerProcess::Thaw() const { process.value().Signal(SIGCONT); }
void ServerProcess::Hangup() const { process.value().Signal(SIGHUP); }

std::string ServerProcess::Run(std::vector<std::string> command) const {
  ChildProcess child(kProgram, WithCommonOptions(command), true);
  std::vector<std::string> lines;
  while (const auto line = child.ReadLine()) lines.push_back(*line);
  if (!child.Wait()) throw std::runtime_error("the server refused: " + Str::Join(command, " "));
  return Str::Join(lines, "\n");
}

// Puts the data folder and the present time, in seconds since 1970, before the caller's arguments.
std::vector<std::string> ServerProcess::WithCommonOptions(std::vector<std::string> arguments) const {
  const auto now = int64_t(DateTime::UtcNow().SecondsSince(DateTime(1970, 1, 1)));
  arguments.insert(arguments.begin(), {"--data", folder.string(), "--now", std::to_string(now)});
  return arguments;
}

std::string ServerProcess::TakeMailedLink() const {
  // With an error code, a missing folder gives the end iterator, and so an empty result, instead
  // of an exception.
  std::error_code noOutbox;
  const std::filesystem::directory_iterator mail(folder / "outbox", noOutbox);
  if (mail == end(mail)) return {};
  std::ifstream text(mail->path());
  std::string word;
  while (text >> word && !word.starts_with("https://")) continue;
  std::filesystem::remove(mail->path());
  return word;
}
