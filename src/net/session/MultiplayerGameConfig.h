#pragma once

#include "engine/Engine.h"

class Manifest;

ENUM(eMultiGameType, eMultiGameTypePvP, eMultiGameTypePvE, eMultiGameTypeRacing, eMultiGameTypeBattleships,
     eMultiGameTypeRoyale, eMultiGameTypePortAttack, eMultiGameTypeNone);

/// A ship that a player brings to a match.
struct MultiplayerShipInfo {
  int id = 0;           ///< The ship type id; 0 when none is chosen.
  int localIndex = -1;  ///< Its place among the ships that its owner can take into a match.
  int uid = -1;
  std::string save;  ///< The fleet item's save field, from which the other devices rebuild it.
};

/// The settings of one match.
struct MultiplayerGameConfig {
  std::optional<MultiplayerShipInfo> localPlayerShip;
  std::string localPlayerName;
  uint32_t localPlayerClanId = 0;
  std::string localPlayerClanTag;
  int map = 0;
  int hour = 12;
  bool allowStorm = false;
  int playersCount = 0;
  eMultiGameType gameType = eMultiGameType::eMultiGameTypePvP;
  bool reservedGame = false;
  int timeLimit = 0;  ///< Minutes, or seconds a move in battleships; 0 for none.
  bool clansOnlyGame = false;
  bool useMortars = false;
  bool portAttackMortarsDisable = false;
  bool speed2x = false;
  int racingLaps = 0;
  bool ammoDrops = false;
  int respawnCnt = 0;

  /// The fleet item that the player brings; null when he brings none of his own.
  std::shared_ptr<Manifest> LocalShipManifest() const;
};
