/*
 * Launches ships through the ModelTest fixture and compares what was built with its data: parts,
 * meshes, collision zones, sails, smoke and papers. The later tests, grouped under ModelGunnery,
 * fire batteries and look at the flight of the ball or the harm done to a target. Those depend on
 * order: the hold is filled and the shot chosen before Fire, and simulated time must run before
 * the result is read. Inside the loops, ships and targets are destroyed at the end of a pass, so
 * that the next one starts without them in the way.
 */
#include "engine/physics/Body.h"
#include "engine/render/Particles.h"
#include "sea/batteryDirection.h"
#include "sea/weapons/Cannon.h"
#include "sea/weapons/CannonBall.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/Ship_Collision.h"
#include "ships/rigging/RigElement.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/StrangersPapers.h"
#include "support/ModelTest.h"
#include "world/meshes/MergeMesh.h"

namespace {

// Adds up what would be drawn from this far away, taking for a mesh the level of detail it offers
// at that distance. A cullDistance of 100 still counts at 100 but no longer at 130, while zero or
// less means the part is not culled at all.
int TrianglesAt(const Ship& ship, float distance) {
  int triangles = 0;
  for (const Renderer* renderer : ship.object->GetAllInChildren<Renderer>()) {
    const bool culled = renderer->cullDistance > 0 && distance > renderer->cullDistance;
    if (!renderer->IsEnabled() || !renderer->mesh || culled) continue;
    triangles += renderer->mesh->AtDistance(distance).TriangleCount();
  }
  return triangles;
}

// Follows the chain of coarser meshes down to the last one, so a single non-finite vertex or
// normal at any level fails the whole mesh. An empty mesh passes.
bool IsSound(const Mesh& mesh) {
  return std::ranges::all_of(mesh.vertices, IsFinite) && std::ranges::all_of(mesh.normals, IsFinite) &&
         (!mesh.coarse || IsSound(*mesh.coarse));
}

}  // namespace

TEST_F(ModelTest, EveryTypeHasAModelThatFitsItsRow) {
  for (int index = 0; index < ShipData::GetShipsCount(); ++index) {
    const ShipDataElement& row = ShipData::Get(ShipData::GetIDByIndex(index));
    SCOPED_TRACE(row.id);
    Ship& ship = Launch(row.id);
    // The numbers 0 to 3 are cast to batteryDirection and also index the row's guns, so the enum
    // and that column must keep the same order.
    for (int side = 0; side < 4; ++side)
      EXPECT_EQ(int(ship.GetBattery(batteryDirection(side))->cannon.size()), row.guns[size_t(side)]);
    // A zone has to sit exactly two levels below the ship's own object; one parent more or less in
    // the model fails here.
    for (const Ship_Collision* zone : ship.object->GetAllInChildren<Ship_Collision>())
      EXPECT_EQ(zone->object->Parent()->Parent(), ship.object);
    // Parts without a mesh, or with one that has no vertices, are let through. Once there is
    // something to draw, it needs finite numbers and a material, and a failure prints the part's
    // path.
    for (const Renderer* part : ship.object->GetAllInChildren<Renderer>(true))
      EXPECT_TRUE(!part->mesh || part->mesh->vertices.empty() || (IsSound(*part->mesh) && part->SharedMaterial()))
          << part->object->Path();
    if (row.type != eShipType::cargo) {
      EXPECT_GT(ship.sailsCount[0], 0);
      EXPECT_GT(ship.sailsCount[1], 0);
      EXPECT_GT(ship.sizeV.z, 15);
      EXPECT_LT(ship.sizeV.z, 77) << "the camera would start on deck";
    }
    ship.object->Destroy();
  }
}

TEST_F(ModelTest, ThePortBroadsideMirrorsTheStarboardOne) {
  const Ship& ship = Launch(1151);
  const auto& starboard = ship.GetBattery(batteryDirection::right)->cannon;
  const auto& port = ship.GetBattery(batteryDirection::left)->cannon;
  // Multiplying by this flips x in the hull's own space: a starboard point at (2, 1, 5) is
  // expected to port at (-2, 1, 5).
  const Vec3 mirror{-1, 1, 1};
  // Guns are paired by index, so both batteries must list their guns in the same order along the
  // hull.
  for (size_t i = 0; i < starboard.size(); ++i) {
    const auto inHull = [&](const Cannon& gun, Vec3 point) { return ship.hull->ToLocal(gun.object->ToWorld(point)); };
    // The gun's origin checks where it stands, and the point ahead of it checks where it looks.
    // The origin alone would accept a gun in the right place that points the wrong way.
    for (const Vec3& point : {kZero, kForward})
      EXPECT_LT(Distance(inHull(*starboard[i], point) * mirror, inHull(*port[i], point)), 0.05f) << "gun " << i;
  }
}

