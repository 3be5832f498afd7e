/*
 * Loads towns and checks that their houses, quays and moored ships come out as the area, size and
 * quality demand. Visit brings up a scene, Town() finds its generator, and the tests read the
 * children and meshes under the generator's roots. Some tests change the generator's fields and
 * run it again without a new visit. Player and Map are shared static state, so the harbour test
 * puts back what it changed.
 */
#include "LandTest.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "world/areas/Soundings.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/towns/HouseGenerator.h"
#include "world/towns/TownGenerator.h"

class TownTest : public LandTest {
protected:
  // Searches anew on each call and dereferences the result, so a town must have been visited
  // first.
  static TownGenerator& Town() { return *Scene::FindComponent<TownGenerator>(); }

  static int Count(const Object* container, std::string_view name) {
    return int(std::ranges::count(container->Children(), name, &Object::name));
  }
};

TEST_F(TownTest, IsTheSameOnEveryVisitAndLeavesLaterDrawsAlone) {
  Visit("Town", 101);
  // A copy, because the later visits build other meshes to compare with it.
  const std::vector<Vec3> first = MeshOf(Town().rootB).vertices;
  EXPECT_FALSE(first.empty());
  Visit("Town", 102);
  Visit("Town", 101);
  EXPECT_EQ(MeshOf(Town().rootB).vertices, first);

  // The stream's state is copied, so drawing once from both shows whether building a random town
  // has used up any shared numbers.
  RandomStream before = Random::State();
  Town().InitRandom();
  EXPECT_NE(MeshOf(Town().rootB).vertices, first);
  EXPECT_EQ(Random::State().Next(), before.Next());
}

TEST_F(TownTest, ShipsInTheHarbourAreOnlyScenery) {
  auto& place = Build(R"(<Object><Location area="101" type="town" size="capital"/></Object>)")->Require<Location>();
  // The map keeps a bare pointer to this test's location, which is why the list is cleared at the
  // end.
  Map::locations = {&place};
  for (const auto& [town, attacked] : {std::pair(101, false), {111, false}, {128, false}, {101, true}}) {
    SCOPED_TRACE(town);
    Player::attackTown = attacked;
    place.area = town;
    Visit("Town", town);
    int moored = 0;
    for (const Ship* ship : Scene::FindComponents<Ship>(true)) {
      ++moored;
      EXPECT_FALSE(ship->IsEnabled());
      // Probes 10 units ahead of and behind the ship's position, from a height of 60.
      for (const float along : {-10.0f, 10.0f})
        EXPECT_FALSE(Soundings::Below(WithY(ship->object->Position() + ship->object->Forward() * along, 60), 63))
            << "aground, or in somebody's way";
    }
    EXPECT_EQ(moored, attacked ? 0 : 4);
    EXPECT_TRUE(ShipsManager::GetShips().empty());
  }
  Player::attackTown = false;
  Map::locations.clear();
}

TEST_F(TownTest, GrowsWithItsSizeAndTheQuality) {
  // The terraces expected are quays times rows, so the capital needs 10 * 2 = 20. Two medium towns
  // differ by area: 5 quays with one row in 102, 4 with two in 101.
  struct Case {
    eLocSize size;
    int area;
    float quality;
    int quays, terraceRows, churches;
  };
  Visit("Town", 101);
  for (const Case& town : {Case{eLocSize::small, 101, 0, 3, 1, 0}, Case{eLocSize::med, 102, 0.5f, 5, 1, 1},
                           Case{eLocSize::med, 101, 0.5f, 4, 2, 1}, Case{eLocSize::big, 101, 0.2f, 4, 2, 1},
                           Case{eLocSize::capital, 101, 1, 10, 2, 1}}) {
    SCOPED_TRACE(EnumName(town.size));
    SetQuality(town.quality);
    Player::area = town.area;
    Town().size = town.size;
    // Size, area and quality must be set before Init, which builds the town from them.
    Town().Init();
    EXPECT_EQ(Count(Town().rootW, "Quay"), town.quays);
    EXPECT_EQ(Count(Town().rootW, "Terrace"), town.quays * town.terraceRows);
    EXPECT_EQ(Count(Town().rootB, "Church"), town.churches);
    EXPECT_LE(MeshOf(Town().rootB).submeshes.size(), 2u);  // Walls and plants.
  }
}

TEST_F(TownTest, AHouseHasOpeningsOnlyWhereTheyAreAskedFor) {
  Visit("Town", 101);
  // Each call clones a new house, so the list returned for an earlier one stays usable. Equal
  // floor limits leave no choice of height, and the seed is set last, once the fields it builds
  // from are in place.
  const auto build = [](int side, int storeys) -> const std::vector<Object*>& {
    auto& house = Town().block->Clone(kZero)->Require<HouseGenerator>();
    house.object->SetActive(true);
    house.side = side;
    house.scale = 1.3f;
    house.floorMin = house.floorMax = storeys;
    house.SetSeed(7);
    return house.root->Children();
  };

  const std::vector<Object*>& blind = build(0, 2);
  ASSERT_EQ(blind.size(), 3u);  // Two storeys and the roof.
  // That is 9.5 * 1.15 = 10.925: heights grow by less than the scale of 1.3 that moves the walls
  // outward.
  EXPECT_NEAR(blind.back()->Position().y, (3.5f + 2 * 3) * 1.15f, 0.001f);

  const std::vector<Object*>& cottage = build(HouseGenerator::kLeftSide, 0);
  ASSERT_EQ(cottage.size(), 4u);  // A door, two windows and the roof.
  // The door sits on the left wall at x = -4.55 and faces outward, and keeps its own size although
  // the house is scaled.
  EXPECT_NEAR(cottage[0]->Position().x, -3.5f * 1.3f, 0.001f);
  EXPECT_NEAR(cottage[0]->Forward().x, -1, 0.001f);
  EXPECT_NEAR(cottage[0]->WorldScale().x, 1, 0.001f);
}
