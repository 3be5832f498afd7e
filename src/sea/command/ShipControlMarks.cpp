// The marks on the water: the selected battery's field of fire and reload rings, and the no-go wedge.
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "sea/MatchQueries.h"
#include "sea/command/HudParts.h"
#include "sea/command/ShipControl.h"
#include "sea/hud/Radar_on_sea.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/Ship.h"
#include "ui/settings/MUI_data.h"
#include "world/weather/Weather.h"

namespace {

constexpr float kMarkHeight = 1;
constexpr float kLineWidth = 10;
constexpr Color kLinesLoaded{0.2f, 0.2f, 0.2f, 0.4f};
constexpr Color kLinesReloading{0.2f, 0.2f, 0.2f, 0.1f};
/// The wedge begins to show this far before the no-go zone, as a difference of cosines.
constexpr float kWedgeLead = 0.3f;

/// One edge of a field of fire, in the ship's frame. Its sign says on which side the shading lies.
struct Edge {
  float x, z, yaw, sign;
};

struct FieldOfFire {
  Edge right, left;
  float reach;
  Vec2 ring;
  Vec2 toSecondRing;
};

FieldOfFire FieldOf(batteryDirection side, const CannonBattery& guns, const Ship& ship) {
  const float beam = ship.sizeV.x / 2;
  const float end = ship.sizeV.z / 2;
  const float half = guns.size / 2;
  const float fan = guns.GetAngleOffset();
  const float range = guns.GetRange();
  // Where the middle of the row of guns lies along the hull. The battery's own centre offset
  // counts the other way on the port side, hence the change of sign.
  const float middle = guns.object->LocalPosition().z + (side == batteryDirection::left ? guns.center : -guns.center);

  // A yaw of 0 looks ahead and 90 to starboard. A positive `fan` leans the two edges towards each
  // other: with 10 degrees to starboard, the after edge heads 80 and the fore edge 100.
  switch (side) {
    case batteryDirection::right:
      return {{beam, middle - half, 90 - fan, -1}, {beam, middle + half, 90 + fan, 1}, range, {20, middle}, {11, 0}};
    case batteryDirection::left:
      return {
          {-beam, middle + half, -90 - fan, -1}, {-beam, middle - half, fan - 90, 1}, range, {-20, middle}, {-11, 0}};
    case batteryDirection::front:
      // Ahead and astern the marks are drawn shorter than the range: 300 gives 240 ahead and 270
      // astern. Their first ring stands 12 beyond the end of the hull.
      return {{half, end, -fan, -1}, {-half, end, fan, 1}, 0.8f * range, {5, end + 12}, {0, 8}};
    default: return {{half, -end, 180 + fan, 1}, {-half, -end, 180 - fan, -1}, 0.9f * range, {5, -end - 12}, {0, -8}};
  }
}

void PlaceLine(Object& line, const Edge& edge, float reach) {
  line.SetLocalPosition({edge.x, kMarkHeight, edge.z});
  line.SetLocalEuler({0, edge.yaw, 0});
  // The length comes from scaling along z. A negative x scale mirrors the strip, so one shape
  // serves both edges.
  line.SetLocalScale({edge.sign * kLineWidth, 1, reach});
}

void PlaceRing(Object& ring, Vec2 place) { ring.SetLocalPosition({place.x, kMarkHeight, place.y}); }

void Point(Object& part, Vec3 from, float yaw) {
  part.SetPosition(from);
  part.SetEulerAngles({0, yaw, 0});
}

}  // namespace

void ShipControl::UpdateBattery() {
  if (!ship) return;
  const bool aiming = battery && fireUI->IsActiveSelf();
  // `aiming` must come first: it keeps a null battery from being asked for its ammunition. Without
  // ammunition the two lines stay and just the rings go.
  const bool loaded = aiming && !battery->NoAmmo();
  rangeR->SetActive(aiming);
  rangeL->SetActive(aiming);
  rangeIcon->SetActive(loaded);
  rangeIcon2->SetActive(loaded && battery->IsDouble());
  if (!aiming) return;

  const size_t kind = size_t(battery->ammoType);
  // Double shot changes the material of the button alone; the rings keep that of the ball.
  ammoButton->SetMaterial(battery->IsDouble() ? ammoButtonMaterial.back() : ammoButtonMaterial.at(kind));
  rIr->SetMaterial(rangeIconMaterial.at(kind));
  rI2r->SetMaterial(rangeIconMaterial.at(kind));

  const FieldOfFire field = FieldOf(batteryDir, *battery, *ship);
  PlaceLine(*rangeR, field.right, field.reach);
  PlaceLine(*rangeL, field.left, field.reach);
  PlaceRing(*rangeIcon, field.ring);
  PlaceRing(*rangeIcon2, field.ring + field.toSecondRing);
}

void ShipControl::UpdateReloadRings() {
  if (!battery) return;
  const bool loaded = battery->Ready();
  // A LoadPercent of 0.5 gives 0.51; once loaded, the ring gets a fixed 0.02 whatever LoadPercent
  // says.
  const float progress = loaded ? 0.02f : battery->LoadPercent() + 0.01f;
  for (Renderer* ring : {rIr.get(), rI2r.get()}) ring->OwnMaterial()->SetFloat("_progress", progress);
  for (Renderer* line : {rRr.get(), rLr.get()}) {
    line->OwnMaterial()->SetColor("_TintColor", loaded ? kLinesLoaded : kLinesReloading);
  }
  if (loaded && MUI_data::Get(eCheck::autoFire)) CheckAutoFire();
}

void HudParts::PlaceNoGoWedge(ShipControl& command) {
  const Ship& ship = *command.ship;
  const Vec3 position = ship.object->Position();
  const float upwind = Weather::windAngle + 180;

  Object& windArrow = *command.deadAngleMeter[2];
  Point(windArrow, position, upwind);
  // Pushed upwind by the hull's clearance in that direction, so that the arrow does not lie under
  // the ship.
  windArrow.Move(windArrow.Forward() * Radar_on_sea::HullClearance(ship, windArrow.Forward()));

  // Rises as the bow nears the wind, and serves as the wedge's opacity as well. With
  // `deadAngleCos` at 0.7, a cosine of 0.4 to the wind gives 0, 0.7 gives 0.3, and a bow dead to
  // windward gives 0.6.
  const float nearness = -Dot(Weather::windDir, ship.object->Forward()) - ship.deadAngleCos + kWedgeLead;
  if (nearness > 0) {
    Point(*command.deadAngleMeter[0], position, upwind + ship.deadAngle);
    Point(*command.deadAngleMeter[1], position, upwind - ship.deadAngle);
  }
  command.deadAngleMaterial->SetColor("_TintColor", nearness > 0 ? Rgb(0.5f, 0, 0, nearness) : kClear);

  const bool shown = MUI_data::Get(eCheck::showHelpers) && !IsBattleshipsMatch();
  for (Object* part : command.deadAngleMeter) part->SetActive(shown);
}

void HudParts::HideNoGoWedge(ShipControl& command) {
  // The arrow is switched off, while the two limits are only made clear; PlaceNoGoWedge sets both
  // anew on its next call.
  command.deadAngleMeter[2]->SetActive(false);
  command.deadAngleMaterial->SetColor("_TintColor", kClear);
}
