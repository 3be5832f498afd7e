/*
 * Kills the running game at random moments while it keeps saving, and checks that the next start
 * loads a complete save. Gold serves as the save's serial number: the game prints it after
 * storing, and each round compares the first number printed with the last one known. All rounds
 * share one data folder, so damage or litter from one kill meets the next start.
 */
#include <csignal>
#include <fstream>
#include <random>
#include <thread>

#include "harness/ChildProcess.h"
#include "state/Career.h"
#include "support/EngineTest.h"

namespace {

namespace fs = std::filesystem;

/// The whole game, in a process of its own.
class KillTest : public EngineTest {
protected:
  ChildProcess Start(const char* script) const {
    const std::string file = DataFolder() + "/game.pilot";
    std::ofstream(file) << script;
    return ChildProcess("galleonix-pilot", {"--no-render", "--data", gameData, file}, true);
  }

  /// The gold that the game next says it has stored; nothing once it is dead.
  static std::optional<int> NextStored(ChildProcess& game) {
    constexpr std::string_view kWord = "stored ";
    while (const std::optional<std::string> line = game.ReadLine()) {
      if (line->starts_with(kWord)) return Str::ParseInt(line->substr(kWord.size()));
    }
    return std::nullopt;
  }

  int FilesOfPreferences() const {
    return int(std::ranges::count_if(fs::directory_iterator(gameData), [](const fs::directory_entry& entry) {
      return entry.path().filename().string().starts_with("prefs");
    }));
  }

  std::string gameData = DataFolder() + "/game";
};

// For a thousand kills, add --gtest_repeat=65.
TEST_F(KillTest, AGameKilledWhileItSavesComesBackWithTheOldOrTheNewSave) {
  constexpr int kKills = 15, kLongestLifeMicroseconds = 30'000;
  int gold = Visit().crew, halfWritten = 0;
  const std::string start = fmt::format("area 0\nbases 0\ntask nextMap\nfleet 601 304\ngold {}\nsave\n", gold);
  ASSERT_TRUE(Start(start.c_str()).Wait());

  std::random_device dice;
  // One start more than kKills, so that the fifteenth kill is also checked by a later load.
  for (int kills = 0; kills <= kKills; ++kills) {
    ChildProcess game = Start("until-scene mainmenu\nclick Play\nuntil-scene sea\nwait 2\nkeep-saving\n");
    const int loaded = NextStored(game).value_or(-1);
    // One more than the last number read is allowed, as the kill can fall after the save is in
    // place but before its line is printed.
    ASSERT_TRUE(loaded == gold || loaded == gold + 1) << "stored " << gold << ", loaded " << loaded;
    std::this_thread::sleep_for(std::chrono::microseconds(dice() % kLongestLifeMicroseconds));
    game.Signal(SIGKILL);
    // Lines still in the pipe outlive the process. The last of them is the newest save reported,
    // and without any the loaded number stands.
    gold = loaded;
    while (const std::optional<int> stored = NextStored(game)) gold = *stored;
    ASSERT_LE(FilesOfPreferences(), 2) << "what earlier kills left has piled up";
    // One file is the save itself, so a second one adds 1 for a write cut short.
    halfWritten += FilesOfPreferences() - 1;
  }
  fmt::print("{} kills fell between opening and renaming the new file\n", halfWritten);
}

}  // namespace
