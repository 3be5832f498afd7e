#pragma once

#include "engine/Engine.h"

struct MultiplayerPlayer;

/// The scene script of a match: it watches for the end by the rules of the mode.
class Mission_Multiplayer : public Component {
public:
  static inline Ref<Mission_Multiplayer> instance;

  bool portAttackCompleted = false;

  MultiplayerPlayer* GetOtherPlayerNotFinishedRacing(bool selectLeading) const;
  void SwitchFinishedPlayerToObserver();
  Vec3 GetCurrentCheckpointDirectionTarget() const;
};
