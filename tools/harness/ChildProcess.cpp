/*
 * Forks and executes a sibling program, and keeps its process id, the read end of a pipe and, once
 * it is reaped, its raw wait status. Wait and HasEnded both go through Reap, which stores that
 * status once. From then on Signal does nothing, since the id may by then belong to another
 * process. The destructor kills, reaps and closes, in that order.
 */
#include "harness/ChildProcess.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

ChildProcess::ChildProcess(const std::string& program, std::vector<std::string> arguments, bool capture) {
  std::string path = std::filesystem::read_symlink("/proc/self/exe").parent_path() / program;
  if (!std::filesystem::exists(path)) throw std::runtime_error(program + " has not been built");
  std::vector<char*> argv{path.data()};
  for (std::string& argument : arguments) argv.push_back(argument.data());
  argv.push_back(nullptr);

  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0 || (id = fork()) < 0) throw std::runtime_error(program + " cannot be started");
  if (id == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    // The copy made by dup2 does not carry O_CLOEXEC, so it outlives execv while both original
    // ends close.
    if (capture) dup2(ends[1], STDOUT_FILENO);
    execv(argv[0], argv.data());
    _exit(EXIT_FAILURE);
  }
  // While this end stayed open here, ReadLine would never see the end of the output.
  close(ends[1]);
  output = ends[0];
}

ChildProcess::~ChildProcess() {
  Signal(SIGKILL);
  Wait();
  close(output);
}

std::optional<std::string> ChildProcess::ReadLine() {
  std::string line;
  for (char next = 0; read(output, &next, 1) == 1; line += next) {
    if (next == '\n') return line;
  }
  return std::nullopt;
}

void ChildProcess::Signal(int signal) const {
  if (status) return;
  kill(id, signal);
  // A stop takes a moment to reach every thread, in which a server could still answer.
  if (siginfo_t stopped{}; signal == SIGSTOP) waitid(P_PID, id, &stopped, WSTOPPED | WEXITED | WNOWAIT);
}

bool ChildProcess::Wait() {
  Reap(0);
  return status == 0;
}

bool ChildProcess::HasEnded() {
  Reap(WNOHANG);
  return status.has_value();
}

void ChildProcess::Reap(int options) {
  if (int reported = 0; !status && waitpid(id, &reported, options) == id) status = reported;
}
