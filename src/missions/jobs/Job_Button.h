#pragma once

#include "engine/Engine.h"

/// Settles the player's job once the fleet has arrived, and shuts the tavern to whoever has just been paid or is on a
/// quest. Where there never is any work, it takes away the tavern's button.
class Job_Button : public Component {
public:
  Ref<Object> jobButton;

private:
  void OnCreated() override;
  void Update() override;

  double time = 0;  ///< When it may act.
  bool arrived = false, settled = false;
};
