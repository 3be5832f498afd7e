#pragma once

#include "engine/Engine.h"

/// Lets the back key click this button, when no other open back button lies in front of it.
/// If it is also the one thing to do next, as in a notice, Enter clicks it too.
class MUI_backButton : public Component {
public:
  /// A UI sound number; negative for none.
  int soundNum = 1;

private:
  void OnEnabled() override;
  void Update() override;

  double shownTime = -1;
  static inline double handledBackTime = -1;
};
