/*
 * Sails the open world and checks what the player meets there: ports and flags, strangers,
 * castaways, palms, the edge of the chart and the behaviour of his consorts. SetOutFrom loads the
 * sea around a port; from then on CameraMovement::worldOffset says where that port lies, and
 * moving it shifts the world under the fleet. Many events wait on timers, so the tests run or set
 * the clock forward before they look. The shore grid and the treasure puzzles are tested at the
 * end without a voyage.
 */
#include "engine/render/Renderer.h"
#include "engine/render/Text.h"
#include "engine/render/Texture.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ai/ShipAI.h"
#include "ships/eAI.h"
#include "ships/flags/Flag.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "support/EngineTest.h"
#include "ui/hints/Message.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundManager.h"
#include "ui/sound/SoundPack.h"
#include "world/chart/ChartProjection.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/openworld/OpenWorldEncounters.h"
#include "world/openworld/OpenWorldGenerator.h"
#include "world/openworld/ShoreGenerator.h"
#include "world/openworld/Shoreline.h"
#include "world/palms/PalmGenerator.h"
#include "world/palms/PalmGenerator_noshadow.h"
#include "world/treasure/TreasurePuzzle.h"
#include "world/weather/Weather.h"

namespace {

// A career with the whole chart open to it, in which each test picks the port of departure.
class OpenSea : public EngineTest {
protected:
  OpenSea() {
    Player::Init();
    Player::task = eTask::endWIC;
    Player::maxMap = 12;
  }

  // The ships' area, the player's area and the openWorld flag are what the scene is built from, so
  // they are set before it loads. It may be called again within a test to start over from another
  // port.
  void SetOutFrom(int area) {
    for (const ManifestPtr& ship : Player::manifest) ship->area = area;
    Player::area = area;
    Player::openWorld = true;
    Scene::Load("sea");
    RunFrames(15);
  }

  /// As if the fleet had sailed there.
  void GoTo(const Location& place, float milesNorth = 0) {
    // Nothing sails: the world is shifted until the place lies at the origin. The offset is the
    // way from the place back to the home port, turned from chart units into metres, with chart y
    // becoming z. For the home port itself that way is zero, so with 5 miles north the offset is
    // only (0, 0, -metresNorth) and the fleet finds itself to the north of the port.
    const OpenWorldGenerator& world = *OpenWorldGenerator::instance;
    const float metresPerUnit = world.shoreSize / world.mapSize / ChartProjection::kTextureUnits;
    const Vec2 back = (Map::GetLocation(Player::area)->ChartPos() - place.ChartPos()) * metresPerUnit;
    const float metresNorth = milesNorth / ChartProjection::mileMul * metresPerUnit;
    CameraMovement::worldOffset = {back.x, 0, back.y - metresNorth};
    RunFrames(2);
  }

