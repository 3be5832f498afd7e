#pragma once

#include "engine/Engine.h"

/// Puts the ships that a job or a quest has given into the player's care beside him in the open world, and fails the
/// job when one of them is lost.
class OpenWorldEscorts : public Component {
  void Start() override;
  Task JobEscort();
  Task JobSideQuestEscort();
};
