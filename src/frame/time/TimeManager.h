#pragma once

#include "engine/Engine.h"
#include "engine/core/TimeControl.h"

class ShowGameCondition;

/// The speed and pause buttons at sea, and the only one who sets the game's speed. Whoever else needs the game to stand
/// still owns a `Time::Hold`. It falls back from x5 to x4 when the device cannot keep up, and removes its object in
/// port and in a match.
class TimeManager : public Component {
public:
  static constexpr float x3speed = 3;
  static constexpr float x5speed = 5;
  static constexpr float x5speed_lowfps = 4;
  static constexpr int lowFPSlimit = 13;  ///< A second with no more frames than this is slow.

  std::shared_ptr<Material> x1, x2;
  std::shared_ptr<Material> pauseOn, pauseOff;
  Ref<Renderer> speedButton;
  Ref<Renderer> pauseButton;  ///< Optional.
  std::vector<Ref<ShowGameCondition>> updateGameConditions;

  void Start() override;
  void Update() override;
  /// Hidden with the HUD, it would not hear that the window is back.
  void OnDisabled() override { focusHold.reset(); }
  void OnFocusChanged(bool hasFocus) override;
  void OnPauseChanged(bool pauseStatus) override;

  void ChangeTime();
  void Pause();
  void UpdateMaterial();

  /// For what is to be seen at its own pace, like a boarding or a voyage's end. A match keeps its speed.
  static void ReturnToNormalSpeed();
  /// Ends the player's own pause.
  static void Resume();

private:
  void WatchFrameRate();
  float OpenWorldSpeed() const;

  float timeScaleBeforePause = 1;
  float shownScale = 1;
  float timeSum = 0;
  int framesCnt = 0;
  int lowFPSframesNow = 0;  ///< A score of slow seconds, 0 to 10.
  std::optional<Time::Hold> focusHold;
};
