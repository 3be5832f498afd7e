// Makes the template "Ships/<type id>" from the type's row and its design.
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Particles.h"
#include "models/ships/RigModel.h"
#include "models/ships/ShipMeshes.h"
#include "sea/batteryDirection.h"
#include "sea/hud/SteerWheel.h"
#include "sea/weapons/Cannon.h"
#include "sea/weapons/CannonBattery.h"
#include "sea/weapons/Mortar.h"
#include "ships/Ship.h"
#include "ships/Ship_Collision.h"
#include "ships/ai/ShipAI.h"
#include "ships/crew/CrewManager.h"
#include "ships/crew/Sailor.h"
#include "ships/fittings/Fittings.h"
#include "ships/fittings/Killwater.h"
#include "ships/fittings/Oars.h"
#include "ships/fittings/SteamEngine.h"
#include "state/fleet/ShipData.h"

namespace {

constexpr std::string_view kTimber = "ship";
constexpr std::string_view kGunMaterial = "Materials/wood_rig_ports";
constexpr std::string_view kStockHull = "Materials/Hull_6", kStockCabin = "Materials/Cabin_6";
constexpr int kLeanStepDegrees = 5;  // ports of nearly the same lean share their meshes
constexpr float kBenchMetres = 1.25f;
constexpr float kSmallGearMetres = Joinery::kCoarseBeyondMetres;

Object& AddNode(Object& parent, std::string name, Vec3 position = kZero) {
  Object& node = *Object::Create(std::move(name), &parent);
  node.SetLocalPosition(position);
  return node;
}

/// What ships and floating cargo have alike.
Ship& LayKeel(Object& root, float mass) {
  Ship& ship = *root.Add<Ship>();
  root.Add<ShipAI>();
  Body& body = *root.Add<Body>();
  body.gravity = 0;
  body.mass = mass;
  body.friction = 0.1f;
  ship.hull = &AddNode(root, "hull");
  ship.hull->Add<Hull>();
  ship.sinkingFX = Templates::Load("SinkingFX");
  ship.screams = Templates::Load("Screams");
  return ship;
}

/// The zones do not roll with the hull, so that the body keeps one shape.
void AddZone(Object& root, hpType type, Bounds space) {
  Object* zones = root.Find("Zones");
  Object& zone = AddNode(zones ? *zones : AddNode(root, "Zones"), "zone_" + EnumName(type), space.Center());
  zone.SetLayer(Layers::Index("Ships"));
  zone.Add<Ship_Collision>()->type = type;
  BoxCollider& box = *zone.Add<BoxCollider>();
  box.SetSize(space.Size());
  box.trigger = type == hpType::sail;
}

void MountGun(Object& battery, const ShipLayout::Gun& place, float deckGunScale) {
  // Rounds to the nearest step, so a lean of 12 degrees gives 12 / 5 = 2.4, then 2, then 10. The
  // mesh name carries the rounded numbers, so guns with equal numbers ask for the same mesh.
  const int lean = kLeanStepDegrees * RoundToInt(place.lean / kLeanStepDegrees);
  const int turn = kLeanStepDegrees * RoundToInt(place.turn / kLeanStepDegrees);
  const auto port = [&](std::string_view state) {
    return Mesh::Load(fmt::format("ship-port {} {} {}", state, lean, turn));
  };
  Object& gun = *AddPart(battery, "gun", place.inWall ? port("closed") : Mesh::Load("ship-gun"), kGunMaterial).object;
  // Place and yaw are in the ship's frame, not in that of the battery, which is offset and may be
  // turned. They are set as world values, which comes to the same only while the template root
  // stands unturned at the origin and the battery is already in its place.
  gun.SetPosition(place.position);
  gun.SetEulerAngles({0, place.yaw, 0});
  Cannon& cannon = *gun.Add<Cannon>();
  cannon.FitStandardEffects();
  cannon.inWall = place.inWall;
  if (place.inWall) {
    cannon.closeMesh = port("closed");
    cannon.openMesh = port("open");
    cannon.muzzle = kForward * 0.9f;
  } else {
    gun.SetLocalScale(Vec3(deckGunScale));
    cannon.muzzle = {0, 0.54f, 1.9f};
  }
}

Object& AddBattery(Object& hull, batteryDirection side, Vec3 position) {
  // A side other than right or front is taken as the stern. The turn below points the battery's
  // own forward outboard: 90 degrees to the right, 0 ahead, 180 astern.
  const bool broadside = side == batteryDirection::right, bow = side == batteryDirection::front;
  Object& battery = AddNode(hull, broadside ? "Battery_right" : bow ? "Battery_front" : "Battery_back", position);
  battery.SetLocalEuler({0, broadside ? 90 : bow ? 0 : 180, 0});
  battery.Add<CannonBattery>()->dir = side;
  return battery;
}

class Shipwright {
public:
  Shipwright(const ShipDesign& lines, const ShipDataElement& type, Object& templateRoot)
      : row(type),
        layout(lines, type),
        shape(layout.hull),
        design(layout.design),
        root(templateRoot),
        ship(LayKeel(root, design.length * design.beam * shape.draft)),
        hull(*ship.hull) {}

