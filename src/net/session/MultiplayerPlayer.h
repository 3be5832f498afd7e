#pragma once

#include "engine/core/Allowance.h"
#include "net/session/MultiplayerGameConfig.h"
#include "state/factions/eParty.h"

ENUM(MultiplayerTeam, TeamA, TeamB);

/// One player of a match, as every device keeps them.
struct MultiplayerPlayer {
  int networkNum = 0;  ///< His number in the room.
  std::string name;
  uint32_t clanId = 0;
  std::string clanTag;
  uint32_t accountUID = 0;

  // The lobby and the start.
  MultiplayerTeam team = MultiplayerTeam::TeamA;
  int requestChangeTeam = -1;  ///< The team he has asked the host for.
  eParty party = eParty::netPlayer1;
  std::vector<MultiplayerShipInfo> selectedShips;
  bool isReady = false;
  uint32_t initHoldRand = 0;
  uint32_t holdRand = 0;
  int startingLevel = 0;  ///< 1 once his scene is loaded, 2 once he has heard from all.

  // The match.
  bool isPaused = false;  ///< Changes at the same point of the room's events on every device.
  double setPausedTimeUnscaled = 0;
  int lastPlayerPositionPacketNum = 0;
  int lastAIPositionPacketNum = 0;
  int controlledShipMultiplayerID = -1;
  DateTime startTimeOutsideAllowedArea;  ///< "Never" while he is inside.
  double lastSendOutsideAllowedAreaTime = 0;
  int racingCheckpointIndex = -1;  ///< The last gate he passed.
  int racingCheckpointLaps = 0;
  int racingCheckpointPlace = 0;

  // Nobody fires, throws or writes so much, even if all that an outage held back is heard at once.
  Allowance salvos{10, 100};
  Allowance thrownBarrels{2, 60};
  Allowance chatLines{1, 20};

  // The result.
  bool lostShips = false;
  bool defeat = false;
  bool victory = false;
  bool draw = false;
  bool reachedFinishPortAttack = false;
  int racingFinishPlaceLocal = 0;  ///< As this device saw it.
  int racingFinishPlace = 0;       ///< As announced; 0 until the player has finished.
  int killedShipsCount = 0;
  int deathsCount = 0;
  bool requestingRevenge = false;
  bool readyStartRevenge = false;
};

/// An account that the player met in a match not long ago.
struct RecentPlayer {
  uint32_t uid = 0;
  DateTime time;
};
