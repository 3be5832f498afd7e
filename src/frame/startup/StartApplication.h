#pragma once

#include "engine/Engine.h"

/// The way into the game: the first object of the scene "start". It prepares what must exist before
/// any menu, obeys the command line and opens the first real scene.
class StartApplication : public Component {
public:
  Ref<Object> console;  ///< The log on screen, for developer mode alone.

  /// Knows "-res 1280x720x0" (the last number is full screen) and "-login e-mail password".
  static void ApplyCommandLine(const std::vector<std::string>& arguments);

private:
  void OnCreated() override;
  void Start() override { StartTask(OpenFirstScene()); }
  static Task OpenFirstScene();
};
