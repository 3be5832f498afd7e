/*
 * Answers questions about the machine and the player's surroundings. The data folder and language
 * come from the environment, sensors from SDL, and most other traits from settings. The device id
 * is made once and kept in the data folder, and addresses are checked before they are opened.
 */
#include "engine/services/Device.h"

#include <SDL.h>
#include <fmt/format.h>

#include <cstdlib>
#include <fstream>
#include <random>

#include "engine/Engine.h"
#include "engine/core/UserFolder.h"
#include "engine/services/Settings.h"

namespace {

namespace fs = std::filesystem;

// In hexadecimal digits: four random numbers of eight digits each.
constexpr size_t kIdLength = 32;

// An unset variable and an empty one look the same to callers.
std::string Environment(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

fs::path ChooseDataFolder() {
  // A folder named in the environment takes precedence over the usual one.
  if (const fs::path own = Environment("GALLEONIX_DATA"); !own.empty()) return own;
  return UserFolder() / "galleonix";
}

bool MayOpen(const std::string& url) {
  const size_t colon = url.find("://");
  if (colon == url.npos || colon == 0) return false;
  if (std::ranges::any_of(url, [](unsigned char c) { return c < ' '; })) return false;
  const std::string scheme = Str::ToLower(url.substr(0, colon));
  return scheme == "http" || scheme == "https" || scheme == Device::storeScheme;
}

// Compares whole words, and case matters.
bool SettingLists(std::string_view setting, std::string_view word) {
  const std::vector<std::string> words = Str::Words(Settings::Get(setting));
  return std::ranges::find(words, word) != words.end();
}

bool HasSensor(SDL_SensorType type) {
  for (int i = 0; i < SDL_NumSensors(); ++i)
    if (SDL_SensorGetDeviceType(i) == type) return true;
  return false;
}

}  // namespace

fs::path Device::DataFolder() {
  const fs::path folder = ChooseDataFolder();
  std::error_code reportedByWhoeverWritesThere;
  fs::create_directories(folder, reportedByWhoeverWritesThere);
  return folder;
}

std::string Device::Id() {
  const fs::path file = DataFolder() / "device_id";
  std::string id;
  std::ifstream(file) >> id;
  // A missing, empty or cut-off file gives another length and leads to a new id. Only the length
  // is checked, not the digits.
  if (id.size() == kIdLength) return id;

  std::random_device entropy;
  id.clear();
  while (id.size() < kIdLength) id += fmt::format("{:08x}", entropy());
  // A failed write is not reported; the id is still returned, but the next call will make another.
  std::ofstream(file) << id << '\n';
  return id;
}

std::string Device::Language() {
  // Goes from the strongest variable to the weakest, as POSIX ranks them; the first that is not
  // empty decides.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const std::string locale = Environment(variable);
    if (locale.empty()) continue;
    // "de_DE.UTF-8" gives "de", and "C.UTF-8" gives "C", which counts as English. A locale without
    // any of these marks is taken whole.
    const std::string language = locale.substr(0, locale.find_first_of("_.@"));
    return language == "C" || language == "POSIX" ? "en" : Str::ToLower(language);
  }
  return "en";
}

bool Device::OpenUrl(const std::string& url) {
  if (!MayOpen(url)) {
    Log::Warning("Device: refused to open {}", url);
    return false;
  }
  // When set, it takes the place of SDL and counts as having succeeded. The check above applies to
  // it as well.
  if (urlOpener) {
    urlOpener(url);
    return true;
  }
  // SDL hands the address to the system's opener as one argument, with no shell between.
  if (SDL_OpenURL(url.c_str()) == 0) return true;
  Log::Warning("Device: cannot open {}: {}", url, SDL_GetError());
  return false;
}

std::string Device::ApplicationId() { return Settings::Get("application_id"); }
// These traits are read from settings, not probed: lists are searched for a word, and for numbers
// anything but zero means yes.
bool Device::HasSystemFeature(std::string_view feature) { return SettingLists("device_features", feature); }
bool Device::IsAppInstalled(std::string_view applicationId) {
  return SettingLists("device_installed_apps", applicationId);
}
bool Device::HasKeyboard() { return Settings::GetInt("device_keyboard") != 0; }
bool Device::IsKeyboardFolded() { return Settings::GetInt("device_keyboard_folded") != 0; }
bool Device::HasMouse() { return Settings::GetInt("device_mouse") != 0; }
bool Device::HasAccelerometer() { return HasSensor(SDL_SENSOR_ACCEL); }
bool Device::HasGyroscope() { return HasSensor(SDL_SENSOR_GYRO); }
int Device::AndroidApiLevel() { return Settings::GetInt("device_android_api_level"); }