  // BuildBody must come before FitOut, which hangs a lantern only if a cabin has been set.
  // BuildRig gives the bounds of the canvas, on which the sail zone and the lookout depend.
  void Build() {
    BuildBody();
    const Bounds canvas = BuildRig(layout, row, hull);
    Arm();
    FitOut();
    Man();
    if (layout.funnel) InstallEngine();
    if (design.Has(Feature::oars)) ShipOars();
    AddWake();
    AddZones(canvas);
    AddLookout(canvas);
  }

private:
  void BuildBody() {
    ship.hullForDestruction = &AddPart(hull, "Side", ShipMeshes::HalfHull(layout), kStockHull);
    if (design.stern != SternStyle::plain)
      ship.hullExtra = &AddPart(hull, "Cabin", ShipMeshes::Cabin(layout), kStockCabin);
    if (layout.house)
      ship.hullExtra2 = &AddPart(hull, "House", ShipMeshes::House(layout),
                                 design.Has(Feature::pagoda) ? "Materials/pagoda" : "Materials/deckhouse");
    AddPart(hull, "Furniture", ShipMeshes::Furniture(layout), kTimber);
  }

  void Arm() {
    const auto mount = [&](batteryDirection side, Vec3 position, const std::vector<ShipLayout::Gun>& guns) {
      Object& battery = AddBattery(hull, side, position);
      for (const ShipLayout::Gun& gun : guns) MountGun(battery, gun, layout.gunScale);
    };
    mount(batteryDirection::right, kRight * design.beam / 2.0f, layout.broadside);
    mount(batteryDirection::front, shape.Centre(1, 0), layout.bowGuns);
    mount(batteryDirection::back, shape.Centre(0, 0), layout.sternGuns);
    // A type barred from the first mortar upgrade gets no mortar, so nothing unrelated to the
    // mortar may be added below this return.
    if (row.HasBlockedUpgrade(eUpgrade::mortar1)) return;

    Object& mortar = *AddPart(hull, "Mortar", Mesh::Load("ship-mortar"), kTimber).object;
    mortar.SetLocalPosition(shape.OnDeck(layout.mortar ? layout.mortar->station : 0.62f));
    Object& muzzle = AddNode(mortar, "Muzzle", {0, 1.15f, 0.4f});
    // A negative pitch tips forward upward, so the muzzle looks 64 degrees above the level.
    muzzle.SetLocalEuler({-64, 0, 0});
    mortar.Add<Mortar>()->pos = &muzzle;
  }

  void FitOut() {
    Renderer& rudder = AddPart(hull, "Rudder", ShipMeshes::Rudder(shape), kStockHull);
    rudder.object->SetLocalPosition(shape.Centre(0, 0));
    rudder.object->Add<Steer>();
    rudder.cullDistance = kSmallGearMetres;
    AddPart(hull, "Anchor", ShipMeshes::Anchors(shape, false), kTimber).object->Add<Anchor>()->anchoredMesh =
        ShipMeshes::Anchors(shape, true);
    Renderer& ram = AddPart(hull, "Ram", ShipMeshes::Ram(shape), kTimber);
    ram.Enable(false);
    ram.object->Add<Ram>();
    if (ship.hullExtra)
      Templates::Load("ships/Lantern")->Clone(ShipMeshes::LanternPlace(shape) + kUp, kNoRotation, &hull);

    Object& smoke = *Templates::Load("ships/Smoulder")->Clone(&hull);
    smoke.SetLocalPosition(shape.OnDeck(0.5f));
    smoke.SetLocalScale(Vec3(0.1f * design.beam));

    ship.barrelPos = &AddNode(hull, "barrelPos", WithY(shape.Centre(0, shape.rail), shape.deck));
  }

