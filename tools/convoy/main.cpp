// Sails several pilots together against one fresh server. The first that fails ends them all.
// A file "region.txt" beside the scripts holds the code of a second region, which gets a server of its own.
#include <fmt/core.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <thread>

#include "engine/Sandbox.h"
#include "engine/core/Str.h"
#include "harness/ConvoyClock.h"
#include "harness/ServerProcess.h"
#include "harness/TestAccount.h"

namespace {

namespace fs = std::filesystem;

constexpr const char* kUsage = "Usage: galleonix-convoy SCRIPT.pilot... [pilot options, for each of them]\n";

/// Serves a configuration that is newer than the built-in one, and offers both regions.
void OfferRegion(const ServerProcess& home, const std::string& code) {
  // Relative, as it serves both in the address to fetch and below the server's folder of files.
  const fs::path path = "Galleonix/Android/GameConfig.txt";
  std::vector<std::string> lines =
      Str::Split(Finished(HttpRequest::Get(home.Url() + "/" + path.string())).Body(), '\n');
  // Each replaces the lines that begin with its key, the part before the equals sign; a key that
  // no line begins with is not added. With the code "eu" they offer "main;eu" and
  // "main-eu;eu-main".
  for (const std::string& changed : {std::string("ConfigVersion = 99.0.0"), "MultiplayerServerRegions = main;" + code,
                                     fmt::format("MultiplayerServerSecondary = main-{0};{0}-main", code)}) {
    const std::string key = changed.substr(0, changed.find('='));
    std::ranges::replace_if(
        lines, [&](const std::string& line) { return line.starts_with(key); }, changed);
  }
  const fs::path file = home.DataFolder() / "files" / path;
  fs::create_directories(file.parent_path());
  std::ofstream(file) << Str::Join(lines, "\n");
}

/// As docs/hosting.md tells an operator.
void StartTwoRegions(ServerProcess& home, ServerProcess& other, const std::string& code) {
  // The order counts: the other server has to be up before its rooms.key can be copied and its
  // port passed on, home gets that key before it starts, and OfferRegion asks home over HTTP.
  other.Start({"--region", code});
  fs::create_directories(home.DataFolder());
  fs::copy_file(other.DataFolder() / "rooms.key", home.DataFolder() / "rooms.key");
  home.Start({"--other-region", fmt::format("{}=127.0.0.1:{}", code, other.RoomsPort())});
  OfferRegion(home, code);
}

/// By their places in the convoy.
using Pilots = std::map<size_t, ChildProcess>;

// Polls, because the pilots can end in any order. On a failure the rest stay in the map, and their
// destructors kill them when main leaves.
bool AllSucceed(Pilots& pilots, ConvoyClock& clock) {
  while (!pilots.empty()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    const auto ended = std::ranges::find_if(pilots, [](auto& pilot) { return pilot.second.HasEnded(); });
    if (ended == pilots.end()) continue;
    if (!ended->second.Wait()) return false;
    // An ended pilot ticks no more, so its count would soon hold back the others.
    clock.Retire(ended->first);
    pilots.erase(ended);
  }
  return true;
}

}  // namespace

// As a function try block it destroys the locals before the handler prints, so the pilots are
// already killed by then.
int main(int argc, char** argv) try {
  std::vector<std::string> scripts, options;
  for (const std::string_view argument : std::vector(argv + 1, argv + argc)) {
    (argument.ends_with(".pilot") ? scripts : options).emplace_back(argument);
  }
  if (scripts.empty()) throw std::runtime_error(kUsage);

  const Sandbox sandbox;
  ServerProcess server(sandbox.DataFolder() / "server");
  ServerProcess otherRegion(sandbox.DataFolder() / "other-region");
  // A missing or blank file gives no word, and then a single server is started.
  if (std::string code; std::ifstream(fs::path(scripts.front()).replace_filename("region.txt")) >> code) {
    StartTwoRegions(server, otherRegion, code);
  } else {
    server.Start();
  }
  // Children inherit the environment, so all this is set before the first pilot is forked.
  setenv("GALLEONIX_SERVER_URL", server.Url().c_str(), true);
  setenv("GALLEONIX_TRUSTED_CERTIFICATE", server.CertificateFile().c_str(), true);
  setenv("GALLEONIX_CONVOY_FOLDER", server.DataFolder().c_str(), true);
  setenv("GALLEONIX_CONVOY_SIZE", std::to_string(scripts.size()).c_str(), true);

  ConvoyClock clock(server.DataFolder(), scripts.size());
  Pilots pilots;
  for (const std::string& script : scripts) {
    // The number of pilots so far numbers the next: the first gets seed 1, data folder "0" and
    // place 0, the second seed 2, folder "1" and place 1.
    std::vector<std::string> arguments{script,   "--real-time",
                                       "--seed", std::to_string(pilots.size() + 1),
                                       "--data", (sandbox.DataFolder() / std::to_string(pilots.size())).string()};
    arguments.insert(arguments.end(), options.begin(), options.end());
    setenv("GALLEONIX_CONVOY_PLACE", std::to_string(pilots.size()).c_str(), true);
    pilots.try_emplace(pilots.size(), "galleonix-pilot", arguments, false);
  }
  return AllSucceed(pilots, clock) ? EXIT_SUCCESS : EXIT_FAILURE;
} catch (const std::exception& problem) {
  fmt::print(stderr, "FAILED: {}\n", problem.what());
  return EXIT_FAILURE;
}
