#include "ships/flotsam/StopRing.h"

#include "engine/render/Renderer.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ui/hints/Message.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"

namespace {

constexpr float kStoppedTenthKnots = 40;

}  // namespace

void StopRing::Detach(Object& circle) {
  circle.SetParent(nullptr);
  circle.SetActive(false);
}

bool StopRing::Invite(Object& circle, const Object& find, const Ship& ship, float sight, float reach,
                      std::string_view hintKey) {
  const float distance = Distance(ship.object->Position(), find.Position());
  circle.SetActive(distance < sight);
  if (distance >= sight) return false;

  const bool guided = MUI_data::Get(eCheck::showHelpers);
  // Nobody should heave to under an enemy's guns.
  if (guided && !ShipsManager::IsEnemyNear(ship)) Message::Remind(Trl::Get(hintKey), kLookSeconds);
  circle.SetPosition(WithY(find.Position(), 0));
  circle.SetRotation(kNoRotation);
  circle.Require<Renderer>().Enable(guided);
  // Nobody would be told of what he took aboard as the scene ended.
  return distance < reach && ship.GetSpeedKN() < kStoppedTenthKnots && !MUI_Fade::IsFading();
}
