/*
 * Rolls the wheel by the ship's rudder angle in each frame, after Start has found the ship and
 * moved the wheel out of its stand. The second component adds crews to wheel stands and logs the
 * counts.
 */
#include "sea/hud/SteerWheel.h"

#include "ships/Ship.h"
#include "ships/crew/CrewManager.h"

COMPONENT(SteerWheel);
COMPONENT(AddSteerWheel, MESSAGES(Work2));

namespace {

constexpr float kAxleHeight = 1.03f;
constexpr float kTurnPerRudderDegree = -3;

}  // namespace

void SteerWheel::Start() {
  ship = object->GetInParents<Ship>();
  if (!ship) return DestroyComponent();
  // It leaves its stand, whose meshes are merged and would hold it still.
  object->SetLocalPosition(WithY(object->LocalPosition(), kAxleHeight));
  object->SetParent(object->Parent()->Parent());
}

void SteerWheel::Update() {
  // Three degrees against each degree of rudder: 40 gives -120. The other two angles are kept.
  if (ship) object->SetLocalEuler(WithZ(object->LocalEuler(), ship->stern * kTurnPerRudderDegree));
}

void AddSteerWheel::Work2() {
  Log::Info("Work Started");
  const std::vector<SteerWheel*> wheels = Scene::FindComponents<SteerWheel>();
  Log::Info("Found: {}", wheels.size());
  size_t added = 0;
  for (const SteerWheel* wheel : wheels) {
    Object* stand = wheel->object->Parent();
    // Stands with a crew are passed over, so a second run adds nothing, and two wheels on one
    // stand give it one crew.
    if (stand->Get<CrewManager>()) continue;
    stand->Add<CrewManager>();
    ++added;
  }
  Log::Info("added CrewMan: {}  already has: {}", added, wheels.size() - added);
}
