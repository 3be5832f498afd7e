#pragma once

#include "engine/Engine.h"

/// A scene's own fade to or from black. When its time is up it draws nothing, so a fade-out ends
/// with the screen uncovered.
class FadeInOut : public Component {
public:
  void FadeOut(float dur);
  void FadeIn(float dur);
  /// Holds the fade at this progress, 0 to 1; a negative value lets it run.
  void SetFadeConstVal(float val) { constVal = val; }

  /// How much of the picture is hidden now, 0 to 1.
  float Opacity() const;

private:
  void OnOverlay() override;

  double StartTime = 0;
  float duration = 0;
  bool isActive = false;
  bool fadeIn = false;
  float constVal = -1;
};
