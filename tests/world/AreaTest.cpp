/*
 * Builds islands, towns, bases and match maps one at a time and probes them for land, depth and
 * open water. Visit sets the area number, spawns the area and waits for it; the tests then look up
 * markers by tag and sound the place with rays through Soundings. Each visit destroys the area
 * visited before, so whatever is to be compared across visits has to be copied. The graphics
 * quality changes the grid of the land and must be set before the visit.
 */
#include "LandTest.h"
#include "match/modes/MultiplayerRacingData.h"
#include "ships/flotsam/Reef.h"
#include "state/bases/eBuilding.h"
#include "world/areas/Location_GenerateBase.h"
#include "world/areas/Soundings.h"
#include "world/islands/IslandGenerator.h"

using Soundings::IsOpenWater;

class AreaTest : public LandTest {
protected:
  // Looks the island up afresh on each call, since a reference kept from one visit would dangle
  // after the next.
  static IslandGenerator& Island() { return *Scene::FindComponent<IslandGenerator>(); }

  /// The four berths at the quay and the first in the roads.
  static void ExpectBerthsAfloat() {
    // Each berth is sounded amidships and 30 to either side. The ray starts at height 50 and is 53
    // long, so it ends at -3: whatever rises above that under the keel fails the test.
    for (int berth = 0; berth < 5; ++berth) {
      for (const float along : {-30.0f, 0.0f, 30.0f}) {
        const Vec3 keel = Marker("Start_Player") + Player::GetPortShipPos(berth) + kRight * along;
        EXPECT_FALSE(Soundings::Below(WithY(keel, 50), 53)) << "berth " << berth;
      }
    }
  }
};

TEST_F(AreaTest, AnIslandIsTheSameOnEveryVisitAndHasNoTrianglesAtSea) {
  Visit("Mission", 300);
  // A copy, because the next visit destroys this island. Area 301 comes between the two visits to
  // 300 so that the island really is built anew from another state.
  const std::vector<Vec3> first = Island().vertices;
  Visit("Mission", 301);
  EXPECT_NE(Island().vertices, first);
  Visit("Mission", 300);
  ASSERT_EQ(Island().vertices, first);

  // The indices belong to the third island but are looked up in the vertices of the first, which
  // is sound only because the two were just asserted equal.
  const std::vector<int>& corners = Island().triangles;
  ASSERT_FALSE(corners.empty());
  for (size_t i = 0; i < corners.size(); i += 3)
    ASSERT_GT(std::max({first[corners[i]].y, first[corners[i + 1]].y, first[corners[i + 2]].y}), 0.1f);
}

TEST_F(AreaTest, TheLowestQualityHalvesTheGridAndDunesCoverAllOfIt) {
  SetQuality(0);
  Visit("Town", 101);
  EXPECT_EQ(Island().segmentX, 24);
  EXPECT_EQ(Island().segmentZ, 18);
  Island().waves = true;
  Island().Init();
  // With waves set no cell is left out: 24 by 18 cells of two triangles each make 864.
  EXPECT_EQ(Island().mesh->TriangleCount(), 24 * 18 * 2);
}

TEST_F(AreaTest, SpotsAtSeaHaveLandAndStartEveryoneInOpenWater) {
  SetQuality(0);
  for (int area = 200; area < 240; ++area) {
    SCOPED_TRACE(area);
    Visit("Mission", area);
    EXPECT_GT(Island().object->Require<Renderer>().WorldBounds().max.y, 5);
    EXPECT_TRUE(IsOpenWater(Marker("Start_Player"), 99));
    EXPECT_TRUE(IsOpenWater(Marker("Start_Enemy"), 299));
    EXPECT_LE(Distance(Marker("Start_Player"), Marker("Start_Enemy")), 500);
    // From height 300 the ray is 300 long and ends at height 0, so land below the surface is
    // allowed under the cargo.
    EXPECT_FALSE(Soundings::Below(WithY(Marker("Start_Cargo"), 300), 300)) << "the cargo lies ashore";
  }
}

TEST_F(AreaTest, ReefsComeAfterTheTenthDay) {
  Player::day = 10;
  Visit("Mission", 204);
  EXPECT_TRUE(Scene::FindComponents<Reef>().empty());
  Player::day = 11;
  Visit("Mission", 204);
  EXPECT_EQ(Scene::FindComponents<Reef>().size(), 4u);
}

TEST_F(AreaTest, WithoutOpenWaterNoReefIsPutOnThePlayer) {
  // The slab lies at depth 60 under all the water around, so no spot counts as open. The search
  // has to give up with an error and place nothing, rather than fall back on the player's own
  // position.
  Build(R"(<Object pos="0 -60 0"><BoxCollider size="20000 1 20000"/></Object>)");
  Player::day = 11;
  Visit("Mission", 204);
  EXPECT_TRUE(TakeError("Trafiony w wyspe"));
  EXPECT_TRUE(Scene::FindComponents<Reef>().empty());
}

TEST_F(AreaTest, TheSearchForTheEnemysStartEndsThoughHeCannotBeNear) {
  // Piles too close for his fleet, over all the water within reach of the player.
  Build(R"(<Object><Repeat count="121" as="i" from="0">
             <Object pos="{(i % 11 - 5) * 350} -60 {(floor(i / 11) - 5) * 350}"><BoxCollider/></Object>
           </Repeat></Object>)");
  // The piles run from -1750 to 1750 in steps of 350. The middle of four piles is about 247 from
  // each, enough for the 99 asked for the player's start but not for the 299 of the enemy's. His
  // search must therefore widen past 500 and still come to an end.
  Visit("Mission", 204);
  EXPECT_GT(Distance(Marker("Start_Player"), Marker("Start_Enemy")), 500);
}

