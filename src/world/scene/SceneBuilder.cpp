#include "world/scene/SceneBuilder.h"

#include "state/Player.h"

COMPONENT(SceneBuilder);

void SceneBuilder::Start() {
  // TODO: the ambience, the area and its mission.
  if (!Player::initialized) Player::Init();
  Player::SpawnShips(kZero);
}
