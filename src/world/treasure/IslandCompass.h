#pragma once

#include "engine/Engine.h"

/// The compass card on a treasure island's screen: what is at its top is the way the player looks.
class IslandCompass : public Component {
public:
  Ref<Object> eye;

private:
  void LateUpdate() override { object->SetLocalEuler({0, 0, eye->EulerAngles().y}); }
};
