/*
 * Lays markers on a ring around the controlled ship, each turned toward its target. Rebuild renews
 * the ship markers every few seconds and makes those for the fort and the port attack when they
 * are missing. Update then takes the ship's position and places the markers in each frame. All of
 * them go through Place, which decides whether they are seen, widens the ring for a long hull and
 * lets FreeWater move them clear of the HUD.
 */
#include "sea/hud/Radar_on_sea.h"

#include "harbour/boarding/Ship_UI_Fight.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/spawn/PlayerMulti.h"
#include "sea/MatchQueries.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/forts/Fort.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/factions/eRadarColor.h"
#include "ui/settings/MUI_data.h"

COMPONENT(Radar_on_sea, FIELDS(templates));

namespace {

constexpr float kFirstRebuild = 1;  // Seconds.
constexpr float kRebuildPeriod = 5.3f;
constexpr float kRingRadius = 27;
/// Around a hull longer than this the ring is drawn out into an ellipse.
constexpr float kShortHull = 35;

void Discard(Ref<Object>& marker) {
  if (marker) marker->Destroy();
  // Cleared at once, so that the null checks before placing and remaking a marker hold in the same
  // frame.
  marker = nullptr;
}

}  // namespace

float Radar_on_sea::ElipseR(float a, float b, float angle) {
  // With a = 70 and b = 35, angle 0 gives the root of 1225 / 0.25, which is 70, and angle 90 gives
  // 35.
  return std::sqrt(b * b / (1 - Square(std::cos(angle * kDegToRad)) * (a * a - b * b) / (a * a)));
}

float Radar_on_sea::HullClearance(const Ship& ship, Vec3 direction) {
  if (ship.sizeV.z <= kShortHull) return 0;
  // The hull's length serves as the long semi-axis: a 70 m ship gets 35 m extra ahead and astern
  // and none abeam, so the ring runs from 62 m to 27 m.
  return ElipseR(ship.sizeV.z, kShortHull, AngleBetween(ship.object->Forward(), direction)) - kShortHull;
}

void Radar_on_sea::Start() {
  for (Object* pattern : templates) pattern->SetActive(false);
  time = Time::Now() + kFirstRebuild;
  // The flag is static and outlives the scene, so it is set anew here. A mission has to clear it
  // after this.
  showFort = true;
  if (IsMatchOfType(eMultiGameType::eMultiGameTypeRacing)) iconTarget = MakeMarker(int(eRadarColor::double_target));
}

void Radar_on_sea::Update() {
  if (Time::Now() > time) {
    time = Time::Now() + kRebuildPeriod;
    if (Player::IsInBaseOrTown()) return object->Destroy();
    Rebuild();
  }
  const Ship* own = ShipControl::GetShip();
  if (!own) return;
  // Place measures from pPos, so it must be current before markers are laid.
  pPos = own->object->Position();
  object->SetPosition(pPos);
  PlaceShipMarkers(*own);
  PlaceGoalMarkers(*own);
}

Object* Radar_on_sea::MakeMarker(int color) {
  // A colour past the end of the templates gives no marker, and the placing code skips nulls.
  return color < int(templates.size()) ? templates[color]->Clone(object) : nullptr;
}

void Radar_on_sea::Rebuild() {
  std::ranges::for_each(icons, Discard);
  ships = ShipsManager::ships;
  icons.assign(ships.size(), nullptr);
  for (size_t i = 0; i < ships.size(); ++i) {
    if (const Ship* ship = ships[i]) {
      // A ship's own colour wins; a negative one means that her party decides.
      icons[i] = MakeMarker(ship->radarColor >= 0 ? ship->radarColor : int(Party::GetRadarColor(ship->party)));
    }
  }
  fort = Fort::instance;
  if (fort && !iconFort) iconFort = MakeMarker(int(eRadarColor::fort));
  if (!iconFinishPortAttack && IsMatchOfType(eMultiGameType::eMultiGameTypePortAttack)) {
    iconFinishPortAttack = MakeMarker(int(eRadarColor::double_target));
  }
}

void Radar_on_sea::PlaceShipMarkers(const Ship& own) {
  for (size_t i = 0; i < icons.size(); ++i) {
    if (!icons[i]) continue;
    if (!ships[i] || !ships[i]->IsAlive()) {
      Discard(icons[i]);
    } else if (ships[i] == &own) {
      icons[i]->SetActive(false);
    } else {
      Place(*icons[i], own, ships[i]->object->Position());
    }
  }
}

void Radar_on_sea::PlaceGoalMarkers(const Ship& own) {
  if (!fort || !fort->exist || !showFort) Discard(iconFort);
  if (iconFort) Place(*iconFort, own, fort->object->Position());

  const Mission_Multiplayer* rules = Mission_Multiplayer::instance;
  if (!rules) return;
  if (iconFinishPortAttack && rules->IsPortAttackCompleted()) {
    Place(*iconFinishPortAttack, own, PlayerMulti::finishPortAttackPos + CameraMovement::worldOffset);
  }
  if (iconTarget) Place(*iconTarget, own, rules->GetCurrentCheckpointDirectionTarget());
}

void Radar_on_sea::Place(Object& marker, const Ship& own, Vec3 target) {
  // Whoever fights on deck looks from so close that they would be larger than the men.
  marker.SetActive(MUI_data::Get(eCheck::showHelpers) && !Player::shipBookMode && !IsBattleshipsMatch() &&
                   !Ship_UI_Fight::fight);
  const Vec3 toward = Normalize(WithY(target - pPos, 0));
  marker.SetPosition(freeWater.Show(pPos + toward * (kRingRadius + HullClearance(own, toward))));
  // The 90 degree pitch lays the arrow flat, and the yaw is 0 toward +z and 90 toward +x. It keeps
  // the bearing from the ship even when the mark has been moved off the ring.
  marker.SetEulerAngles({90, std::atan2(toward.x, toward.z) * kRadToDeg, 0});
}
