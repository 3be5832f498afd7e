#pragma once

#include "engine/Engine.h"

class MUI_Scroll;

/// On a window: while it is open, the game's keys and the camera ignore the player.
class LockGameInput : public Component {
public:
  bool lockInputKeys = true;
  bool lockCamera = true;

  static bool IsLockedInputKeys() { return lockedInputKeysCounter > 0 && !unlockedByClick; }
  static bool IsLockedCamera() { return lockedCameraCounter > 0 && !unlockedByClick; }
  static void SetUnlockedByClick(bool v) { unlockedByClick = v; }

  // Open windows. Each takes itself away again when it closes, and so does the click.
  static inline int lockedInputKeysCounter = 0;
  static inline int lockedCameraCounter = 0;
  static inline bool unlockedByClick = false;

private:
  void OnEnabled() override;
  void OnDisabled() override;
};

/// A part of a window through which the player can still drag the camera.
class ClickUnlockGameCamera : public Component {
public:
  Ref<MUI_Scroll> disableScroll;  ///< Held still meanwhile; optional.

  void Down();
  void ReleaseDown();

private:
  void Update() override;
  void OnDisabled() override { ReleaseDown(); }
  void SetDown(bool pressed);

  bool down = false;
};
