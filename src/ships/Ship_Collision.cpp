/*
 * Passes hits on a ship's zones to the ship herself. On starting, a zone looks for its ship among
 * its parents and removes itself if there is none; Hit then scales or drops the damage by zone and
 * kind.
 */
#include "ships/Ship_Collision.h"

#include "engine/physics/Collider.h"
#include "frame/components/SceneHelpers.h"
#include "ships/Ship.h"

COMPONENT(Ship_Collision, FIELDS(type));

namespace {

/// Round shot goes through canvas and leaves only a small hole.
constexpr float kCanvasShare = 0.1f;

}  // namespace

void Ship_Collision::Start() {
  HideMarker(object);
  if (type == hpType::hull) object->tag = "ColHull";
  if (type == hpType::bow) object->tag = "ColBow";
  ship = object->GetInParents<Ship>();
  if (!ship) DestroyComponent();
}

bool Ship_Collision::CanHit(eParty byParty) const { return ship && byParty != ship->party; }

// Round shot of 30 takes 3 from a sail; chain shot on the hull or bow does nothing.
void Ship_Collision::Hit(float damage, hpType kind, eParty byParty) {
  if (!ship) return;
  if (type == hpType::sail) {
    ship->Hit(kind == hpType::sail ? damage : damage * kCanvasShare, hpType::sail, byParty);
  } else if (kind != hpType::sail) {
    ship->Hit(damage, kind, byParty);
  }
}

Ship* Ship_Collision::ShipOf(const Collider& zone) {
  const Object* parent = zone.object->Parent();
  return parent && parent->Parent() ? parent->Parent()->Get<Ship>() : nullptr;
}
