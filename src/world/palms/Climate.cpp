/*
 * Decides from the player's latitude which climate the land belongs to, and passes the answer on
 * in three ways: as a shader global, as a tree texture and as a number for the plants to hide. A
 * task refreshes the global every two seconds, whereas a texture changes only when ChooseTrees is
 * called again.
 */
#include "world/palms/Climate.h"

#include "engine/render/Graphics.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "match/MultiplayerGame.h"
#include "state/Player.h"
#include "world/map/Map.h"

COMPONENT(Climate);

namespace {

constexpr float kNorthFrom = 34.3f;  // Degrees.
constexpr float kCheckSeconds = 2;

void Paint(bool northern) { Graphics::globals.SetFloat("_Northern", northern ? 1 : 0); }

}  // namespace

bool Climate::IsNorthern() { return !MultiplayerGame::instance && Map::GetPlayerLatitude() > kNorthFrom; }

// The mark names the climate that is absent: at 40 degrees outside a match it is 1, the southern.
std::optional<float> Climate::ForeignPlants() {
  constexpr float kSouthern = 1, kNorthern = 2;
  if (Player::openWorld || !Scene::FindComponent<Climate>()) return std::nullopt;
  return IsNorthern() ? kSouthern : kNorthern;
}

void Climate::ChooseTrees(Renderer& pictures) {
  pictures.OwnMaterial()->SetTexture("_MainTex", Texture::Load(IsNorthern() ? "land/woods" : "land/palms"));
}

Task Climate::FollowTheFleet() {
  while (true) {
    Paint(IsNorthern());
    co_await Seconds(kCheckSeconds);
  }
}

// The global does not belong to this component, so it is put back by hand.
void Climate::OnDisabled() { Paint(false); }
