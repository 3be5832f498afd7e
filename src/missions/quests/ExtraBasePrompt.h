#pragma once

#include "engine/Engine.h"

/// Tells the player why the chart is so bare while he is choosing the base that a quest has earned him.
class ExtraBasePrompt : public Component {
public:
  Ref<Object> notice;

private:
  void OnEnabled() override;
};
