/*
 * Lets the player's ship loot a hulk once. Update asks StopRing::Invite at each look interval, and
 * a yes leads to Loot, which pays out and reports everything in one message.
 */
#include "ships/flotsam/Wreck.h"

#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/flotsam/StopRing.h"
#include "state/Player.h"
#include "ui/sound/SoundManager.h"
#include "ui/sound/eSoundFX.h"
#include "ui/text/Trl.h"

COMPONENT(Wreck, FIELDS(circle));

namespace {

constexpr float kSight = 500;  // metres
constexpr float kReach = 120;

}  // namespace

void Wreck::Start() {
  time = Time::Now() + StopRing::kLookSeconds;
  StopRing::Detach(*circle);
}

void Wreck::OnDestroyed() {
  // The ring was detached in Start, so it does not go with the wreck by itself.
  if (circle) circle->Destroy();
}

void Wreck::Update() {
  if (looted || Time::Now() <= time) return;
  time = Time::Now() + StopRing::kLookSeconds;
  Ship* ship = ShipControl::GetShip();
  if (ship && StopRing::Invite(*circle, *object, *ship, kSight, kReach, "tStopToLootWreck")) Loot(*ship);
}

void Wreck::Loot(Ship& ship) {
  ship.Stop();
  // Ends the looks in Update for good, while the hulk itself stays. The ring must be hidden here,
  // as Invite no longer runs.
  looted = true;
  circle->SetActive(false);
  ship.RepairCrew(1);
  const int gold = Random::Range(22, 77);
  Player::AddGold(gold);

  std::string text = Trl::GetFormat("tWreckLooted", gold);
  if (const std::string plans = Player::FoundShipPlans(); !plans.empty()) text += "\n" + plans;
  if (Player::FoundNextTreasureMap_FromWreck()) text += "\n" + Player::GetNextTreasureMapFoundText();
  Mission_UI::MessageBoxNoTranslate(text);
  SoundManager::Play(eSoundFX::item_found);
}
