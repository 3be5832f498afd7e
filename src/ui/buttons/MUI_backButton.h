#pragma once

#include "engine/Engine.h"

/// Lets the back key click this button, when no other open back button lies in front of it.
class MUI_backButton : public Component {
public:
  /// A UI sound number; negative for none.
  int soundNum = 1;
  /// Enter clicks it too, as in a notice.
  bool enter = false;

private:
  void OnEnabled() override;
  void Update() override;

  double shownTime = -1;
  static inline double handledBackTime = -1;
};