TEST_F(ModelTest, AThreeDeckerKeepsToItsTriangles) {
  // Both limits cover the sum over the whole ship, so a new part uses up some of them unless it is
  // culled or its mesh thins out with distance.
  const Ship& ship = Launch(1281);
  EXPECT_LT(TrianglesAt(ship, 50), 16500);
  EXPECT_LT(TrianglesAt(ship, 130), 4000);
}

TEST_F(ModelTest, AGalleyRowsOnBothSidesOnlyWhileSheHasWay) {
  Ship& galley = Launch(2451);
  galley.Enable(false);
  // This reference is taken once, so the test relies on rowing to rewrite the vertices of this
  // very mesh rather than to put another mesh in its place.
  const Mesh& oars = *galley.hull->Find("Oars")->Require<Renderer>().mesh;
  const auto move = [&](float speed) {
    galley.currentSpeed = speed;
    // Three seconds let the oars settle to the new speed before the snapshot. Without them the end
    // of the last stroke would still count as movement after the speed drops to 0.
    RunSeconds(3);
    const std::vector<Vec3> before = oars.vertices;
    RunSeconds(0.5f);
    return oars.vertices != before;
  };
  EXPECT_TRUE(move(3));
  // Oars on one side alone would pull the centre of the bounds well away from the keel.
  EXPECT_NEAR(oars.bounds.Center().x, 0, 0.3f);
  EXPECT_FALSE(move(0));
}

TEST_F(ModelTest, ABatteredHullSmokesUntilItIsMended) {
  MUI_data::Set(eCheck::smoke, true);
  Ship& ship = Launch(651);
  const Particles& smoke = ship.hull->Find("Smoulder")->Require<Particles>();
  // Leaves her a fifth of the hull she had.
  ship.manifest->hullLeft /= 5;
  RunSeconds(2);
  EXPECT_FALSE(smoke.particles.empty());
  ship.RepairHull(true, 1000);
  // The wait is longer than the one before, because smoke already in the air has to fade after the
  // hull is mended.
  RunSeconds(6);
  EXPECT_TRUE(smoke.particles.empty());
}

TEST_F(ModelTest, SavedEmblemsKeepTheirSails) {
  std::string order;
  // The values are joined in the order the ship returns them, so a change of order fails as surely
  // as a change of number. Each is followed by a space, hence the one at the end of the expected
  // text.
  for (const SailElementInfo& sail : Launch(651).GetAllPaintSailElements()) order += std::to_string(sail.prior) + " ";
  EXPECT_EQ(order, "256 257 258 259 513 514 515 ");
}

TEST_F(ModelTest, PaintOnEverySailFitsIntoTheGiftOfAShip) {
  const Ship& ship = Launch(1286);
  Manifest& papers = *ship.manifest;
  // Upgrades, colours and a symbol for each paintable sail are piled on together, to make the
  // saved text long before it is read back.
  papers.AddAllUpgrades();
  papers.SetCustomColors(ship.GetCustomColors());
  papers.sailSymbols.emplace();
  for (const SailElementInfo& sail : ship.GetAllPaintSailElements())
    papers.sailSymbols->push_back({.sailUID = sail.uid, .symbolUID = 1 << 20, .color1 = kWhite, .color2 = kWhite});
  const ManifestPtr received = ReadStrangersPapers(papers.GetSaveString());
  // Stops here if the papers are refused, since the next line goes through the pointer.
  ASSERT_TRUE(received);
  // Comparing the saved texts covers whatever a save contains, with no list of fields to keep up
  // to date.
  EXPECT_EQ(received->GetSaveString(), papers.GetSaveString());
}

