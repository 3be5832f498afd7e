#pragma once

#include "engine/Engine.h"

/// Moves its object, a panel larger than the screen, with the pointer's drag, within limits around a
/// centre. It cuts nothing off; `MUI_ClippedScroll` does.
class MUI_Scroll : public Component {
public:
  /// The full travel as content gives it; half of that once the area is set up.
  Vec2 size{5, 5};
  /// From the start position to the centre of the travel.
  Vec2 startOffset{5, 5};
  /// Sets the travel so that all contents can be brought on screen, on the axes whose `size` is not 0.
  bool autoCalcSize = false;
  /// Local units for a drag over the screen's height.
  float speed = 5;
  bool resetOnDisable = false;
  /// Divides the drag by the UI scale.
  bool scaleSpeed = false;
  bool useBoundary = false;
  /// Left, bottom, right and top, as fractions of the screen.
  Vec4 boundary{0, 0, 1, 1};
  bool scrollDisabled = false;

  // The limits.

  void SetSize(Vec2 fullTravel);
  void SetSizeMinY(float travel);
  /// Takes effect at the next reset.
  void SetOffset(Vec2 offset);
  void ResetOrgPos(Vec3 position);
  void DisableScroll(bool disable) { scrollDisabled = disable; }

  // The position.

  void ResetScroll();
  void Clamp();
  /// Resets first if the area has not started.
  void ClampScroll();
  void UpdateZoom() { Clamp(); }
  /// Brings a point of the contents to the parent's origin, as far as the limits allow.
  void ScrollTo(float x, float y);
  void ScrollToBottom();
  /// 0 to 1 over the vertical travel.
  float GetPosYScaled();
  void SetPosYScaled(float fraction);
  void EnsureVisibleY(const Bounds& worldBounds);

  static bool IsAnyScrollActive() { return activeScrollsCnt > 0; }
  /// The width and height that a camera sees.
  static Vec2 GetFrustrumSizeAt(const Camera* camera);

private:
  void OnCreated() override { SetUp(); }
  void Start() override;
  void OnEnabled() override { UpdateCount(); }
  void OnDisabled() override;
  void Update() override;

  void SetUp();
  void UpdateCount();
  void MoveTo(Vec2 localPosition);
  void FollowDrag();
  void CalculateLimits();

  static inline int activeScrollsCnt = 0;  ///< Each takes itself away again.

  Vec3 orgPos;
  Vec2 orgSize, center;
  /// The travel below and above the centre, before the object's scale.
  Vec2 sizeMin, sizeMax;
  bool initialized = false;
  bool started = false;
  bool activeScrollSet = false;
  int lastAutoCalcChecksum = 0;
};

/// Scales its object with the zoom gesture, about its parent's origin.
class MUI_zoom : public Component {
public:
  bool hideOnStart = true;
  float min = 0.5f;
  float max = 1.5f;
  /// The zoom at the start.
  float mid = 1;
  float speed = 1;

  void SetZoom(float zoom);

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;
};
