#pragma once

#include "engine/Engine.h"

/// Settles the player's job once the fleet has arrived, and takes away the button for new work where there is none.
class Job_Button : public Component {
public:
  Ref<Object> jobButton;

private:
  void OnCreated() override;
  void Update() override;

  double time = 0;  ///< When it may act.
};
