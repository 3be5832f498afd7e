#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerSession);

int MultiplayerSession::GetSessionTier(int) {
  // TODO
  return {};
}
