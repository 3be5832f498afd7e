#pragma once

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/Sandbox.h"
#include "harness/LogBook.h"

/// A running engine with an empty scene, an empty data folder, a fixed seed and a fixed clock. An error
/// in the log fails the test unless the test takes it.
///
/// The game's state is process-wide, so every test needs a process of its own, which CTest gives it.
class EngineTest : public testing::Test {
protected:
  static constexpr double kFrameSeconds = 1.0 / 60;

  explicit EngineTest(App::Display display = App::Display::none);
  ~EngineTest() override;

  void RunFrames(int count = 1);
  void RunSeconds(float seconds);
  /// Tells whether the condition came true in time.
  bool RunUntil(const std::function<bool()>& condition, float timeoutSeconds = 10);

  /// Builds and activates the objects of a piece of scene file; returns the first.
  Object* Build(std::string_view xml);
  /// Lays a file over the game's content.
  void AddContent(const std::string& path, std::string_view text);
  const std::string& DataFolder() const { return dataFolder; }

  /// "Name" or "Name/Child", anywhere on screen.
  static Object& Part(std::string_view name);
  static bool Shows(std::string_view name) { return Part(name).IsActive(); }

  /// Forgives the logged errors that contain the text, and tells whether there were any.
  bool TakeError(std::string_view text) { return logBook.Forgive(text); }
  bool WasLogged(std::string_view text) const { return logBook.Has(text); }

private:
  Sandbox sandbox;
  std::string dataFolder = sandbox.DataFolder();
  LogBook logBook;
};
