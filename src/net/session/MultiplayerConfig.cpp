#include "net/session/MultiplayerConfig.h"

void MultiplayerConfig::StartupIninitialize() {
  // TODO
}
