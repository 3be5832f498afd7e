#include "cloud/save/CloudSave_Game.h"

COMPONENT(CloudSave_Game);

bool CloudSave_Game::IsCloudEnabled() {
  // TODO
  return false;
}