  // The first ship that is not the player's, or null while he is alone. A consort whose party a
  // test has changed counts as a stranger too.
  static Ship* Stranger() {
    for (Ship* ship : Scene::FindComponents<Ship>()) {
      if (ship->party != eParty::player) return ship;
    }
    return nullptr;
  }
};

TEST_F(OpenSea, TheFleetStartsAfloatInSightOfItsPort) {
  for (const int port : {0, 101, 134, 159, 167, 190}) {
    SetOutFrom(port);
    const Vec3 ship = ShipControl::GetShip()->object->Position();
    EXPECT_FALSE(OpenWorldGenerator::IsPointOnIsland(ship)) << port;
    // The offset is the position of the home port, so land must be found there while the ship
    // beside it floats.
    EXPECT_TRUE(OpenWorldGenerator::IsPointOnIsland(CameraMovement::worldOffset)) << port;
    EXPECT_LT(Distance(ship, CameraMovement::worldOffset), 700) << port;
  }
}

TEST_F(OpenSea, ATownFliesItsOwnersFlag) {
  SetOutFrom(101);
  for (const int town : {103, 101}) {
    const Location& place = *Map::GetLocation(town);
    GoTo(place);
    std::vector<Flag*> flags = Scene::FindComponents<Flag>();
    // Ships carry flags as well; only those that stand for a town are compared.
    std::erase_if(flags, [](const Flag* flag) { return !flag->townOpenWorld; });
    ASSERT_FALSE(flags.empty());
    // Compared by name, since the flag has a material of its own and not the one that Party hands
    // out.
    EXPECT_EQ(flags.front()->object->Require<Renderer>().OwnMaterial()->name,
              Party::GetFlagMaterial(place.party)->name);
  }
}

TEST_F(OpenSea, TheLookoutCriesOnceForEachLandThatComesInSight) {
  MUI_data::Init();
  SetOutFrom(101);
  RunSeconds(11);
  SoundManager::Play(eSoundFX::none);
  const std::vector<SoundPack*> packs = SoundManager::instance->object->GetAllInChildren<SoundPack>();
  const SoundPack& cry = **std::ranges::find(packs, eSoundFX::land_ho, &SoundPack::type);
  // Tells whether moving to the place made the lookout cry. Game time stands still for three
  // seconds so that an earlier cry can run out, and real time then leaps by 60 while game time
  // stays as it is. A pack that rests right after the move has therefore just been played.
  const auto isHeard = [&](const Location& place, float milesOff) {
    Time::SetScale(0);
    RunSeconds(3);
    Time::SetScale(1);
    Time::Set(Time::Now(), Time::Real() + 60);  // He has called out whatever else is there, and drawn breath.
    GoTo(place, milesOff);
    return cry.IsResting();
  };
  const Location& home = *Map::GetLocation(101);
  const Location& island = *Map::GetLocation(203);
  EXPECT_FALSE(isHeard(home, 5));
  // The island at 8 miles is new and is cried; at 4 it is already known. At 45 it drops out of
  // sight, which is why the second round hears the cry again, and so does the home port at the
  // end.
  for (int voyage = 0; voyage < 2; ++voyage) {
    EXPECT_TRUE(isHeard(island, 8));
    EXPECT_FALSE(isHeard(island, 4));
    EXPECT_FALSE(isHeard(island, 45)) << "nothing but sea";
  }
  EXPECT_TRUE(isHeard(home, 5));
}

TEST_F(OpenSea, AHiddenPortPaysOnceAndAQuestsPortNever) {
  SetOutFrom(101);
  // Taken before both visits, so the sum at the end also proves that the quest's port paid
  // nothing.
  const int gold = Player::gold;
  GoTo(*Map::GetLocation(Map::areaPuertoMalditos));
  RunSeconds(3.5f);
  EXPECT_FALSE(Player::IsTownUncovered(Map::areaPuertoMalditos));
  GoTo(*Map::GetLocation(1000));
  // Twice as long as the first stay, which leaves time for a second payment to show if there were
  // one.
  RunSeconds(7);
  EXPECT_TRUE(Player::IsTownUncovered(1000));
  EXPECT_EQ(Player::gold, gold + 3000);
}

TEST_F(OpenSea, AMapFoundAtSeaNeverPointsAtTheIslandAlongside) {
  Player::maxMap = 0;
  SetOutFrom(101);
  // Chosen for a given town, so that there is a known island to lie beside before maps are drawn
  // at random.
  const int alongside = Map::SelectRandomTreasureIsland(102)->treasureIslandId;
  GoTo(*Map::FindTreasureIslandById(alongside));
  EXPECT_LT(Map::GetPlayerDistanceInMilesToTreasureIsland(alongside), 1);
  // The draw is random, so one good answer would prove little.
  for (int draw = 0; draw < 30; ++draw) {
    const PairTownTreasureIsland found = Map::SelectRandomTreasureIsland().value();
    EXPECT_NE(found.treasureIslandId, alongside);
    EXPECT_TRUE(Map::IsValidTreasureIsland(found.treasureIslandId, found.townId));
  }
}

TEST_F(OpenSea, AStrangerComesWithinTwoAndAHalfMinutes) {
  SetOutFrom(115);
  // Both clocks leap by 150 seconds, the two and a half minutes, and the stranger then has one
  // more second to appear.
  Time::Set(Time::Now() + 150, Time::Real() + 150);
  EXPECT_TRUE(RunUntil([] { return Stranger(); }, 1));
}

TEST_F(OpenSea, SoonerOrLaterAStrangerIsAGhostShip) {
  SetOutFrom(115);
  OpenWorldEncounters& encounters = *Scene::FindComponent<OpenWorldEncounters>();
  for (int sighting = 0; sighting < 30; ++sighting) {
    encounters.OtherShip(0);
    RunFrames(2);
    Ship* ship = Stranger();
    // A ghost ship is one without a crew. Any other is destroyed, and a frame run, so that the
    // next sighting is not mistaken for this one.
    if (ship && ship->manifest->crew == 0) return;
    if (ship) ship->object->Destroy();
    RunFrames();
  }
  FAIL() << "every ship had a crew";
}

TEST_F(OpenSea, WhoeverHuntsOrHasBeatenAShipHearsThatSheIsOutOfSight) {
  const ManifestPtr consort = Player::AddShip(304);
  consort->activeShip = true;
  consort->myName = "Ann";
  SetOutFrom(115);
  RunSeconds(3);
  OpenWorldEncounters& encounters = *Scene::FindComponent<OpenWorldEncounters>();
  enum Hunter { nobody, flagshipAfterVictory, flagship, both };
  for (const Hunter hunter : {nobody, flagshipAfterVictory, flagship, both}) {
    RunSeconds(9);  // He has read the last news.
    while (!Stranger()) {
      encounters.OtherShip(0);
      RunFrames(2);
    }
    Ship& stranger = *Stranger();
    const std::string name = stranger.manifest->myName;
    // One point of damage marks her as hunted by the flagship; with nobody after her the hull
    // stays whole.
    stranger.manifest->hull -= int(hunter != nobody);
    if (hunter == flagshipAfterVictory) stranger.HoistWhiteFlag();
    // The consort has the stranger as target in all four rounds, but only the order to attack
    // makes her a hunter whose name belongs in the news.
    consort->ship->aiShip->SetBehaviour(hunter == both ? eAI::attack : eAI::stay);
    consort->ship->aiShip->target = &stranger;
    // Far enough away for the next call of OtherShip to drop her. Her name was copied before,
    // since she and the reference to her are gone afterwards.
    stranger.object->SetPosition({1400, 0, 0});
    encounters.OtherShip(0);
    RunFrames();
    EXPECT_FALSE(Stranger());
    const std::string& line = Message::inst->text->text;
    EXPECT_EQ(line.empty(), hunter == nobody) << line;
    EXPECT_EQ(Str::Contains(line, name), hunter != nobody) << line;
    EXPECT_EQ(Str::Contains(line, consort->myName), hunter == both) << line;
    EXPECT_EQ(Str::Contains(line, "prize"), hunter == flagshipAfterVictory) << line;
  }
}

TEST_F(OpenSea, WhoeverRunsCastawaysDownIsTold) {
  SetOutFrom(115);
  // The boat is put right under the flagship. The Ref turns false once the boat is destroyed,
  // which is how the wait ends.
  const Ref<Object> boat = Templates::Spawn("FloatingBoat3", ShipControl::GetShip()->object->Position());
  EXPECT_TRUE(RunUntil([&] { return !boat; }, 1));
  EXPECT_TRUE(Message::inst->text->object->IsActiveSelf());
  EXPECT_TRUE(Str::Contains(Message::inst->text->text, "Run down")) << Message::inst->text->text;
}

TEST_F(OpenSea, WhoeverRunsAshoreAtATownIsToldThatSheIsAground) {
  SetOutFrom(103);
  RunSeconds(1);
  Ship& ship = *ShipControl::GetShip();
  // South of the port and heading north with a following wind and full sail, so she runs straight
  // up the shore.
  ship.object->SetPosition(CameraMovement::worldOffset + Vec3(0, 0, -230));
  ship.object->SetEulerAngles(kZero);
  ship.FullSail();
  Weather::windDir = kForward;
  EXPECT_TRUE(RunUntil([] { return Str::Contains(Message::inst->text->text, "Aground!"); }, 60));
}

TEST_F(OpenSea, NobodyIsInvitedToHeaveToUnderAnEnemysGuns) {
  SetOutFrom(115);
  const auto nearby = [] { return ShipControl::GetShip()->object->Position() + Vec3(0, 0, 120); };
  Templates::Spawn("FloatingBoat3", nearby());
  const auto isInvited = [] { return Str::Contains(Message::inst->text->text, "Men in the water"); };
  EXPECT_TRUE(RunUntil(isInvited, 10));
  const ManifestPtr enemy = Manifest::NewShip(304);
  enemy->SpawnShip(nearby() + Vec3(50, 0, 0), 0);
  // The party is changed after spawning; it is what makes her an enemy. She lies beside the boat,
  // so the invitation must give way although the castaways are still near.
  enemy->ship->party = eParty::pirate1;
  RunSeconds(6);
  EXPECT_FALSE(isInvited());
}

TEST_F(OpenSea, AShoreKeepsItsPalmsWhenTheWorldIsShifted) {
  const auto palmsNearPort = [] {
    // Each foot is stored relative to the grove, so it is turned into a place relative to the
    // port. That does not change when the world is shifted, which makes the two lists comparable.
    // Only the ring from 300 to 900 metres round the port is kept.
    const PalmGenerator& grove = *Scene::FindComponent<PalmGenerator>();
    std::vector<Vec3> feet;
    for (const Vec3& foot : grove.palmPos)
      feet.push_back(foot + grove.object->Position() - CameraMovement::worldOffset);
    std::erase_if(feet, [](Vec3 foot) { return Length(foot) > 900 || Length(foot) < 300; });
    return feet;
  };
  SetOutFrom(101);
  const std::vector<Vec3> before = palmsNearPort();
  ASSERT_GT(before.size(), 100u);
  CameraMovement::worldOffset += Vec3(353, 0, -17);
  RunFrames(40);  // they are planted a few rows at a time
  const std::vector<Vec3> after = palmsNearPort();
  const auto kept = std::ranges::count_if(before, [&](Vec3 foot) {
    return std::ranges::any_of(after, [&](Vec3 other) { return Distance(foot, other) < 0.1f; });
  });
  // Of 200 palms more than 196 must stand within a tenth of a metre of where they stood.
  EXPECT_GT(float(kept), 0.98f * float(before.size())) << "rounding may tip the odd one off a slope";
}

TEST_F(OpenSea, AnIslandLeftBehindTakesItsPalmsAlong) {
  SetOutFrom(0);
  GoTo(*Map::GetLocation(115));
  // Both the old port and the new have been built by now, so a grove left over from the first
  // would be found here.
  EXPECT_FALSE(Scene::FindComponent<PalmGenerator_noshadow>());
}

TEST_F(OpenSea, AStragglerIsSentToTheNearestPort) {
  Player::AddShip(304)->activeShip = true;
  SideQuestsManager::addExtraBaseAsReward = true;  // The chart shows only what he may choose.
  SetOutFrom(102);
  ASSERT_EQ(ShipControl::GetShips().size(), 2u);
  // Takes whichever of the two is not the flagship, without relying on their order in the list.
  const Ship& straggler = *ShipControl::GetShips()[ShipControl::GetShips()[0].get() == ShipControl::GetShip() ? 1 : 0];
  // Held apart from the ship, because the papers are still needed after she has left the sea.
  const ManifestPtr papers = straggler.manifest;
  RunSeconds(13);  // Until he has read that she has no orders.
  for (const eAI orders : {eAI::stay, eAI::follow, eAI::attack, eAI::escape}) {
    straggler.aiShip->SetBehaviour(orders);
    // A thousand metres is enough for a warning but not for parting. She is brought back after
    // each order and given six seconds, so that the next warning is a new one. The advice to wait
    // is for a ship that follows, as the others would not catch up.
    straggler.object->Move({0, 0, 1000});
    RunSeconds(6);
    const std::string& line = Part("Message/Text").Require<Text>().text;
    EXPECT_TRUE(Str::Contains(line, papers->myName));
    EXPECT_EQ(Str::Contains(line, "Wait"), orders == eAI::follow) << line;
    straggler.object->Move({0, 0, -1000});
    RunSeconds(6);
  }
  // Beyond this distance she leaves the fleet and is entered in the nearest port, here the one
  // they set out from.
  straggler.object->Move({0, 0, 2500});
  RunSeconds(6);
  EXPECT_FALSE(papers->activeShip);
  EXPECT_EQ(papers->area, 102);
  EXPECT_EQ(ShipControl::GetShips().size(), 1u);
}

TEST_F(OpenSea, ConsortsFollowRoundTheLandWhateverWaterTheyDraw) {
  constexpr int kShallow = 304, kDeep = 1251;
  for (const int type : {kShallow, kDeep}) Player::AddShip(type)->activeShip = true;
  SetOutFrom(103);
  const Ref<Ship> flagship = ShipControl::GetShip();
  // Held as Refs, so that a ship lost on the way shows as empty at the end instead of dangling.
  const std::vector<Ref<Ship>> fleet = ShipControl::GetShips();
  ASSERT_EQ(fleet.size(), 3u);
  for (const Ref<Ship>& ship : fleet) {
    if (ship != flagship) ship->aiShip->SetBehaviour(eAI::follow);
  }
  RunSeconds(10);
  const auto sailOn = [this] {
    // Whoever finds castaways on his way reads of them in a pause.
    if (Part("MessageBox").IsActive()) Part("MessageBox/ButtonClose").Send("Click");
    RunSeconds(1);
  };
  // Southward round the port, which lies between them by then.
  for (const Vec3& mark : {Vec3(-160, 0, -115), {-40, 0, -185}, {250, 0, -370}, {560, 0, -515}, {1100, 0, -560}}) {
    // Worked out anew at each step, since the offset may shift while the fleet is under way.
    const auto wayToGo = [&] { return mark + CameraMovement::worldOffset - flagship->object->Position(); };
    while (Length(WithY(wayToGo(), 0)) > 20) {
      // Six metres for each second sailed. The mark counts as reached within 20, which is more
      // than one step, so he cannot jump back and forth over it.
      flagship->object->Move(Normalize(WithY(wayToGo(), 0)) * 6.0f);
      sailOn();
    }
  }
  for (int seconds = 0; seconds < 30; ++seconds) sailOn();  // The big one comes up last.
  for (const Ref<Ship>& ship : fleet) {
    ASSERT_TRUE(ship);
    EXPECT_LT(Distance(ship->object->Position(), flagship->object->Position()), 500) << ship->manifest->typeID;
  }
}

TEST_F(OpenSea, AShipFindsHerLeaderOrHerEnemyPastTheLand) {
  Player::AddShip(1151)->activeShip = true;
  struct Case {
    int area;
    Vec3 leader, consort;
    float heading;
    eAI orders = eAI::follow;
  };
  // Each case puts land between the two ships and heads the consort so that the straight way is
  // barred. The last repeats the second with an enemy instead of a leader, so that following and
  // attacking are held to the same standard.
  for (const Case& at :
       {Case{137, {21, 0, 120}, {251, 0, 250}, 90},  // He lies astern of her, behind the shore.
        Case{190, {592, 0, 235}, {771, 0, 92}, 179}, Case{190, {592, 0, 235}, {771, 0, 92}, 179, eAI::attack}}) {
    SetOutFrom(at.area);
    Ship& flagship = *ShipControl::GetShip();
    const std::vector<Ref<Ship>> fleet = ShipControl::GetShips();
    Ship& consort = *fleet[fleet[0].get() == &flagship ? 1 : 0];
    RunSeconds(10);
    Weather::windDir = kRight;
    consort.aiShip->SetBehaviour(at.orders);
    if (at.orders == eAI::attack) consort.party = eParty::pirate1;  // And he is no leader, but her enemy.
    flagship.object->SetPosition(at.leader);
    consort.object->SetPosition(at.consort);
    consort.object->SetEulerAngles({0, at.heading, 0});
    RunSeconds(240);
    EXPECT_LT(Distance(consort.object->Position(), flagship.object->Position()), 200) << at.area;
  }
}

TEST_F(OpenSea, TheWindTurnsWhoeverLeavesTheChart) {
  SetOutFrom(139);
  // Puts the port 9000 metres to the west, which is the same as the fleet having sailed that far
  // east, off the chart.
  CameraMovement::worldOffset = {-9000, 0, 0};
  ASSERT_TRUE(RunUntil([] { return Part("MessageBox").IsActive(); }));
  Part("MessageBox/ButtonClose").Send("Click");
  RunSeconds(240);
  // The wind must end up pointing to negative x, back towards the port, and has four minutes to
  // turn.
  EXPECT_LT(Weather::windDir.x, -0.8f);
}

TEST_F(OpenSea, AShipShortOfHandsSailsOnWithHerFleet) {
  SetOutFrom(102);
  Manifest& papers = *ShipControl::GetShip()->manifest;
  papers.crew = 1;
  papers.CheckCrew();
  // At sea a want of hands must not take a ship out of the fleet as it could in port.
  EXPECT_TRUE(papers.activeShip);
}

TEST_F(OpenSea, AnEscortThatStrikesHerFlagFailsTheJob) {
  // The job is filled in before the scene loads, so that the ship to be escorted is there when the
  // voyage begins; she is the stranger found below.
  Player::job.type = eJob::escort;
  Player::job.area = 101;
  Player::job.ship = 304;
  Player::job.party = eParty::french;
  const float standing = Player::GetReputation(eParty::french);
  SetOutFrom(115);
  ASSERT_TRUE(RunUntil([] { return Stranger(); }));
  Stranger()->HoistWhiteFlag();
  RunSeconds(2.5f);
  EXPECT_FALSE(Player::job.Has());
  EXPECT_LT(Player::GetReputation(eParty::french), standing);
}

TEST_F(OpenSea, OnlyCellsThatRiseGetTriangles) {
  auto& shore = Build(R"(<Object><ShoreGenerator segments="2" scaleB="0"/><Renderer/><MeshCollider/></Object>)")
                    ->Require<ShoreGenerator>();
  // Without a height map there is nothing to raise. The maps that follow are a single texel, so
  // all cells rise or none does: 0.5 is still water, while 0.9 raises all 2 by 2 cells, and 4
  // cells of 2 triangles with 3 corners make 24.
  EXPECT_EQ(shore.GenerateGround(), 0);
  shore.hmapNoise = std::make_shared<Texture>(1, 1);
  shore.hmap = std::make_shared<Texture>(1, 1, Color(0.5f));
  EXPECT_EQ(shore.GenerateGround(), 0);
  shore.hmap = std::make_shared<Texture>(1, 1, Color(0.9f));
  EXPECT_EQ(shore.GenerateGround(), 24);
}

TEST_F(OpenSea, TheShorelineGridKnowsLandFromWater) {
  const ShorelineData grid = ShorelineData::Parse(Content::Read("Shoreline.bytes")).value();
  // Row 0 is the north pole and column 0 the meridian of Greenwich. For 19 north the row is 71 /
  // 180 of the height, and 71 west gives a negative column, which GetColor01 has to accept.
  const auto at = [&](float north, float east) {
    return grid.GetColor01(int(east / 360 * float(grid.GetDataSizeX())),
                           int((90 - north) / 180 * float(grid.GetDataSizeY())));
  };
  EXPECT_EQ(at(-5, -60), 1) << "the Amazon";
  EXPECT_EQ(at(19, -71), 1) << "Hispaniola";
  EXPECT_EQ(at(17, -71), 0);
  EXPECT_EQ(at(25, -40), 0);
  EXPECT_FALSE(ShorelineData::Parse("short"));
}

TEST(TreasurePuzzle, TheCluesAlwaysLeadToTheTreasure) {
  for (int seed = 0; seed < 300; ++seed) {
    Random::Seed(seed);
    const TreasurePuzzle puzzle(seed % 15);
    TreasurePuzzle::Cell sailor = puzzle.start;
    for (const TreasurePuzzle::Clue& clue : puzzle.clues) {
      const TreasurePuzzle::Cell dir = TreasurePuzzle::aDir[size_t(clue.direction)];
      // Walks as far as the clue's direction allows. The cell just ahead must then be what the
      // clue names, or a player who follows the words would stop elsewhere.
      sailor += dir * puzzle.MoveTime(sailor, dir);
      ASSERT_EQ(puzzle.At(sailor + dir), clue.stopsAt) << seed;
    }
    EXPECT_EQ(sailor, puzzle.end) << seed;
    // The same seed must give the same puzzle again, so it is set once more right before the
    // second one is made.
    Random::Seed(seed);
    EXPECT_EQ(TreasurePuzzle(seed % 15).ToString(), puzzle.ToString());
  }
}

TEST(TreasurePuzzle, GrowsWithTheNumberOfTheMap) {
  // The walks are the number of the map plus 2 until they stop at 13, and the size stops growing
  // at 20. No seed is set, so these figures must hold for any draw.
  for (const auto& [map, size, walks] : {std::array{0, 16, 2}, {1, 16, 3}, {7, 19, 9}, {10, 20, 12}, {40, 20, 13}}) {
    const TreasurePuzzle puzzle(map);
    EXPECT_EQ(puzzle.size, size);
    EXPECT_EQ(std::ssize(puzzle.clues), walks);
  }
}

}  // namespace
