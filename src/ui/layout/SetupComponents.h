// Small components that finish a UI object's set-up on its first frame.
#pragma once

#include "engine/Engine.h"
#include "engine/services/Orientation.h"

/// Keeps the glyphs of a text square under stretched parents.
class MUI_setup_TextScale : public Component {
public:
  void Calculate();
  /// Gives the text the standard size first.
  void CalculateAuto();

private:
  void Start() override { Calculate(); }
};

/// Passes a text's colour on to its material.
class MUI_setup_FontColor : public Component {
  void Start() override;
};

/// Shrinks a window that is larger than the screen, as it can be on a phone, and can keep one from looking lost on
/// a large monitor.
class MUI_FitToScreen : public Component {
public:
  /// What must be in view, in the parent's units.
  Vec2 size{1, 1};
  /// Where the UI is scaled down further than this, the window grows to make up for it.
  float leastScale = 0;

  /// The world scale of the open window at the depth of a point, for what lies on a window without being inside it.
  static float ScaleAt(Vec3 point);

private:
  void OnEnabled() override { Fit(); }
  void Start() override { Fit(); }
  void LateUpdate() override { Fit(); }
  void Fit();

  float shrink = 1;
};

/// Keeps its object out of the way of a neighbour to the right, which comes nearer at times.
class MUI_GiveWay : public Component {
public:
  Ref<Object> neighbour;  ///< Where it begins.
  float width = 1;
  /// From its own place to the one that it takes meanwhile.
  Vec2 aside;

private:
  void Start() override { home = object->LocalPosition(); }
  void LateUpdate() override;

  Vec3 home;
};

/// Decides which screens are open when a scene begins.
class MUI_setup_ShowHide : public Component {
public:
  std::vector<Ref<Object>> objectToShow, objectToHide;
  bool hideAllCall = false;

  void MUISetupHideAll(bool hide);

private:
  void Start() override { MUISetupHideAll(hideAllCall); }
};

/// Turns the screen with the device, to those orientations that are allowed.
class MUI_AutoRotation1 : public Component {
public:
  bool landscapeRight = true;
  bool landscapeLeft = true;
  bool portrait = false;
  bool portraitUpsideDown = false;

  void AdjustOrientation();

private:
  void Start() override;
  void Update() override;

  Orientation orientation = Orientation::unknown;
};

/// Switches its object off once the preferences hold a key.
class MUI_HideWhenKeyPresent : public Component {
public:
  std::string keyID = "Offer3";

private:
  void Start() override;
};
