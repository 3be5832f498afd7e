#pragma once

#include "engine/Engine.h"

/// The controller of the multiplayer menu.
class MultiplayerSession : public Component {
public:
  static inline Ref<MultiplayerSession> instance;
  static inline bool isComingBackFromMultiplayerMission = false;

  static void SetIsComingBackFromMultiplayerMission() { isComingBackFromMultiplayerMission = true; }
  /// The tier by which a ship type is matched against others.
  static int GetSessionTier(int id);
};
