// Loads all content without running it, and names the file and line of each mistake.
// Arguments pick checks by name; without any, all are run.
#include "Checks.h"
#include "engine/Engine.h"
#include "engine/Sandbox.h"

namespace {

std::map<std::string, void (*)()>& Registered() {
  static std::map<std::string, void (*)()> checks;
  return checks;
}

}  // namespace

bool Checks::Add(const char* name, void (*check)()) { return Registered().emplace(name, check).second; }

int main(int argc, char** argv) {
  const std::set<std::string> wanted(argv + 1, argv + argc);
  for (const std::string& name : wanted) {
    if (Registered().contains(name)) continue;
    fmt::print("There is no check {}, only these:", name);
    for (const auto& [known, check] : Registered()) fmt::print(" {}", known);
    fmt::print("\n");
    return EXIT_FAILURE;
  }
  std::set<std::string> mistakes;
  // A mistake in a widget turns up wherever the widget is placed: say it once.
  Log::SetPrintLevel(Log::Level::nothing);
  const Log::Listener listener([&](Log::Level level, std::string_view line) {
    if (level == Log::Level::error && mistakes.emplace(line).second) fmt::print("{}\n", line);
  });
  const Sandbox sandbox;
  App::Open({.display = App::Display::offscreen, .arguments = {argv[0]}});
  int run = 0;
  for (const auto& [name, check] : Registered()) {
    if (!wanted.empty() && !wanted.contains(name)) continue;
    ++run;
    try {
      check();
    } catch (const std::exception& problem) {
      Log::Error("{}", problem.what());
    }
  }
  App::Close();
  fmt::print("{} checks found {} mistakes\n", run, mistakes.size());
  return mistakes.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}
