/*
 * Bobs a crate or castaways on the water and gives them to the player's ship once she lies almost
 * still nearby. Update moves it each frame, but asks StopRing::Invite only once per look interval.
 * A yes leads to Loot, which takes cargo or rescues survivors depending on the number of sailors.
 * Loot, a hit and a collision all finish in End, which destroys the object.
 */
#include "ships/flotsam/FloatingCrate.h"

#include "match/MultiplayerGame.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "sea/weapons/Effects.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/Ship_Collision.h"
#include "ships/flotsam/StopRing.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/IngameUI.h"
#include "ui/sound/SoundManager.h"
#include "ui/sound/eSoundFX.h"
#include "ui/text/Trl.h"

COMPONENT(FloatingCrate, FIELDS(sailors, fx, circle), MESSAGES(Hit, End));

namespace {

constexpr float kSight = 300;  // metres
constexpr float kReach = 75;
constexpr float kTilt = 30;  // degrees

}  // namespace

void FloatingCrate::Start() {
  // Only a crate gets a random tilt; for castaways Bob sets the pitch anew each frame.
  if (sailors <= 0) {
    const float pitch = Random::Range(-kTilt, kTilt);
    const float yaw = Random::Range(-kTilt, kTilt);
    const float roll = Random::Range(-kTilt, kTilt);
    object->Rotate(pitch, yaw, roll);
  }
  offset = Random::Range(0.0f, 3.0f);
  StopRing::Detach(*circle);
  time = Time::Now() + StopRing::kLookSeconds;
}

void FloatingCrate::OnTriggerEnter(Collider& other) {
  // Whatever touches it ends it, but the player is told only if that was a ship.
  if (Ship_Collision::ShipOf(other)) ShipRules::TellOfCargo(object->Position(), "tFindRunDown");
  End();
}

void FloatingCrate::OnDestroyed() {
  // Start took the ring off its parent, so it would outlive the crate if it were not destroyed
  // here.
  if (circle) circle->Destroy();
}

void FloatingCrate::Update() {
  Bob();
  if (Time::Now() <= time) return;
  time = Time::Now() + StopRing::kLookSeconds;
  if (IngameUI::IsVisible() && !MultiplayerGame::instance) LookForPlayer();
}

void FloatingCrate::Bob() {
  const float swell = sailors > 0 ? 0.2f : 0.1f;
  if (sailors > 0) object->SetEulerAngles(WithX(object->EulerAngles(), std::sin(2 * Time::Real()) * 5));
  // The sine less one runs from -2 to 0, so a crate's offset stays between -0.2 and 0, and
  // castaways' between -0.4 and 0.
  Effects::Float(*object, (std::sin(Effects::kBobRate * Time::Real() + offset) - 1) * swell, fx);
}

void FloatingCrate::LookForPlayer() {
  Ship* ship = ShipControl::GetShip();
  const char* hint = sailors > 0 ? "tStopToRescueSurvivor" : "tStopToPickupCrate";
  if (ship && StopRing::Invite(*circle, *object, *ship, kSight, kReach, hint)) Loot(*ship);
}

void FloatingCrate::Loot(Ship& ship) {
  ship.Stop();
  Mission_UI::MessageBoxNoTranslate(sailors > 0 ? RescueSurvivors(ship) : TakeCargo(ship));
  SoundManager::Play(eSoundFX::item_found);
  End();
}

std::string FloatingCrate::TakeCargo(Ship& ship) {
  const eCargo cargo = Cargo::GetRandomCivilCargo();
  const int found = Random::Range(2, 4);
  // AddAmmo returns what found no room: 3 found and 1 returned makes 2 taken. With none taken, the
  // text names the amount found.
  const int taken = found - ship.AddAmmo(cargo, found);
  ShipControl::UpdateUI();
  std::string text = Trl::GetFormat("tCargoFound", taken > 0 ? taken : found, Cargo::GetName(cargo));
  if (taken == found) return text;
  return text + "\n\n" + Trl::Get(taken > 0 ? "tNoSpaceForRest" : "tButWeHaveNoSpace");
}

std::string FloatingCrate::RescueSurvivors(Ship& ship) {
  // Must be worked out before RepairCrew, which changes the crew count it rests on.
  const bool allFindRoom = ship.GetCrewCount() + sailors <= ShipData::GetCrew(*ship.manifest);
  const std::string rest = allFindRoom ? "" : "\n\n" + Trl::Get("tNoBerthForRest");
  ship.RepairCrew(float(sailors));
  const int gold = Random::Range(3, 25);
  // A group returns here, so only a lone survivor brings gold or a chance of a map.
  if (sailors > 1) return Trl::GetFormat("tSurvivorsFound", sailors) + rest;
  const bool hasMap = Player::FoundNextTreasureMap_FromFloatingSailor();
  Player::AddGold(gold);
  return Trl::GetFormat(hasMap ? "tSurvivorFound_WidthTreasureMap" : "tSurvivorFound", gold) + rest;
}
