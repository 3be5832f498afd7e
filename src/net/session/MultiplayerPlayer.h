#pragma once

#include "net/session/MultiplayerGameConfig.h"

enum class eParty;

ENUM(MultiplayerTeam, TeamA, TeamB);

/// One player of a match, as every device keeps them.
struct MultiplayerPlayer {
  int networkNum = 0;
  std::string name;
  uint32_t clanId = 0;
  std::string clanTag;
  uint32_t accountUID = 0;
  MultiplayerTeam team = MultiplayerTeam::TeamA;
  eParty party{};
  std::vector<MultiplayerShipInfo> selectedShips;
  bool isReady = false;
  bool isPaused = false;
  int controlledShipMultiplayerID = -1;

  // The result.
  bool lostShips = false;
  bool defeat = false;
  bool victory = false;
  bool draw = false;
  bool reachedFinishPortAttack = false;
  int racingFinishPlace = 0;  ///< 0 until the player has finished.
  int killedShipsCount = 0;
  int deathsCount = 0;
  bool requestingRevenge = false;
  bool readyStartRevenge = false;
};
