/*
 * Builds a row of fighters along one side of a ship and keeps them swinging. Muster hangs a party
 * under the hull, with a holder for each fighter that fixes his place and facing, and a figure
 * below it that carries the mesh. Update moves just the figures and hides holders as the crew
 * weakens, so it counts on the figure being the holder's first child.
 */
#include "harbour/boarding/Boarders.h"

#include "engine/render/Renderer.h"
#include "models/ships/HullShape.h"
#include "sea/weapons/Cannon.h"
#include "ships/Ship.h"
#include "ships/crew/CrewManager.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"

COMPONENT(Boarders);

namespace {

constexpr float kFromStation = 0.28f, kToStation = 0.74f;  // Where the sides of two ships touch.
constexpr float kElbowRoom = 0.95f, kFromRail = 0.75f;     // Metres, like all lengths here.
constexpr float kGunRoom = 0.6f;
constexpr float kLunge = 0.45f, kLeanDegrees = 16;
constexpr float kLungesPerRadian = 3.1f;

// Compares places in the hull's own space, so heading and heel do not matter. A gun in the wall
// takes no room on deck.
bool IsAtGun(Vec3 place, const std::vector<Cannon*>& guns, const Object& hull) {
  return std::ranges::any_of(guns, [&](const Cannon* gun) {
    const Vec3 offset = hull.ToLocal(gun->object->Position()) - place;
    return !gun->inWall && std::abs(offset.z) < kGunRoom && std::abs(offset.x) < 2;
  });
}

}  // namespace

Object* Boarders::Muster(Ship& ship, const Ship& enemy) {
  const int type = ship.manifest->typeID;
  const std::optional<ShipDesign> design = ShipDesign::Find(type);
  // Without a design there is no rail to follow, so the caller gets null and no party is made.
  if (!design) return nullptr;
  const HullShape lines(*design, ShipData::Get(type).barrelPosY);
  // Positive when the enemy lies to the right. It mirrors both the place across the deck and the
  // turn of the fighter.
  const float side = Dot(enemy.object->Position() - ship.object->Position(), ship.object->Right()) > 0 ? 1.0f : -1.0f;

  Boarders& party = *Object::Create("Boarders", ship.hull)->Add<Boarders>();
  party.ship = &ship;
  const std::vector<Cannon*> guns = ship.hull->GetAllInChildren<Cannon>();
  for (float station = kFromStation; station < kToStation; station += lines.Span(kElbowRoom)) {
    const Vec3 rail = lines.Inside(station, lines.DeckLevel(station));
    const Vec3 place((rail.x - kFromRail) * side, rail.y, rail.z);
    if (IsAtGun(place, guns, *ship.hull)) continue;
    Object& fighter = *Object::Create("Fighter", party.object);
    fighter.SetLocalPosition(place);
    Renderer& figure = *Object::Create("Figure", &fighter)->Add<Renderer>();
    figure.mesh = Mesh::Load("sailor fight");
    figure.SetMaterial(CrewManager::SailorMaterial(int(party.fighters.size() * 3) % CrewManager::kMaterialCount));
    fighter.SetLocalEuler({0, 90 * side, 0});
    party.fighters.emplace_back(&fighter);
  }
  return party.object;
}

void Boarders::Update() {
  // With 7 fighters and a condition of 0.5 this is 3.5, so numbers 0 to 3 stand and the last three
  // vanish. Once the ship is gone it is 0 and nobody stands.
  const float standing = ship ? ship->CrewCondition() * float(fighters.size()) : 0;
  for (size_t i = 0; i < fighters.size(); ++i) {
    Object& fighter = *fighters[i];
    fighter.SetActive(float(i) < standing);
    // Each keeps a time of his own.
    const float beat = std::sin(float(Time::Now()) * kLungesPerRadian * (1 + 0.07f * float(i % 5)) + 2.4f * float(i));
    Object& figure = *fighter.Child(0);
    figure.SetLocalPosition({0, 0, kLunge * beat});
    figure.SetLocalEuler({kLeanDegrees * beat, 25 * std::sin(1.3f * float(i)), 0});
  }
}
