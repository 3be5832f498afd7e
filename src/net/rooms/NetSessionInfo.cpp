/*
 * Carries the serialized fields of one room record over to another.
 */
#include "net/rooms/NetSessionInfo.h"

void NetSessionInfo::Copy(const NetSessionInfo& other) {
  maxPlayersCount = other.maxPlayersCount;
  playersCount = other.playersCount;
  customParams = other.customParams;
}
