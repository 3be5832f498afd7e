#pragma once

#include "engine/Engine.h"

/// Keeps an icon beside a text whose length changes. Send it "AdjustToText" after each change.
class CloudSave_AdjustIconToText : public Component {
public:
  /// The icon's parent, unless given.
  Ref<Object> textObject;
  bool toRight = false;
  float margin = 0;

  Task AdjustToText();

private:
  void Start() override { StartTask(AdjustToText()); }
  void Place();
};
