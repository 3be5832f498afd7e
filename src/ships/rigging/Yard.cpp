/*
 * Turns yards and booms with the wind and shifts turning yards sideways. Yard picks its speed and
 * limit by sail type, then adds each frame's push to `turn` and lays that over the rest angles.
 * YardCorrectPos reads the yaw and limit of the Yard on its own object, and needs a Ship among the
 * parents.
 */
#include "ships/rigging/Yard.h"

#include "ships/Ship.h"
#include "ships/rigging/RigElement.h"
#include "state/fleet/Manifest.h"
#include "world/weather/Weather.h"

COMPONENT(Yard, FIELDS(sailType));
COMPONENT(YardCorrectPos, FIELDS(dxplus, dxminus));
COMPONENT(RigPivot);

namespace {

constexpr float kYardSpeed = 20, kYardLimit = 25;
constexpr float kBoomSpeed = 90, kBoomLimit = 35;
constexpr int kFourDeckerID = 1282;
constexpr float kFourDeckerGaffLimit = 30;
constexpr float kStillSeconds = 0.5f;  // while the rigging is put together

}  // namespace

bool Yard::IsBoom() const {
  return sailType == SailType::gafel || sailType == SailType::latin || sailType == SailType::jonk;
}

Task Yard::StartYielded() {
  restAngles = object->LocalEuler();
  if (IsSquare()) {
    speed = kYardSpeed;
    maxAngle = kYardLimit;
    const RigElement* element = object->Get<RigElement>();
    if (element && element->segment == RigSegment::bow) DestroyComponent();
  } else if (IsBoom()) {
    const Ship* ship = object->GetInParents<Ship>();
    const bool cramped =
        sailType == SailType::gafel && ship && ship->manifest && ship->manifest->typeID == kFourDeckerID;
    speed = kBoomSpeed;
    maxAngle = cramped ? kFourDeckerGaffLimit : kBoomLimit;
  }
  // Put aside while `speed` is 0, so that the spar stays still during the wait. Square yards end
  // up with 16 to 24 degrees a second.
  const float ownSpeed = speed * Random::Range(0.8f, 1.2f);
  speed = 0;
  maxAngle *= Random::Range(0.95f, 1.05f);
  co_await Seconds(kStillSeconds);
  speed = ownSpeed;
}

void Yard::Update() {
  if (!IsSquare() && !IsBoom()) return;
  const float push = Dot(object->Right(), Weather::windDir) * Time::Delta() * speed;
  // The same wind turns booms the opposite way to square yards.
  turn = Clamp(turn + (IsSquare() ? push : -push), -maxAngle, maxAngle);
  object->SetLocalEuler(WithY(restAngles, turn));
}

void YardCorrectPos::Start() {
  posOrg = object->LocalPosition();
  ship = object->GetInParents<Ship>();
  yard = object->Get<Yard>();
  if (ship) return;
  Log::Error("Sail not parented to ship");
  DestroyComponent();
}

void YardCorrectPos::LateUpdate() {
  if (!ship || !yard) return;
  const float angle = DeltaAngle(0, object->LocalEuler().y);
  // With dxplus at 1.3, half the limit gives 0.65. A negative angle gives a negative shift, to the
  // other side.
  const float shift = angle * (angle > 0 ? dxplus : dxminus) / yard->GetMaxAngle();
  object->SetPosition(object->Parent()->Position() + ship->object->Rotation() * (posOrg + kRight * shift));
}
