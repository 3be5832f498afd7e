/*
 * Matches the small parts of a ship's model to her state and surroundings. Some are set once at
 * the start, after a few frames' wait where they need it; the rudder and the shadow follow every
 * frame, and the ram is checked at intervals.
 */
#include "ships/fittings/Fittings.h"

#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "world/weather/Weather.h"

COMPONENT(Latern, FIELDS(myLight));
COMPONENT(Steer);
COMPONENT(Anchor, FIELDS(anchoredMesh));
COMPONENT(Ram);
COMPONENT(ShipShadow);
COMPONENT(Hull);

namespace {

constexpr Color kLanternColour = Hex(0xFFDE87);
constexpr float kRamCheckSeconds = 5;
constexpr float kShadowShiftMetres = 1.5f;
constexpr float kShadowHeight = -0.1f;

}  // namespace

Task Latern::StartYielded() {
  if (!myLight) myLight = object->Get<Light>();
  if (!myLight) co_return;
  co_await Frames(5);  // the scene chooses its hour
  myLight->Enable(Weather::dark);
  myLight->color = kLanternColour;
}

Task Steer::StartYielded() {
  ship = object->GetInParents<Ship>();
  if (!ship) {
    DestroyComponent();
    co_return;
  }
  co_await Frames(2);
  if (ship->hullForDestruction) object->Require<Renderer>().SetMaterial(ship->hullForDestruction->OwnMaterial());
}

void Steer::Update() {
  // The sign is reversed: a `stern` of 20 turns the rudder to -20.
  if (ship) object->SetLocalEuler(WithY(object->LocalEuler(), -ship->stern));
}

void Anchor::OnCreated() {
  if (Player::IsInBaseOrTown()) object->Require<Renderer>().mesh = anchoredMesh;
}

Task Ram::StartYielded() {
  const Ref<Ship> ship = object->GetInParents<Ship>();
  if (!ship) {
    DestroyComponent();
    co_return;
  }
  co_await Frames(2);
  // The loop ends once the ship is gone. A change of the upgrade shows within five seconds.
  while (ship) {
    object->Require<Renderer>().Enable(ship->manifest->upgrade.Has(eUpgrade::ram));
    co_await Seconds(kRamCheckSeconds);
  }
}

void ShipShadow::Update() {
  // The height is replaced last, so neither the hull's heave nor the sun's height moves the patch
  // off its level.
  if (const Object* hull = object->Parent())
    object->SetPosition(WithY(hull->Position() + Weather::sunDir * kShadowShiftMetres, kShadowHeight));
}
