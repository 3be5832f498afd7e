/*
 * Keeps the plane under the followed ship without changing its height, and tells the shaders its
 * inverse depth.
 */
#include "world/sea/SeaBottom.h"

#include "engine/render/Graphics.h"
#include "ships/Ship.h"
#include "world/sea/SeaMove.h"
#include "world/weather/Weather.h"

COMPONENT(SeaBottom);

namespace {

constexpr float kHighestInStorm = -4;

}  // namespace

void SeaBottom::UpdateY(float y) {
  if (t) t->SetPosition(WithY(t->Position(), Weather::storm ? std::min(y, kHighestInStorm) : y));
}

void SeaBottom::Update() {
  const float y = object->Position().y;
  if (const Ship* ship = SeaMove::FollowedShip()) object->SetPosition(WithY(ship->object->Position(), y));
  // A plane at -20 gives 0.05: the deeper it lies, the smaller the value.
  Graphics::globals.SetFloat("_Murk", -1 / y);
}

void SeaBottom::OnDisabled() { Graphics::globals.SetFloat("_Murk", 0); }
