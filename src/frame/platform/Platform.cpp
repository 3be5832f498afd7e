/*
 * Turns a build name into the global flags that the rest of the program reads, and answers
 * questions about the device. SetFlavour looks the name up in a table, clears the table's flags,
 * sets the chosen ones and derives further flags from them. Slow-changing device answers are kept
 * in a shared record, which a change of flavour resets. Developer mode is separate and depends on
 * a file.
 */
#include "frame/platform/Platform.h"

#include <fstream>
#include <sstream>
#include <utility>

#include "engine/Engine.h"
#include "engine/services/Device.h"
#include "engine/services/Settings.h"

namespace {

constexpr float kFoldedProbeSeconds = 3;

struct Flavour {
  std::string_view name;
  // Points at the static flags of Platform, so a row can switch them without naming them again.
  std::vector<bool*> flags;
  std::string_view storeScheme;
};

const std::vector<Flavour>& Flavours() {
  using P = Platform;
  // Built on the first call, and so independent of the order in which static objects start. Rows
  // without a scheme leave it empty.
  static const std::vector<Flavour> flavours = {
      {"desktop", {&P::linuxStandalone, &P::noAds, &P::inappsForGold}},
      {"android", {&P::android, &P::google}, "market"},
      {"amazon", {&P::android, &P::amazon}, "amzn"},
      {"udp", {&P::android, &P::udp}},
      {"ios", {&P::iOS}, "itms-apps"},
      {"winphone", {&P::winPhone}},
      {"winstore", {&P::winStore, &P::noAds}, "ms-windows-store"},
      {"windows", {&P::winStandalone}},
      {"macos", {&P::macOsStandalone, &P::noAds}, "macappstore"},
      {"steam-windows", {&P::winStandalone, &P::steam, &P::noAds}, "steam"},
      {"steam-macos", {&P::macOsStandalone, &P::steam, &P::noAds}, "steam"},
      {"steam-linux", {&P::linuxStandalone, &P::steam, &P::noAds}, "steam"},
      {"web", {&P::webGL}},
      {"nosaves", {&P::linuxStandalone, &P::noAds, &P::inappsForGold, &P::testVersionWithoutSaves}},
  };
  return flavours;
}

/// What the device has answered so far.
struct Answers {
  // Empty means not asked yet, which differs from a stored false.
  std::optional<bool> google_4_PC_ret;
  std::optional<bool> google_ChromeOS_ret;
  std::optional<bool> keyboard_ret;
  bool keyboard_folded_ret = false;
  // Far enough back that the first question reaches the device: at time 0 the gap is 100 seconds,
  // more than the 3 required.
  double keyboard_folded_lastTime = -100;
} answers;

bool devModeChecked = false;

bool AskFeatureOnce(std::optional<bool>& answer, std::string_view feature) {
  // Other builds get false without a query, and nothing is stored.
  if (!Platform::google) return false;
  if (!answer) {
    answer = Device::HasSystemFeature(feature);
    Log::Info("Platform: obtaining {} end = {}", feature, *answer ? "True" : "False");
  }
  return *answer;
}

}  // namespace

void Platform::ChooseFlavour() {
  const std::string name = Settings::Get("build", GALLEONIX_DEFAULT_BUILD);
  if (!SetFlavour(name)) Log::Error("Platform: unknown build \"{}\"", name);
}

bool Platform::SetFlavour(std::string_view name) {
  const auto chosen = std::ranges::find(Flavours(), name, &Flavour::name);
  if (chosen == Flavours().end()) return false;

  // Flags from an earlier flavour must go first: after "desktop", "android" would otherwise keep
  // noAds. Flags that no row lists, such as editor, stay as they are.
  for (const Flavour& flavour : Flavours()) {
    for (bool* flag : flavour.flags) *flag = false;
  }
  for (bool* flag : chosen->flags) *flag = true;
  // Derived from the flags just set, so this has to follow both loops. The amazon and udp rows
  // count as mobile through android.
  mobile = android || iOS || winPhone;
  noRewardAds = noAds;
  udp_huawei = udp && Str::ContainsIgnoreCase(Device::ApplicationId(), "huawei");
  udp_samsung = udp && Str::ContainsIgnoreCase(Device::ApplicationId(), ".gs");
  Device::storeScheme = chosen->storeScheme;
  answers = {};
  return true;
}

// The "steam-linux" row sets linuxStandalone too, so steam has to be ruled out.
bool Platform::IsDesktop() { return linuxStandalone && !steam; }

void Platform::CheckDevMode() {
  // The file is looked for on the first call alone; one that appears later goes unnoticed.
  if (std::exchange(devModeChecked, true)) return;
  const std::ifstream file(Device::DataFolder() / "dev_mode");
  if (!file) return;
  std::ostringstream contents;
  contents << file.rdbuf();
  // Its presence is enough: an empty file also turns the mode on, with empty contents.
  dev_mode = true;
  dev_mode_contents = contents.str();
  Log::Info("#CheckDevMode dev_mode on, dev_mode_contents.Length={}", Str::Length(dev_mode_contents));
}

bool Platform::google_4_PC() {
  return AskFeatureOnce(answers.google_4_PC_ret, "com.google.android.play.feature.HPE_EXPERIENCE");
}

bool Platform::google_ChromeOS() { return AskFeatureOnce(answers.google_ChromeOS_ret, "org.chromium.arc"); }

bool Platform::keyboardAvailable() {
  // These two cases count as having a keyboard without asking the device for one.
  if (IsDesktop() || google_4_PC()) return true;
  if (!google_ChromeOS()) return false;
  if (!answers.keyboard_ret) {
    answers.keyboard_ret = Device::HasKeyboard();
    Log::Info("Platform: keyboard_ret={}", *answers.keyboard_ret ? "True" : "False");
  }
  return *answers.keyboard_ret;
}

bool Platform::ChromeOS_keyboard_folded() {
  if (!google_ChromeOS()) return false;
  // A keyboard can be folded at any moment, so the answer expires: asked at 10 s, it still holds
  // at 13 s and is renewed just after.
  if (Time::Real() - answers.keyboard_folded_lastTime > kFoldedProbeSeconds) {
    answers.keyboard_folded_lastTime = Time::Real();
    answers.keyboard_folded_ret = Device::IsKeyboardFolded();
  }
  return answers.keyboard_folded_ret;
}

bool Platform::mouseAvailable() { return Device::HasMouse(); }

int Platform::GetAndroidVersion() { return Device::AndroidApiLevel(); }

bool Platform::OpenUrl(const std::string& url) { return Device::OpenUrl(url); }
