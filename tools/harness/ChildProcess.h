#pragma once

#include <sys/types.h>

#include <optional>
#include <string>
#include <vector>

/// Another of the project's programs, found beside this one. It is killed with this object, and with
/// the thread that started it.
class ChildProcess {
public:
  /// With `capture`, its standard output is kept for `ReadLine`.
  ChildProcess(const std::string& program, std::vector<std::string> arguments, bool capture);
  ChildProcess(const ChildProcess&) = delete;
  ~ChildProcess();

  /// Waits for a line; nothing once the program has ended.
  std::optional<std::string> ReadLine();
  void Signal(int signal) const;
  /// Waits for the end, and tells whether it was a success.
  bool Wait();
  bool HasEnded();

private:
  void Reap(int options);

  pid_t id = 0;
  int output = -1;
  std::optional<int> status;
};
