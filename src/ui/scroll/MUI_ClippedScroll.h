#pragma once

#include "engine/Engine.h"

class MUI_ClippedScroll_Bar;

/// A scrolling list: a window, centred on this object, onto a container of UI objects. What lies outside
/// is neither drawn nor clickable. The container follows a drag, the wheel or a scroll bar.
///
/// Whoever adds, removes or moves items calls `ContentsChanged`.
class MUI_ClippedScroll : public Component {
public:
  Vec2 scrollSize{5, 5};
  /// Takes input only with the pointer inside the window.
  bool useBoundary = false;
  /// A child at the origin, with scale 1.
  Ref<Object> container;
  /// The thumbs, scaled to the bars' full length. A direction scrolls only if it has one.
  Ref<Object> scrollbarVert, scrollbarHorz;
  /// A background that shrinks, with the list, so as to end above the bottom of the screen.
  Ref<Object> clipBkgToScreen;
  bool resetScrollPositionOnEnable = false;
  float clipScreenBottomMargin = 0.2f;

  void ContentsChanged();
  /// Makes the list, and its background, as high as its contents.
  void AutoAdjustToContents(bool adjustAfterChanges);
  void SetKeepMinOrgScrollSize(bool keep) { keepMinOrgScrollSize = keep; }
  void FreezeScroll(bool freeze) { freezeScroll = freeze; }
  void ResetPosition();
  void Scroll(float x, float y);
  /// At the end of the frame, scrolls down as far as these contents need to be seen, but never past their top.
  void Reveal(const Bounds& contents) { toReveal = contents; }

  bool HaveClippedContents() const;
  bool IsScreenPointInClipArea(Vec2 point) const;
  bool IsScreenPointInBounds(Vec2 point) const { return !useBoundary || IsScreenPointInClipArea(point); }
  /// The list that takes input at a screen point, if any.
  static MUI_ClippedScroll* GetActiveScroll(Vec2 atPoint);
  void OnScrollBarDown(const MUI_ClippedScroll_Bar& bar, bool down);

  /// Lifts the clipping from an object that has been taken out of a list, and from all below it.
  static void UpdateMaterialsForObjectsWithoutClippedScroll(Object* item);
  static void UpdateMaterialForObjectWithoutClippedScroll(Object* item);

private:
  /// A collider as it was before it was cut to the window.
  struct BoxColliderInfo {
    Ref<BoxCollider> box;
    Vec3 center, size;
  };

  void OnCreated() override;
  void Start() override { doClipBkgToScreen = true; }
  void OnEnabled() override;
  void OnDisabled() override;
  void Update() override;
  void LateUpdate() override;

  // Input. An axis is 0 for x and 1 for y.
  bool TakesInputAt(Vec2 point) const;
  void FollowDrag();
  void DragBar(int axis, float distance);
  void FollowWheel();

  // Layout.
  Object* Bar(int axis) const { return axis == 0 ? scrollbarHorz : scrollbarVert; }
  float BarTravel(int axis) const;
  Bounds WindowBounds() const;
  std::optional<Bounds> ClipAndMeasure();
  void Remeasure();
  void MeasureAxis(int axis, const std::optional<Bounds>& contents);
  void MoveContainer(Vec2 position);
  void RefreshColliders();
  void CutCollider(BoxCollider& box);
  void FitToContents();
  void ClipBackgroundToScreen();
  void SetHeightKeepingTop(float height);

  static inline std::vector<MUI_ClippedScroll*> enabledScrolls;

  /// In the world.
  Bounds clipArea;
  /// The container's allowed local positions.
  Bounds scrollMargin;
  Vec2 fullBarLength;
  std::unordered_map<const BoxCollider*, BoxColliderInfo> boxCollidersOrgSize;
  /// The axis whose thumb is held.
  std::optional<int> heldBar;

  Vec2 scrollSizeOrg;
  float clipBkgOrgSizeY = 0;
  int lastScreenSizeChecksum = 0;
  bool keepMinOrgScrollSize = false;
  bool autoAdjustToContentsAfterChanges = false;
  bool freezeScroll = false;

  // Work for the end of the frame.
  bool changedContents = true;
  bool autoAdjustToContents = false;
  bool doClipBkgToScreen = false;
  bool resetScrollPos = false;
  std::optional<Bounds> toReveal;
};

/// The thumb of a list's scroll bar.
class MUI_ClippedScroll_Bar : public Component {
public:
  void Down() { Report(true); }
  void Up() { Report(false); }
  void Click() { Report(false); }

private:
  void Report(bool down);
};
