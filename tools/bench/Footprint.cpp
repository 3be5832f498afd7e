// How soon the game is there, how much room it takes, and whether it grows as it is played.
#include <malloc.h>

#include <filesystem>
#include <fstream>

#include "Bench.h"
#include "engine/Engine.h"
#include "harness/ChildProcess.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"

namespace {

namespace fs = std::filesystem;

constexpr double kMegabyte = 1 << 20;

/// From the start of a process to the menu's first drawn picture.
void MeasureStart() {
  const fs::path script = fs::path(std::getenv("GALLEONIX_DATA")) / "start.pilot";
  std::ofstream(script) << "until-scene mainmenu\nuntil \"Set sail\"\ndraw 1\ntexts\n";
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

double HeapAfterVoyages(int count) {
  constexpr int kPorts[] = {101, 106};
  for (int voyage = 0; voyage < count; ++voyage) {
    const int port = kPorts[voyage % 2];
    for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) ship->area = port;
    Player::area = port;
    Scene::Load("sea");
    Bench::TimeFrames(30);
    Bench::TimeFrames(1, true);
  }
  const struct mallinfo2 heap = mallinfo2();
  return double(heap.uordblks + heap.hblkhd) / kMegabyte;
}

void MeasureGrowth() {
  Player::Init();
  const double warm = HeapAfterVoyages(10);
  Bench::Report("growth_over_100_voyages_mb", HeapAfterVoyages(100) - warm, "MB");
}

const bool kRegistered = Bench::Add("start", App::Display::none, MeasureStart) &&
                         Bench::Add("installed", App::Display::none, MeasureInstalledSize) &&
                         Bench::Add("voyages", App::Display::offscreen, MeasureGrowth);

}  // namespace
