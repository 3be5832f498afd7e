#pragma once

#include "engine/services/Prefs.h"
#include "engine/services/Settings.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "harbour/PortTest.h"

/// A build that has a purchase store and ads.
class StoreTest : public PortTest {
protected:
  StoreTest() { Platform::SetFlavour("android"); }

  /// Overrides configuration lines. Call it before anything has read the configuration.
  static void Configure(const std::string& lines) {
    Platform::dev_mode = true;
    Platform::dev_mode_contents = lines;
  }

  static void MakeServicesFail(std::string_view steps) { Settings::Set("sandbox_failures", steps); }

  /// Presses a button of a service's screen.
  void Answer(std::string_view screen, std::string word) {
    ASSERT_TRUE(RunUntil([&] { return Scene::Find(screen) != nullptr; })) << screen;
    Scene::Find(screen)->SendRequired("Answer", std::move(word));
    RunSeconds(1.2f);
  }

  static bool IsOnScreen(std::string_view words) {
    return std::ranges::any_of(Scene::FindComponents<Text>(), [&](const Text* label) {
      return Str::Contains(Str::Join(Str::Words(label->text), " "), words);
    });
  }
};
