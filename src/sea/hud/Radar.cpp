/*
 * Draws the dial from copies of four template icons. Every few seconds Rebuild copies the ship
 * list and makes an icon for each entry, and in each frame Update turns the needles and PlaceIcons
 * moves the icons. `ships` and `icons` share their indices, so they must be changed together.
 */
#include "sea/hud/Radar.h"

#include <utility>

#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "world/weather/Weather.h"

COMPONENT(Radar, FIELDS(templates, ship, wind, deadAngle));

namespace {

constexpr float kFirstRebuild = 1;  // Seconds.
constexpr float kRebuildPeriod = 5.3f;
constexpr float kRim = 0.4f;

size_t TemplateOf(const Ship& ship) {
  if (ship.party == eParty::player) return 0;
  if (ship.party == eParty::whiteFlag || ship.party == eParty::smugglers) return 1;
  return ship.mode == eShipMode::cargo ? 3 : 2;
}

void SetRoll(Object& needle, float degrees) { needle.SetLocalEuler({0, 0, degrees}); }

}  // namespace

void Radar::Start() {
  for (Object* pattern : templates) pattern->SetActive(false);
  time = Time::Now() + kFirstRebuild;
}

void Radar::Update() {
  if (Time::Now() > time) {
    time = Time::Now() + kRebuildPeriod;
    Rebuild();
  }
  const Ship* own = ShipControl::GetShip();
  if (!own) return;
  // The needles are drawn along -x.
  SetRoll(*ship, -90 - own->object->EulerAngles().y);
  // A roll of -90 turns a needle drawn to the left upward, to north; a wind angle of 90 gives
  // -180, which points right, to east.
  SetRoll(*wind, -90 - Weather::windAngle);
  SetRoll(*deadAngle[0], -own->deadAngle);
  SetRoll(*deadAngle[1], own->deadAngle);
  PlaceIcons(*own);
}

void Radar::Rebuild() {
  for (Object* icon : std::exchange(icons, {})) {
    if (icon) icon->Destroy();
  }
  ships = ShipsManager::ships;
  // A null ship still gets a null icon, or the later indices would no longer match.
  for (const Ship* other : ships) icons.emplace_back(other ? templates[TemplateOf(*other)]->Clone(object) : nullptr);
}

void Radar::PlaceIcons(const Ship& own) {
  for (size_t i = 0; i < icons.size(); ++i) {
    if (!icons[i]) continue;
    if (!ships[i] || !ships[i]->IsAlive()) {
      icons[i]->Destroy();
      continue;
    }
    const Vec3 toward = Normalize(ships[i]->object->Position() - own.object->Position());
    icons[i]->SetActive(ships[i] != &own);
    // World x and z become right and up on the dial. The distance is lost: ships 100 m and 1000 m
    // due east both sit at 0.4, 0.
    icons[i]->SetLocalPosition({kRim * toward.x, kRim * toward.z, -1});
  }
}