TEST_F(ModelTest, MergingSkipsMovingPartsAndKeepsMirroredFacesOutward) {
  // Two cubes share the material "lit" and the second is mirrored by its negative x scale. The gun
  // brings a second material, and the cube below "x" is the one that must stay out of the merge.
  Object& group = *Build(R"(
    <Object><MergeMesh/>
      <Object pos="5 0 0"><Renderer mesh="cube" material="lit"/></Object>
      <Object name="-" pos="-5 0 0" scale="-1 1 1"><Renderer mesh="cube" material="lit"/></Object>
      <Object><Renderer mesh="ship-gun" material="ship"/></Object>
      <Object name="x"><Object name="Below"><Renderer mesh="cube"/></Object></Object>
    </Object>)");
  group.Send("MergeMeshNow");
  const Mesh& merged = *group.Require<Renderer>().mesh;
  ASSERT_EQ(merged.submeshes.size(), 2u);
  const std::vector<int>& cubes = merged.submeshes[0];
  // Two cubes of 12 triangles with 3 indices make 72. The cube below "x" would have brought 36
  // more.
  ASSERT_EQ(cubes.size(), 72u);
  // A negative scale turns the winding of a face round. Unless the merge turns it back, the cross
  // product of two edges points against the stored normal and the dot product comes out negative.
  for (size_t i = 0; i < cubes.size(); i += 3) {
    const auto corner = [&](size_t k) { return merged.vertices[size_t(cubes[i + k])]; };
    EXPECT_GT(Dot(Cross(corner(1) - corner(0), corner(2) - corner(0)), merged.normals[size_t(cubes[i])]), 0);
  }
  EXPECT_LT(merged.AtDistance(500).TriangleCount(), merged.TriangleCount());
  // A merged source is switched off, or it would be drawn twice; the part left out has to stay on.
  EXPECT_FALSE(group.Child(0)->Require<Renderer>().IsEnabled());
  EXPECT_TRUE(group.Find("x/Below")->Require<Renderer>().IsEnabled());
}

class ModelGunnery : public ModelTest {
protected:
  /// A Spaniard off the starboard beam, with so many metres between the two hulls.
  Ship& LaunchTarget(const Ship& ship, int type, float gap) {
    Ship& target = Launch(type);
    target.manifest->ship->party = eParty::spain;
    // The gap runs from side to side, so half of both widths is added. With beams of 10 and 6 and
    // a gap of 20, the centres lie 28 apart. The offset follows the world's right, which is her
    // beam only while she keeps her heading.
    target.object->SetPosition(ship.object->Position() + kRight * (ship.sizeV.x / 2 + gap + target.sizeV.x / 2));
    return target;
  }
};

TEST_F(ModelGunnery, EveryShotReachesTheEndOfTheLinesFromHighGunDecksToo) {
  for (const int type : {551, 851, 1251}) {
    Ship& ship = Launch(type);
    CannonBattery& guns = *ship.GetBattery(batteryDirection::right);
    for (const auto& [shot, twice] : {std::pair{eCargo::ball, false},
                                      {eCargo::ball, true},
                                      {eCargo::chainball, false},
                                      {eCargo::crewball, false},
                                      {eCargo::explball, false}}) {
      SCOPED_TRACE(fmt::format("{}: {}{}", type, EnumName(shot), twice ? " twice" : ""));
      ship.manifest->hold->SetHold(shot, 500);
      guns.SetAmmo(shot);
      guns.SetDouble(twice);
      // The range is asked for after the shot and the doubling are set, so whatever they change in
      // it is already in the gap. A range of 100 puts the target 95 away.
      const Ship& target = LaunchTarget(ship, 951, 0.95f * guns.GetRange());
      guns.delay = 0;
      ship.Fire(batteryDirection::right);
      RunSeconds(7);
      // Chain shot is judged by the sails, crew shot by the crew and the rest by the hull. Any
      // loss at all is enough, as 1 means intact.
      const float left = shot == eCargo::chainball  ? target.SailCondition()
                         : shot == eCargo::crewball ? target.CrewCondition()
                                                    : target.HullCondition(false);
      EXPECT_LT(left, 1);
      target.object->Destroy();
    }
    ship.object->Destroy();
  }
}

