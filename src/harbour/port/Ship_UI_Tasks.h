#pragma once

#include "engine/Engine.h"

/// The window that tells the player the current step of the story.
class Ship_UI_Tasks : public Component {
public:
  Ref<Text> status;

private:
  void OnEnabled() override;
};
