/*
 * Sets up the environment, stored data, random seed and clock in the constructor, and removes a
 * folder that it made itself.
 */
#include "engine/Sandbox.h"

#include <cstdlib>

#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/services/Device.h"
#include "engine/services/Prefs.h"
#include "engine/services/Settings.h"

Sandbox::Sandbox(std::filesystem::path dataFolder, int seed)
    : folder(std::move(dataFolder)), temporary(folder.empty()) {
  if (temporary) {
    std::string pattern = std::filesystem::temp_directory_path() / "galleonix-XXXXXX";
    // mkdtemp replaces the X's in place, so pattern then holds the real name.
    if (!mkdtemp(pattern.data())) throw std::runtime_error("no temporary folder can be made");
    folder = pattern;
  }
  setenv("GALLEONIX_DATA", folder.c_str(), true);
  Prefs::Reload();
  Settings::Reload();
  Random::Seed(seed);
  DateTime::SetClock(DateTime(2026, 6, 15, 12));
  Device::urlOpener = [](const std::string& url) { Log::Info("opened {}", url); };
}

Sandbox::~Sandbox() {
  // With an error code, a failed removal cannot throw from the destructor.
  std::error_code ignored;
  if (temporary) std::filesystem::remove_all(folder, ignored);
}
