/*
 * Checks that the stored preferences survive odd content, damage, a full disk and a sudden end of
 * the game. Store() sets one value and saves, and Stored() reloads before it reads, so what it
 * returns comes from the disk and not from memory. Read() fetches the raw bytes where the file
 * itself matters.
 */
#include "engine/services/Prefs.h"

#include <sys/resource.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>
#include <sstream>

#include "engine/services/Device.h"
#include "support/EngineTest.h"

namespace {

class PrefsTest : public EngineTest {
protected:
  // A file that is missing gives an empty string, just as an empty one does.
  static std::string Read(const std::string& name) {
    std::ostringstream bytes;
    bytes << std::ifstream(Device::DataFolder() / name, std::ios::binary).rdbuf();
    return bytes.str();
  }

  static void Store(const std::string& save) {
    Prefs::SetString("SaveGame", save);
    Prefs::Save();
  }

  static std::string Stored() {
    Prefs::Reload();
    return Prefs::GetString("SaveGame");
  }
};

TEST_F(PrefsTest, AnyBytesComeBackAsTheyWereSaved) {
  // The length of 16 must be given, or the text would end at the zero byte. It serves as key and
  // value alike.
  const std::string awkward("s 3 4 \n\0\xff end \r\n", 16);
  Prefs::SetString(awkward, awkward);
  Prefs::SetString("empty", "");
  Prefs::SetInt("7 low", INT32_MIN);
  Prefs::SetInt("gone", 1);
  ASSERT_TRUE(Prefs::Save());
  Prefs::DeleteKey("gone");
  ASSERT_TRUE(Prefs::Save());
  Prefs::SetInt("unsaved", 1);
  Prefs::Reload();

  EXPECT_EQ(Prefs::GetString(awkward), awkward);
  EXPECT_EQ(Prefs::GetString("empty", "fallback"), "");
  EXPECT_EQ(Prefs::GetInt("7 low"), INT32_MIN);
  // A number is not turned into text: asked for as a string, it counts as absent. An empty string,
  // however, is a value and does not give way to the fallback.
  EXPECT_EQ(Prefs::GetString("7 low", "fallback"), "fallback");
  EXPECT_FALSE(Prefs::HasKey("gone") || Prefs::HasKey("unsaved"));
}

TEST_F(PrefsTest, WhatBelongsTogetherIsWrittenTogether) {
  {
    // While this lives, Save() writes nothing, and the reload in the middle finds the disk without
    // the key. The write comes when the block ends.
    const Prefs::OneWrite together;
    Prefs::SetInt("order", 1);
    Prefs::Save();
    Prefs::Reload();
    EXPECT_FALSE(Prefs::HasKey("order")) << "half of it was on the disk";
    Prefs::SetInt("order", 2);
    Prefs::Save();
  }
  Prefs::Reload();
  EXPECT_EQ(Prefs::GetInt("order"), 2);
}

TEST_F(PrefsTest, EveryDamagedFileIsSetAsideAndKept) {
  Store("5000 gold");
  const std::string whole = Read("prefs");
  // The three are a file cut short, one of the same length with other digits, and an empty one.
  // The second can only be noticed by a check over the content.
  const std::vector<std::string> damages{whole.substr(0, whole.size() - 3), Str::Replace(whole, "5000", "9000"), ""};
  for (const std::string& damaged : damages) {
    std::ofstream(Device::DataFolder() / "prefs", std::ios::binary) << damaged;
    EXPECT_EQ(Stored(), "");
    Store("new career");
    EXPECT_EQ(Stored(), "new career");
  }
  for (size_t i = 0; i < damages.size(); ++i) EXPECT_EQ(Read(fmt::format("prefs.damaged-{}", i + 1)), damages[i]);
}

TEST_F(PrefsTest, WhatIsRemovedOrSpoiltWhileTheGameRunsIsMadeAgain) {
  Store("old");
  std::filesystem::remove_all(Device::DataFolder());
  // The value is the same as before, so a Save() that skips unchanged values by memory alone would
  // leave the disk without it.
  Store("old");
  EXPECT_EQ(Stored(), "old");
  Store("new");
  std::ofstream(Device::DataFolder() / "prefs") << "garbage";
  Store("new");
  EXPECT_EQ(Stored(), "new");
}

TEST_F(PrefsTest, AFullDiskIsReportedLeavesTheOldSaveAndIsTriedAgain) {
  Store("old");
  rlimit roomy{};
  getrlimit(RLIMIT_FSIZE, &roomy);
  // The limit stands in for a full disk: no file may grow beyond 1000 bytes. The hard limit stays
  // as it was, so that the soft one can be raised again. Writing beyond it also raises SIGXFSZ,
  // which ends a process that neither ignores nor handles it.
  const rlimit full{1000, roomy.rlim_max};
  const std::string before = Read("prefs");
  const std::string large(5000, 'x');

  setrlimit(RLIMIT_FSIZE, &full);
  Prefs::SetString("SaveGame", large);
  const bool saved = Prefs::Save();
  setrlimit(RLIMIT_FSIZE, &roomy);
  EXPECT_FALSE(saved);
  EXPECT_TRUE(TakeError("cannot save"));
  EXPECT_EQ(Read("prefs"), before);

  // Nothing was set since the failure, so the value must still count as unsaved.
  EXPECT_TRUE(Prefs::Save());
  EXPECT_EQ(Stored(), large);
}

TEST_F(PrefsTest, AKillAtAnyInstantLeavesAWholeSave) {
  constexpr int kKills = 100;  // For a soak, add --gtest_repeat=10.
  // Two letters and two lengths make a mixture or a shortened file differ from both.
  const std::string saves[] = {std::string(200'000, 'a'), std::string(300'000, 'b')};
  Store(saves[0]);
  for (int round = 0; round < kKills; ++round) {
    const pid_t game = fork();
    ASSERT_GE(game, 0);
    if (game == 0)
      for (unsigned i = 0;; ++i) Store(saves[i % 2]);
    // The wait varies from 1 to 10 milliseconds, since the remainder is taken of 700 * round:
    // round 13 gives 9100 % 9001 = 99 and so 1099 microseconds. The kills thus fall at different
    // points of a write.
    usleep(1000 + 700 * round % 9001);
    kill(game, SIGKILL);
    // Only when the child is gone for certain may the file be read.
    waitpid(game, nullptr, 0);
    const std::string found = Stored();
    ASSERT_TRUE(found == saves[0] || found == saves[1]);
  }
}

}  // namespace
