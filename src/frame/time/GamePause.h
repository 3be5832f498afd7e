#pragma once

#include "engine/Engine.h"
#include "engine/core/TimeControl.h"

/// Pauses and resumes the game for buttons that call it. A match is never paused.
class GamePause : public Component {
public:
  void PauseOn();
  void PauseOff();
  void Update() override;
  void OnDestroyed() override;

private:
  std::optional<Time::Hold> hold;
};

/// Keeps the game paused while its window is open at sea.
class PauseWindow : public Component {
public:
  void OnEnabled() override;
  void Update() override;
  void OnDisabled() override;

private:
  void HoldUnlessFading();

  bool holdsGame = false;
  std::optional<Time::Hold> hold;
};
