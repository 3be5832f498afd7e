/*
 * Picks a flag's material and turns it with the wind. The flag of a town or base takes its colours
 * from whoever owns the place, when it starts. A ship's flag instead compares her party and sail
 * condition with what it last showed and acts on a difference, on every third frame. Both ways end
 * in Hoist, which sets the material and then the wear.
 */
#include "ships/flags/Flag.h"

#include "engine/render/Renderer.h"
#include "match/MultiplayerGame.h"
#include "match/spawn/PlayerMulti.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "ui/settings/MUI_data.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/map/Owner.h"
#include "world/openworld/OpenWorldGenerator.h"
#include "world/weather/Weather.h"

COMPONENT(Flag, FIELDS(changeMaterial, changeMaterial2, town, townOpenWorld, isBase));
COMPONENT(FlagHomeParty);
COMPONENT(FlagInMenu);

namespace {

constexpr int kFramesPerStep = 3;
constexpr float kTurnDegreesPerSecond = 300;
constexpr float kWearStageWidth = 0.25f;
constexpr float kWearOffsetY = -0.01f;

/// The owner of a place, or of the player's area when there is none.
eParty OwnerAt(const Location* place) { return OwnerOf(place ? place : Map::GetLocation(Player::area)); }

}  // namespace

int Flag::WearStage(float sailCondition) {
  // Each bound belongs to the worse stage: 0.8 gives 0, but exactly 0.75 gives 1 and exactly 0.25
  // gives 3.
  return sailCondition > 0.75f ? 0 : sailCondition > 0.5f ? 1 : sailCondition > 0.25f ? 2 : 3;
}

void Flag::OnCreated() {
  object->name = "x";  // keeps it out of merged meshes
  // With both switches off FollowShip would leave the colours alone, so one is turned on here.
  if (!changeMaterial && !isBase && !town) changeMaterial2 = true;
  r = &object->Require<Renderer>();
}

void Flag::OnEnabled() {
  if (townOpenWorld) Hoist(PartyOfPlace());
}

void Flag::Start() {
  if (isBase || town || townOpenWorld)
    Hoist(PartyOfPlace());
  else
    ship = object->GetInParents<Ship>();
}

eParty Flag::PartyOfPlace() const {
  if (isBase) {
    const Location* base = Map::GetLocation(Player::area);
    return base ? base->GetParty() : eParty::player;
  }
  // In a match the town flies the computer's party, whoever owns the player's area.
  if (town) return MultiplayerGame::instance ? PlayerMulti::aiParty : OwnerAt(nullptr);
  return OwnerAt(OpenWorldGenerator::townLocation);
}

Task Flag::UpdateFlags() {
  if (isBase || town) {
    Hoist(PartyOfPlace());
  } else if (changeMaterial || changeMaterial2) {
    // Forgetting the party shown makes the next FollowShip see a difference and hoist afresh.
    party = eParty::num;
    co_await NextFrame();  // so that every flag sees the request
    updateFlags = false;
  }
}

void Flag::Update() {
  if (updateFlags) StartTask(UpdateFlags());
  if (++counter < kFramesPerStep) return;
  counter = 0;
  TurnWithWind();
  if (ship) FollowShip();
}

void Flag::TurnWithWind() {
  const float ahead = Dot(object->Forward(), Weather::windDir);
  // The turn fades out as Forward comes square to the wind. While the wind has a part towards
  // Right, it runs at the full rate instead of slowing down.
  const float turn = Dot(object->Right(), Weather::windDir) > 0 ? Sign(ahead) : ahead;
  object->Rotate(0, turn * Time::RealDelta() * kTurnDegreesPerSecond, 0);
}

void Flag::FollowShip() {
  // The initial -1 matches no stage, so the first look always sets the wear.
  if (const int stage = WearStage(ship->SailCondition()); stage != lastState) {
    lastState = stage;
    ShowWear();
  }
  if ((changeMaterial || changeMaterial2) && party != ship->party) {
    party = ship->party;
    Hoist(PartyShownFor(party));
  }
}

eParty Flag::PartyShownFor(eParty owner) const {
  // Other parties keep their own colours, and the pirate setting is tested before the home one, so
  // it wins when both are on.
  if (owner != eParty::player || MUI_data::Get(eCheck::allFlagsPirates)) return owner;
  return MUI_data::Get(eCheck::allFlagsHome) || !changeMaterial ? Player::homeParty : eParty::player;
}

void Flag::Hoist(eParty colours) {
  r->SetMaterial(Party::GetFlagMaterial(colours));
  ShowWear();
}

void Flag::ShowWear() {
  // Stage 2 shifts the texture by 0.5. Before the first look -1 counts as 0, a whole flag.
  r->OwnMaterial()->SetTextureOffset("_AlphaTex", {float(std::max(lastState, 0)) * kWearStageWidth, kWearOffsetY});
}

void FlagHomeParty::OnEnabled() { object->Require<Renderer>().SetMaterial(Party::GetFlagMaterial(Player::homeParty)); }

void FlagInMenu::OnEnabled() { object->Require<Renderer>().SetMaterial(Party::GetFlagMaterial(eParty::player)); }