TEST_F(ModelGunnery, EachGunIsLaidByItsShotItsSideItsHeightAndItsShip) {
  using enum eCargo;
  using enum batteryDirection;
  struct Lay {
    int type;
    batteryDirection side;
    eCargo shot;
    bool twice;
    // The expected angle in degrees for a gun at height 0, and how far the real one may stray from
    // it.
    float elevation, spread = 0.5f;
  };
  for (const Lay& lay :
       {Lay{951, right, ball, false, 4.2f}, Lay{951, left, chainball, true, 14}, Lay{951, right, crewball, false, 1.5f},
        Lay{951, left, explball, false, 2}, Lay{951, right, ball, true, -1.3f}, Lay{951, front, ball, false, 5},
        Lay{951, back, chainball, false, 16}, Lay{951, front, crewball, false, 1.8f},
        Lay{951, back, explball, false, 2.5f}, Lay{951, front, ball, true, -1},
        Lay{981, right, ball, false, 3.85f, 0.8f}, Lay{552, right, ball, false, 4.1f, 0.7f},
        Lay{2051, right, ball, false, 3.6f}, Lay{1286, right, ball, false, 5.3f, 0.25f},
        Lay{2781, right, ball, false, 4.55f}}) {
    SCOPED_TRACE(
        fmt::format("{}: {} {}{}", lay.type, EnumName(lay.side), EnumName(lay.shot), lay.twice ? " twice" : ""));
    Ship& ship = Launch(lay.type, {eUpgrade::cannonFront, eUpgrade::cannonBack});
    ship.manifest->hold->SetHold(lay.shot, 500);
    CannonBattery& guns = *ship.GetBattery(lay.side);
    // The battery is emptied and then given back a gun, so that the ball found below can be held
    // against the height of cannon[0].
    guns.RemoveAllCannons();
    guns.HealCannon();
    guns.SetDouble(lay.twice);
    guns.SetAmmo(lay.shot);
    guns.Load();
    guns.delay = 0;
    ship.Fire(lay.side);
    const CannonBall* shot = nullptr;
    // Stops as soon as a ball exists, while its velocity is still close to the one it left the
    // muzzle with.
    ASSERT_TRUE(RunUntil([&] { return (shot = Scene::FindComponent<CannonBall>()) != nullptr; }));
    const Vec3 way = Normalize(shot->object->Require<Body>().velocity);
    const float height = guns.cannon[0]->object->Position().y;
    // The arcsine of the unit vector's y is the angle above the horizon. For each unit of height
    // the gun is expected to point one degree lower: with 4.2 in the table and the gun at 3, that
    // is 1.2 degrees, give or take 0.7.
    EXPECT_NEAR(std::asin(way.y) * kRadToDeg, lay.elevation - height, lay.spread + 0.2f);
    shot->object->Destroy();
    ship.object->Destroy();
    // Lets the destroyed ball and ship leave the scene, or the next search could find the old
    // ball.
    RunFrames();
  }
}

TEST_F(ModelGunnery, ABroadsideHitsASmallShipAtEveryRangeWhicheverWayTheGunsHeel) {
  for (const int type : {551, 951, 1251}) {
    for (const float heel : {-3.0f, 0.0f, 3.0f}) {
      for (const float gap : {1.0f, 20.0f, 40.0f, 75.0f}) {
        SCOPED_TRACE(fmt::format("{} heeling by {} at {} m", type, heel, gap));
        Ship& ship = Launch(type);
        ship.manifest->hold->SetHold(eCargo::ball, 500);
        CannonBattery& guns = *ship.GetBattery(batteryDirection::right);
        guns.Load();
        const Ship& target = LaunchTarget(ship, 304, gap);
        guns.delay = 0;
        ship.Fire(batteryDirection::right);
        // Four seconds at sixty frames each. The heel is set again before each frame, because the
        // ship's own motion would otherwise carry her away from it.
        for (int frame = 0; frame < 4 * 60; ++frame) {
          ship.pitch = heel;
          RunFrames();
        }
        // A graze is not enough here: more than a twentieth of the hull has to go.
        EXPECT_LT(target.HullCondition(false), 0.95f);
        target.object->Destroy();
        ship.object->Destroy();
      }
    }
  }
}

TEST_F(ModelGunnery, ChasersHitASmallShipFromHighDecksToo) {
  for (const int type : {951, 1251, 1701, 2501}) {
    for (const batteryDirection side : {batteryDirection::front, batteryDirection::back}) {
      for (const float metres : {45.0f, 70.0f}) {
        SCOPED_TRACE(fmt::format("{}: {} at {} m", type, EnumName(side), metres));
        Ship& ship = Launch(type);
        ship.manifest->hold->SetHold(eCargo::ball, 500);
        CannonBattery& guns = *ship.GetBattery(side);
        guns.HealAllCannons();
        const Ship& target = LaunchTarget(ship, 304, 0);
        // Moves the target from the beam, where LaunchTarget put it, to the line the battery
        // faces: ahead for the front guns, astern for the back ones. The distance counts from the
        // ship's centre, not from her bow or stern.
        target.object->SetPosition(guns.object->Forward() * metres + ship.object->Position());
        for (int salvo = 0; salvo < 3; ++salvo) {
          guns.Load();
          guns.delay = 0;
          ship.Fire(side);
          RunSeconds(2);
        }
        // Takes the lower of the two hull readings, so harm that shows in either one counts as a
        // hit.
        EXPECT_LT(std::min(target.HullCondition(true), target.HullCondition(false)), 1);
        target.object->Destroy();
        ship.object->Destroy();
      }
    }
  }
}
