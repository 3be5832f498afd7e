#pragma once

#include "engine/Engine.h"

/// Pauses and resumes the game for buttons that call it. A match is never paused.
class GamePause : public Component {
public:
  void PauseOn();
  void PauseOff();
  void OnDestroyed() override;
};

/// Keeps the game paused while its window is open at sea.
class PauseWindow : public Component {
public:
  void OnEnabled() override;
  void Update() override;
  void OnDisabled() override;

private:
  void PauseOnceFadeIsOver();

  float prevTimeScale = -1;  ///< Negative: nothing to restore.
  bool pauseAfterFade = false;
};