TEST_F(AreaTest, TownsHaveBerthsAndAreAttackedFromBeyondTheFort) {
  for (int area = 101; area <= 112; ++area) {
    SCOPED_TRACE(area);
    // Gives quality 0, 0.5 or 1 in turn: area 101 leaves 2 and gets 1, area 102 leaves 0 and gets
    // 0.
    SetQuality(float(area % 3) / 2);
    const Object& port = Visit("Town", area);
    ExpectBerthsAfloat();
    EXPECT_GT(Marker("Start_Enemy").z, port.Children().back()->Position().z);
    EXPECT_GT(Marker("Start_Player_AttackBase").z, Marker("Start_Enemy").z);
    EXPECT_TRUE(IsOpenWater(Marker("Start_Player_AttackBase"), 149));
  }
}

TEST_F(AreaTest, BasesHaveBerthsAndLevelGroundForEveryBuilding) {
  for (int area = 0; area < 15; ++area) {
    SCOPED_TRACE(area);
    SetQuality(float(area % 2));
    Object& base = Visit("base", area);
    ExpectBerthsAfloat();
    EXPECT_TRUE(IsOpenWater(Marker("Start_Player_AttackBase"), 99));
    // Without this the rays below would hit the buildings on the sites instead of the ground that
    // carries them.
    for (Collider* collider : base.Find("Sites")->GetAllInChildren<Collider>()) collider->Enable(false);
    for (int kind = 0; kind < kBuildingKinds; ++kind) {
      const Object* site = base.Find("Sites/" + EnumName(eBuilding(kind)));
      const auto ground = Soundings::Below(WithY(site->Position(), 100), 100);
      ASSERT_TRUE(ground) << site->name;
      EXPECT_NEAR(ground->point.y, site->Position().y, 2) << site->name;
    }
  }
}

TEST_F(AreaTest, EveryMarkerOfTheFixedMapsLiesInOpenWater) {
  for (const char* map :
       {"267", "260", "Multiplayer_0", "Multiplayer_1", "Multiplayer_2", "Multiplayer_3", "Multiplayer_4",
        "Multiplayer_5", "Multiplayer_6", "Multiplayer_10", "Multiplayer_11", "Multiplayer_12"}) {
    for (const Object* marker : Visit(map, 500).Subtree()) {
      // What is left after this are the markers for ships; the island and the area's own tags may
      // well lie on land.
      if (marker->tag.empty() || marker->tag == "Island" || marker->tag.starts_with("Area_")) continue;
      EXPECT_TRUE(IsOpenWater(marker->Position(), 25)) << map << ": " << marker->name;
    }
  }
}

TEST_F(AreaTest, RacesLeadForwardThroughEachGateOverOpenWater) {
  for (const char* map : {"Multiplayer_10", "Multiplayer_11", "Multiplayer_12"}) {
    Object& course = Visit(map, 500);
    Vec3 from = course.FindDescendant("Start_netPlayer1")->Position();
    for (const Object* gate : course.Find("MultiplayerRacingData")->Require<MultiplayerRacingData>().checkpoints) {
      const Vec3 span = gate->Child(0)->Position() - gate->Position(), middle = gate->Position() + span / 2.0f;
      const Vec3 leg = middle - from;
      // The sign of this cross product tells on which side the gate's second post lies. For a leg
      // of (0, 100) in x and z and a span of (-50, 0) it is 0 * 0 - 100 * -50 = 5000, so the gate
      // is passed forward; posts swapped or a leg led backward would make it negative.
      EXPECT_GT(leg.x * span.z - leg.z * span.x, 0) << map << ": " << gate->name;
      EXPECT_FALSE(Soundings::Landfall(from, middle, 25, Length(leg))) << map << ": " << gate->name;
      from = middle;
    }
  }
}

TEST_F(AreaTest, TheMarkersOfAPortAttackKeepClearOfTheTownAndItsFort) {
  // Spawned apart from Visit, so the one set of markers outlives each town and is tried against
  // all eight.
  Object* markers = Templates::Spawn("Area/Area_MultiplayerPort_0");
  for (int area = 101; area <= 108; ++area) {
    Visit("Town", area);
    for (const Object* marker : markers->Subtree()) {
      if (marker->tag.empty() || marker->tag.starts_with("Area_")) continue;
      EXPECT_FALSE(Soundings::Below(WithY(marker->Position(), 100), 103)) << area << ": " << marker->name;
    }
  }
}

TEST_F(AreaTest, ACrateIsWashedUpOnTheShoreIfThereIsOne) {
  const Vec3 middle{10, 0, 20};
  // No area has been built yet, so there is no shore to find and the point comes back unchanged.
  EXPECT_EQ(Location_GenerateBase::GetCrateRandomPointAround(middle), middle);
  Visit("Mission", 300);
  const Vec3 crate = Location_GenerateBase::GetCrateRandomPointAround(middle);
  EXPECT_NE(crate, middle);
  EXPECT_EQ(crate.y, 0);
  EXPECT_FALSE(IsOpenWater(crate, 5));
}
