// What the sea scene often asks about the match, when there may be none.
#pragma once

#include "match/MultiplayerGame.h"
#include "sea/forts/Fort.h"

inline bool IsMatchOfType(eMultiGameType type) {
  return MultiplayerGame::instance && MultiplayerGame::instance->gameConfig.gameType == type;
}

inline bool IsBattleshipsMatch() { return IsMatchOfType(eMultiGameType::eMultiGameTypeBattleships); }

/// Those who attack a port may have agreed to use them only until its fort falls.
inline bool AreMortarsOutOfPlay() {
  return IsMatchOfType(eMultiGameType::eMultiGameTypePortAttack) &&
         MultiplayerGame::instance->gameConfig.portAttackMortarsDisable && !Fort::Stands();
}

/// He has lost his ships, and follows the others.
inline bool IsWatchingMatch() {
  return MultiplayerGame::instance && MultiplayerGame::instance->IsLocalPlayerObserver();
}

/// False only in a match that has yet to give the start.
inline bool IsSailingAllowed() {
  return !MultiplayerGame::instance || MultiplayerGame::instance->IsGameStartedCanSail();
}