  /// Above all her canvas, which would otherwise be most of the view.
  void AddLookout(const Bounds& canvas) {
    // Needs a rig with at least one mast. A ship 30 long gets the viewpoint 0.9 ahead of her
    // foremast.
    const Vec3 foremast = shape.OnDeck(layout.rig.Mast.front().at);
    AddNode(hull, "TOP_VIEW", WithY(foremast, canvas.max.y) + kForward * (0.03f * design.length));
  }

  void Man() {
    Object& helm = AddNode(hull, "Helm", shape.OnDeck(layout.helm));
    helm.Add<CrewManager>();
    Object& wheel = *AddPart(helm, "Wheel", Mesh::Load("ship-wheel"), kTimber).object;
    wheel.SetLocalPosition(kUp);
    wheel.Add<SteerWheel>();
    // Takes the wheel's world position as a place within the hull, so it must come after the wheel
    // is placed and while the hull still stands at the origin.
    AddNode(hull, "Head", wheel.Position());

    // They stay out of sight until the crew manager calls them up, which it does not do in port.
    const int hands = 1 + int(design.length / 10);
    // A length of 30 gives 1 + 3 = 4 hands, at stations from 0.24 + 0.56 * 0.3 / 4 = 0.28 to 0.24
    // + 0.56 * 3.3 / 4 = 0.70, on alternate sides.
    for (int i = 0; i < hands; ++i) {
      const float station = Lerp(0.24f, 0.8f, (float(i) + 0.3f) / float(hands)), side = i % 2 ? -1.0f : 1.0f;
      const float offset = 0.42f * shape.Inside(station, shape.DeckLevel(station)).x;
      Object& hand =
          *AddPart(hull, "Sailor", Mesh::Load(i % 3 == 1 ? "sailor haul" : "sailor stand"), "Sailors/SailorMat_1")
               .object;
      hand.SetLocalPosition(shape.OnDeck(station) + kRight * offset * side);
      // Steps of 137 degrees keep neighbours from facing the same way: 0, 137, 274, then 411,
      // which is 51.
      hand.SetLocalEuler({0, 137.0f * float(i), 0});
      hand.Add<Sailor>();
      hand.SetActive(false);
    }
  }

  void InstallEngine() {
    SteamEngine& engine = Templates::Load("ships/SteamEngine")->Clone(&hull)->Require<SteamEngine>();
    engine.smoke->object->SetLocalPosition(ShipMeshes::FunnelTop(layout));
    engine.wheel = AddPart(*engine.object, "Wheels", ShipMeshes::PaddleWheels(layout), kTimber).object;
    engine.wheel->SetLocalPosition(ShipMeshes::PaddleAxle(layout));
  }

  void ShipOars() {
    const float level = 0.72f * shape.deck, length = 0.12f * design.length + level;
    Oars& oars = *AddPart(hull, "Oars", nullptr, kTimber).object->Add<Oars>();
    oars.oar = ShipMeshes::Oar(length, design.accent);
    // The oar dips until the point at 88 percent of its length meets the water at height 0. With
    // the deck at 2 and a ship 30 long, level is 1.44 and the oar 5.04, so the sine is 1.44 / 4.44
    // = 0.32 and the dip 19 degrees. The sine stays below 1 while level is less than 0.88 of the
    // ship's length.
    oars.dipDegrees = std::asin(level / (0.88f * length)) * kRadToDeg;
    for (float station = 0.2f; station < 0.78f; station += shape.Span(kBenchMetres))
      oars.tholes.push_back(shape.Inside(station, level));
  }

  /// The template's emitters are sized for a hull ten metres in the beam.
  void AddWake() {
    // Hung from the root rather than the hull, so that the wake stays level when she rolls.
    Killwater& wake = Templates::Load("ships/Wake")->Clone(&root)->Require<Killwater>();
    const auto place = [&](Particles& emitter, Vec3 waterline) {
      // Only x and z come from the hull; the emitter keeps the height it has in the template. Its
      // scale is 1 for a beam of 10 and 0.58 for a beam of 4.
      emitter.object->SetLocalPosition(WithY(waterline, emitter.object->LocalPosition().y));
      emitter.object->SetLocalScale(Vec3(0.3f + 0.07f * design.beam));
    };
    wake.wash->mesh = ShipMeshes::Wash(shape);
    const Vec3 bow = shape.Point(0.99f, 0);
    place(*wake.bowRight, bow);
    place(*wake.bowLeft, WithX(bow, -bow.x));
    place(*wake.right, shape.Point(0.92f, 0));
    place(*wake.center, shape.Centre(0.06f, 0));
  }

