#include "lobby/MultiplayerNotice.h"

Task CheckMultiplayerModeInfo() {
  // TODO
  co_return;
}
