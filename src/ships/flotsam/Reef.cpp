/*
 * Loads one of seven reef shapes and gives each new reef its heading, size and depth. In a match
 * the shape and the lie both come from the match's generator, so the number and order of draws
 * must stay the same on every device.
 */
#include "ships/flotsam/Reef.h"

#include "engine/render/Renderer.h"
#include "match/MultiplayerGame.h"

COMPONENT(Reef, FIELDS(breakers));

namespace {

constexpr int kShapes = 7;
constexpr float kLeastDepth = 4;   // metres
constexpr float kDepthRange = 15;  // at scale 1
constexpr float kDeepestKeel = -4;
constexpr float kFoamHeight = 0.15f;

struct Lie {
  float heading;
  float scale;
  float depth;
};

Lie DrawLie() {
  Lie lie;
  if (MultiplayerGame* match = MultiplayerGame::instance) {
    lie.heading = 360 * match->ReefRand0_1();
    lie.scale = 0.5f + 0.6f * match->ReefRand0_1();
    // Depth grows with scale. Three draws of 0.5 give heading 180, scale 0.8 and depth 6, which
    // OnCreated turns into a height of -10.
    lie.depth = lie.scale * kDepthRange * match->ReefRand0_1();
  } else {
    lie.heading = float(Random::Range(0, 360));
    lie.scale = Random::Range(0.5f, 1.3f);
    lie.depth = Random::Range(0.0f, kDepthRange * lie.scale);
  }
  return lie;
}

}  // namespace

Object* Reef::Create(Vec3 pos) { return GetPrefab()->Clone(pos); }

Object* Reef::GetPrefab() {
  MultiplayerGame* match = MultiplayerGame::instance;
  const int shape = match ? match->ReefRand() % kShapes : Random::Range(0, kShapes);
  return Templates::Load(fmt::format("Reef_{}", shape + 1));
}

void Reef::OnCreated() {
  const Lie lie = DrawLie();
  object->Rotate(0, lie.heading, 0);
  object->SetLocalScale(object->LocalScale() * lie.scale);
  object->SetPosition(WithY(object->Position(), -kLeastDepth - lie.depth));
  if (!breakers) return;
  breakers->SetPosition(WithY(object->Position(), kFoamHeight));
  // Measured after turning, scaling and sinking, since each of them moves the top of the bounds.
  breakers->SetActive(object->Require<Renderer>().WorldBounds().max.y > kDeepestKeel);
}
