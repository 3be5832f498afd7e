#include "lobby/MultiplayerNotice.h"

Task CheckMultiplayerModeInfo() {
  // TODO
  co_return;
}

Task CheckActiveTournamentInfo() {
  co_return;  // TODO
}
