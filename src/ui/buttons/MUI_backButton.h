#pragma once

#include "engine/Engine.h"

/// Lets the back key click this button, when no other open back button lies in front of it.
class MUI_backButton : public Component {
public:
  /// A UI sound number; negative for none.
  int soundNum = 1;

private:
  void Update() override;

  static inline double handledBackTime = -1;
};