  // A draft of 1.5 gives 2.5, raised to 3, and a draft of 4 gives 5, cut to 3.5, so the bottom
  // lies between -3 and -3.5. A rail at 2 with two steps of 1 aft gives 3, raised to a top of 4.4.
  void AddZones(Bounds canvas) {
    // Deeper than the keel of a small ship, so that a reef near the surface catches every hull, and no deeper than the
    // ground can be seen from above, so that a great one does not strike in blue water.
    const float bottom = -Clamp(shape.draft + 1, 3, 3.5f);
    // Higher than the rail of a small ship, or round shot would arc over her at fighting range.
    const float top = std::max(shape.rail + 0.5f * design.step * float(design.aft.size()), 4.4f);
    // Lifts the foot of the sail zone to the top of the hull zone, so that low canvas does not
    // make the two overlap.
    canvas.min.y = std::max(canvas.min.y, top);
    const float half = design.beam / 2, shoulder = shape.Centre(0.84f, shape.deck).z;
    AddZone(root, hpType::hull, {{-half, bottom, shape.Centre(0, shape.deck).z}, {half, top, shoulder}});
    AddZone(root, hpType::bow, {{-0.55f * half, bottom, shoulder}, {0.55f * half, top, shape.Centre(1, shape.deck).z}});
    AddZone(root, hpType::sail, canvas);
  }

  // The members are initialised in this order, whatever the constructor's list says: layout before
  // shape and design, which refer into it, and ship before hull. Laying the keel already reads
  // design, shape and root. A copy would still refer to the layout of the object it was taken
  // from.
  const ShipDataElement& row;
  const ShipLayout layout;
  const HullShape& shape;
  const ShipDesign& design;
  Object& root;
  Ship& ship;
  Object& hull;
};

/// Casks and cases adrift among broken planks.
void HeapFlotsam(Joinery& b) {
  b.Paint(Finish(Finishes::kPine, Pattern::planks));
  for (int i = 0; i < 3; ++i) {
    const float turn = 130.0f * float(i);
    b.Place(Euler(0, turn, 0) * Vec3(0, -0.45f, 1.3f), {9.0f * float(i) - 8, 1.3f * turn, 7});
    b.Chest(kZero, Vec3(1.7f, 1.4f, 1.5f) * (1.1f - 0.15f * float(i)));
  }
  for (int i = 0; i < 5; ++i) {
    const Quat around = Euler(0, 72.0f * float(i) + 30, 0);
    b.Place(around * Vec3(0, i % 2 ? 0.1f : -0.5f, 2.7f), {i % 2 ? 84 : 14, 100.0f * float(i), 0});
    b.Barrel(kZero, 1.3f);
    b.Place(around * Vec3(1.8f, 0, 2.8f), {3, 57.0f * float(i), 0})
        .Paint(Finishes::kDarkOak)
        .Box(kZero, {0.35f, 0.2f, 3});
  }
}

// Carries the same head, barrel and battery nodes as a ship, but no guns, and a hull zone alone.
void BuildFloatingCargo(Object& root) {
  Ship& cargo = LayKeel(root, 5);
  Object& hull = *cargo.hull;
  AddPart(hull, "Flotsam", Joinery::Make(HeapFlotsam), kTimber);
  AddNode(hull, "Head", kUp * 2.0f);
  cargo.barrelPos = &AddNode(hull, "barrelPos");
  for (const batteryDirection side : {batteryDirection::right, batteryDirection::front, batteryDirection::back})
    AddBattery(hull, side, kZero);
  AddZone(root, hpType::hull, Bounds::FromCenter(kZero, {5, 3, 5}));
}

// Gives false for a name that is not a number, an id without a row and a row without a design, in
// each case before anything is added to root. Cargo is settled before the search for a design,
// since it needs none.
bool BuildShip(std::string_view name, Object& root) {
  const std::optional<int> id = Str::ParseInt(name);
  if (!id) return false;
  ShipData::Initiate();
  const ShipDataElement& row = ShipData::Get(*id);
  // Get hands back a reference in any case, so only a matching id shows that the type exists.
  if (row.id != *id) return false;
  if (row.type == eShipType::cargo) {
    BuildFloatingCargo(root);
    return true;
  }
  const std::optional<ShipDesign> design = ShipDesign::Find(*id);
  if (design) Shipwright(*design, row, root).Build();
  return design.has_value();
}

// The call runs while statics are initialised, and the variable exists only to make it happen. For
// "Ships/12" the builder is given "12".
[[maybe_unused]] const bool registered = Templates::AddGenerator("Ships/", BuildShip);

}  // namespace
