#include "match/modes/Mission_Multiplayer.h"

COMPONENT(Mission_Multiplayer);

MultiplayerPlayer* Mission_Multiplayer::GetOtherPlayerNotFinishedRacing(bool) const {
  // TODO
  return nullptr;
}

void Mission_Multiplayer::SwitchFinishedPlayerToObserver() {
  // TODO
}

Vec3 Mission_Multiplayer::GetCurrentCheckpointDirectionTarget() const {
  // TODO
  return {};
}
