// What the sea scene often asks about the match, when there may be none.
#pragma once

#include "match/MultiplayerGame.h"

inline bool IsMatchOfType(eMultiGameType type) {
  return MultiplayerGame::instance && MultiplayerGame::instance->gameConfig.gameType == type;
}

inline bool IsBattleshipsMatch() { return IsMatchOfType(eMultiGameType::eMultiGameTypeBattleships); }

/// False only in a match that has yet to give the start.
inline bool IsSailingAllowed() {
  return !MultiplayerGame::instance || MultiplayerGame::instance->IsGameStartedCanSail();
}
