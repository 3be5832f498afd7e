// How soon the game is there, how much room it takes, and whether it grows as it is played.
#include <filesystem>
#include <fstream>

#include "Bench.h"
#include "engine/Engine.h"
#include "harness/ChildProcess.h"

namespace {

namespace fs = std::filesystem;

constexpr double kMegabyte = 1 << 20;

std::string ScriptFile(const std::string& script) {
  const fs::path file = fs::path(std::getenv("GALLEONIX_DATA")) / "bench.pilot";
  std::ofstream(file) << script;
  return file;
}

/// From the start of a process to the menu's first drawn picture.
void MeasureStart() {
  const std::string script = ScriptFile("until-scene mainmenu\nuntil \"Set sail\"\ndraw 1\ntexts\n");
  std::optional<ChildProcess> game;
  const double seconds = Bench::SecondsOf([&] {
    game.emplace("galleonix-pilot", std::vector<std::string>{"--real-time", script}, true);
    if (!game->ReadLine()) throw std::runtime_error("the menu never came");
  });
  game->Wait();
  Bench::Report("start_to_menu_s", seconds, "s");
}

void MeasureInstalledSize() {
  const fs::path home = fs::read_symlink("/proc/self/exe").parent_path();
  uintmax_t bytes = fs::file_size(home / "galleonix") + fs::file_size(home / "galleonix-server");
  for (const char* folder : {"content", "baked"}) {
    for (const auto& entry : fs::recursive_directory_iterator(home / folder))
      bytes += entry.is_regular_file() ? entry.file_size() : 0;
  }
  Bench::Report("installed_mb", double(bytes) / kMegabyte, "MB");
}

/// By the chart to the next town, before wages fall due. A flute always draws pirates, who are fought on the way.
std::string VoyageScript(int town) {
  const std::string sail =
      fmt::format("day 5\nkey F5\nwait 1s\ndraw 1\nchoose-place {}\nclick \"Set sail\"\nclose-notices 4s\n", town);
  const std::string fight =
      "key Space\nwait 3s\ndraw 1\nsink-foes\nuntil VictoryWindow\nclick VictoryWindow/Continue\n";
  return sail + fight + sail + "expect \"Port of\"\ndraw 1\nheap\n";
}

void MeasureGrowth() {
  // The graphics driver takes that long to fill its caches.
  constexpr int kWarmingVoyages = 40, kVoyages = 100, kTowns[] = {102, 101};
  std::string script =
      "area 101\nfleet 1701\ntask unavailable\ncharts 2\nexperience 5000\ngold 500000\nscene sea\nclose-notices 4s\n";
  for (int voyage = 0; voyage < kWarmingVoyages + kVoyages; ++voyage) script += VoyageScript(kTowns[voyage % 2]);

  ChildProcess game("galleonix-pilot", {"--size", "640x360", ScriptFile(script)}, true);
  std::vector<double> heaps;
  while (const std::optional<std::string> line = game.ReadLine()) {
    if (line->starts_with("heap ")) heaps.push_back(double(Str::ParseInt64(Str::Words(*line)[1]).value()) / kMegabyte);
  }
  if (!game.Wait()) throw std::runtime_error("a voyage went wrong");
  Bench::Report("heap_in_port_mb", heaps.back(), "MB");
  Bench::Report("growth_over_100_voyages_mb", heaps.back() - heaps.at(kWarmingVoyages - 1), "MB");
}

const bool kRegistered = Bench::Add("start", App::Display::none, MeasureStart) &&
                         Bench::Add("installed", App::Display::none, MeasureInstalledSize) &&
                         Bench::Add("voyages", App::Display::none, MeasureGrowth);

}  // namespace
