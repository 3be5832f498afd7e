#include "ships/flotsam/CargoPickup.h"

#include "engine/physics/Collider.h"
#include "match/MultiplayerGame.h"
#include "match/spawn/PlayerMulti.h"
#include "sea/MatchQueries.h"
#include "sea/controller/Mission_UI.h"
#include "sea/weapons/Effects.h"
#include "ships/Ship.h"
#include "ships/Ship_Collision.h"
#include "ships/ShipsManager.h"
#include "state/cargo/Cargo.h"
#include "ui/text/Trl.h"

COMPONENT(CargoPickup, FIELDS(fx, warning));

namespace {

constexpr float kNoticeSeconds = 3;

}  // namespace

Object* CargoPickup::Prefab() { return Templates::Load("Cargo_Pickup"); }

Object* CargoPickup::PrefabRoyale() { return Templates::Load("Cargo_Pickup_Royale"); }

void CargoPickup::InitCargo(eCargo cargo, int amount) {
  cargoType = cargo;
  cargoAmount = amount;
}

void CargoPickup::InitMultiplayer(bool client, int id, int pickupIdx) {
  isClient = client;
  multiplayerID = id;
  multiplayerPickupIdx = pickupIdx;
}

/// Listed at once: on a bad line, word of its end can arrive in the very frame that made it.
void CargoPickup::OnCreated() { ShipsManager::AddCargoPickup(this); }

void CargoPickup::Start() {
  offset = Random::Range(0.0f, 3.0f);
  if (warning) warning->Send("Init");
}

void CargoPickup::OnDestroyed() { ShipsManager::RemoveCargoPickup(this); }

void CargoPickup::Update() { Effects::Bob(*object, offset, fx); }

void CargoPickup::OnTriggerEnter(Collider& other) {
  MultiplayerGame* match = MultiplayerGame::instance;
  // Bow and hull can touch it in the same step.
  if ((match && isClient) || object->IsDoomed()) return;
  const auto* zone = other.object->Get<Ship_Collision>();
  Ship* ship = zone ? zone->GetShip() : nullptr;
  if (!ship || ship->IsMultiplayerClient() || ship->IsMultiplayerAI()) return;
  if (!ship->AddCargoPickup(cargoType, cargoAmount)) return;

  if (match) match->OnPickedCargoPickup(this);
  const std::string notice =
      Trl::GetFormat("tNetRacingPickedUpNumberOfItems", cargoAmount, Cargo::GetCountedName(cargoType));
  Mission_UI::MessageInfo(notice, kNoticeSeconds, true);
  Vanish();
}

void CargoPickup::Vanish() {
  PlayerMulti::OnPickedCargoPickup(this);
  // In a race it comes back on the next lap; the other modes lay new ones.
  if (IsMatchOfType(eMultiGameType::eMultiGameTypeRoyale) || IsMatchOfType(eMultiGameType::eMultiGameTypePortAttack)) {
    object->Destroy();
  } else {
    object->SetActive(false);
  }
}
