#pragma once

#include "engine/Engine.h"

enum class KbdShortcut : int;

/// The tooltip of a UI object that has a collider.
class TooltipText : public Component {
public:
  /// A text key.
  std::string text;
  /// Named on a second line, when set.
  KbdShortcut kbdShortcut{};

  void Verify() const override;
};

/// Shows the tooltip of the object on which the mouse rests, for a few seconds, and keeps it on screen.
class TooltipManager : public Component {
public:
  Ref<Object> tooltipObject;
  Ref<Object> tooltipBkg;
  Ref<Text> tooltipText;
  float showDelay = 0.5f;
  /// The corners of the area that a tooltip may cover.
  Ref<Object> upperLeftAnchor, lowerRightAnchor;

private:
  void Start() override { Hide(); }
  void LateUpdate() override;
  void Show(const TooltipText& target, Vec3 point);
  void Hide() { tooltipObject->SetActive(false); }

  Ref<TooltipText> currentTarget;
  Vec2 lastMousePos;
  std::optional<Vec2> lastFingerPos;
  std::optional<Vec2> pressedAt;
  double startDelayTime = 0;
};

/// A pointer to the compass that shows for a few seconds, until the player has seen it three times.
class TooltipShowCompass : public Component {
  void Start() override;
  void Update() override;
  void OnDisabled() override { object->SetActive(false); }

  double timeStart = 0;
  bool increasedCount = false;
};
