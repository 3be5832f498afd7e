#pragma once

#include "engine/Engine.h"
#include "engine/render/TextStyle.h"

/// The curtain over every change of scene: black, or a picture, with an optional caption at its foot. It runs on
/// scaled time, and therefore ends a pause.
class MUI_Fade : public Component {
public:
  /// The caption; it stays until it is changed.
  static inline std::string text;
  /// The number of the hint that is shown while a scene loads.
  static inline int hint = 0;
  static inline FontStyle font = FontStyle::regular;

  /// What hangs there in place of black, until the curtain has lifted or falls anew.
  static inline std::shared_ptr<Texture> picture;

  /// To black. Unless `In` follows, the screen is uncovered again two frames later.
  static void Out(float seconds);
  /// Holds black for a few frames, then clears.
  static void In(float seconds);
  static bool IsFading();
  /// And not being uncovered, when the player sees well enough to click.
  static bool IsCovering();
  static void SetText(std::string caption) { text = std::move(caption); }
  static void SetFont(FontStyle style) { font = style; }

private:
  static MUI_Fade& Begin(float seconds, bool fadeIn);
  void LateUpdate() override;
  void OnOverlay() override;

  static inline Ref<MUI_Fade> instance;

  bool fade = false;
  bool fadeIn = false;
  double StartTime = -2;
  float duration = 1;
  /// Frames still to be drawn fully black.
  int black = 0;
  float alpha = 0;
  bool showsCaption = false;
};
