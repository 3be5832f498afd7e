#pragma once

#include "engine/Engine.h"

/// Pirates who lay in wait on a voyage. A merchantman under the player's escort is caught up in it.
class Mission_MeetPirates : public Component {
  void Start() override;
  Task JobEscort();
};

/// A patrol that stops the player on a voyage.
class Mission_MeetPatrol : public Component {
  void Start() override;
};
