/*
 * Tests the chart of the career: which places it offers for jobs and missions, what its windows
 * and labels say, and how ships and places are named. The questions that need only data run on a
 * small chart with a few added places, while those about labels, centring and scene changes use
 * the real map in the sea scene. Both work on the static state of Player and Map. Several tests
 * change that state step by step, so their checks depend on the ones before.
 */
#include "world/map/Map.h"

#include "engine/render/Renderer.h"
#include "engine/render/Text.h"
#include "missions/jobs/Job.h"
#include "state/CareerTest.h"
#include "state/story/GameDate.h"
#include "ui/settings/MUI_data.h"
#include "world/map/DescriptionWindow.h"
#include "world/map/PlaceDescription.h"
#include "world/map/ShipsList.h"
#include "world/names/LocationNameGenerator.h"
#include "world/names/NameGenerator.h"
#include "world/palms/Climate.h"

namespace {

using Ids = std::vector<int>;
using Offers = DescriptionWindow::Offers;

// A chart of few places, to which each test adds its own with AddPlace before it asks the Map.
class SmallChart : public CareerTest {
protected:
  // The area must be on the chart: GetLocation gives null for one that is not, and the result is
  // dereferenced here.
  static Location& Place(int area) { return *Map::GetLocation(area); }
};

/// The real screen and places, in the real scene.
class WorldMap : public EngineTest {
protected:
  // The player and his ships are put in area 101 before the scene loads, so that the map starts
  // with the fleet in one known place.
  WorldMap() {
    Player::Init();
    Player::task = eTask::endWIC;
    for (const ManifestPtr& ship : Player::manifest) ship->area = 101;
    Player::area = 101;
    Scene::Load("sea");
    RunFrames(12);
  }

  // Closes and reopens the chart so that it is filled again from the current state of Player. The
  // frame in between lets the closing take effect; after the opening no frame is run, so a test
  // that needs the chart to settle must run some itself.
  void Open() {
    Map::instance->object->SetActive(false);
    RunFrames();
    Map::instance->object->SetActive(true);
  }

  // Matches by the start of the text, because a label may carry further lines below the name.
  static int CountLabels(std::string_view start) {
    return int(std::ranges::count_if(Map::instance->object->GetAllInChildren<Text>(),
                                     [&](const Text* label) { return label->text.starts_with(start); }));
  }
};

TEST_F(WorldMap, PalmsGrowAsFarNorthAsTheCarolinas) {
  Build("<Object><Climate/></Object>");
  for (const auto& [area, northern] : {std::pair{101, false}, {153, false}, {158, true}, {196, true}}) {
    Player::area = area;
    EXPECT_EQ(Climate::IsNorthern(), northern) << area;

    // A town is built with its own trees alone: palms are marked 1, and maples 2.
    Object& town = *Build(R"(
      <Object><MergeMesh/><Object><Renderer mesh="palm 1" material="land/town, land/flora"/></Object></Object>)");
    town.Send("MergeMeshNow");
    const Mesh& merged = *town.Require<Renderer>().mesh;
    // The second submesh holds the flora, the second of the two materials, and uv2.x tells the
    // kind of tree. A set with a single value proves that no corner of the other kind is left: the
    // mesh is a palm, yet in the north all its corners must say maple.
    std::set<float> trees;
    for (const int corner : merged.submeshes.at(1)) trees.insert(merged.uv2[size_t(corner)].x);
    EXPECT_EQ(trees, std::set<float>{northern ? 2.0f : 1.0f}) << area;
  }
}

TEST_F(SmallChart, SpotsBetweenTwoPlacesLieInsideTheirCircle) {
  AddPlace(301, eLoc::mission, eParty::player, {2, 2, 0});
  // Only a tenth of a unit nearer than 301, which is enough: the edge of the circle falls between
  // them, so 302 is offered and 301 is not.
  AddPlace(302, eLoc::mission, eParty::player, {2, 1.9f, 0});
  EXPECT_EQ(Map::GetFreeMissionLocationBetween(101, 120), (Ids{300, 302}));
  // The third argument leaves one spot out of the answer, such as one that is already in use.
  EXPECT_EQ(Map::GetFreeMissionLocationBetween(101, 120, 300), Ids{302});
  EXPECT_EQ(Map::GetFreeMissionLocationBetween(101, 999), Ids{});

  AddPlace(1003, eLoc::town, eParty::smugglers, {50, 0, 0});
  AddPlace(139, eLoc::town, eParty::portugal, {51, 0, 0});
  // This pair of towns has spots 420 and 421, and the next line shows that they are found with the
  // towns named the other way round as well.
  EXPECT_EQ(Map::GetFreeMissionLocationBetween(139, 1003), (Ids{420, 421}));
  EXPECT_EQ(Map::GetFreeMissionLocationBetween(1003, 139, 421), Ids{420});
}

TEST_F(SmallChart, JobsPreferNearTownsAndFallBackToFarOnes) {
  AddPlace(130, eLoc::town, eParty::french, {20, 0, 0});
  MoveFleetTo(101);
  EXPECT_EQ(Map::GetJobTown(101), 120);
  Player::AddReputation(-100, eParty::british);
  // With the British standing ruined, 120 is no longer offered and the far French town at 130
  // takes its place. Once the French are hostile too, the answer is the town that was asked from,
  // together with an error, while GetJobProtectTown answers -1.
  EXPECT_EQ(Map::GetJobTown(101), 130);
  Player::AddReputation(-100, eParty::french);
  EXPECT_EQ(Map::GetJobTown(101), 101);
  EXPECT_TRUE(TakeError("Town not found"));
  EXPECT_EQ(Map::GetJobProtectTown(101), -1);
}

TEST_F(SmallChart, TheNearestPortWinsByLessThanAMapUnit) {
  AddPlace(130, eLoc::town, eParty::french, {2, 0.9f, 0});
  AddPlace(131, eLoc::town, eParty::french, {2, 0.3f, 0});
  for (const int town : {130, 131}) Place(town).Show();
  // The two towns are 0.6 of a unit apart, so distances cut to whole units could come out equal
  // and let the order of the list decide.
  MoveFleetTo(kSpotBetween);
  EXPECT_EQ(Map::FindNearestAvailableTownOrBaseToPlayerPosition()->area, 131);
}

TEST_F(SmallChart, AVoyageIsDescribedInDaysAndHours) {
  // A part that is zero is left out and one of anything is singular: 49 is 2 * 24 + 1, hence "2
  // days 1 hour", and 24 is just "1 day".
  for (const auto& [hours, text] : std::map<int, std::string>{
           {0, ""}, {3, "3 hours"}, {24, "1 day"}, {30, "1 day 6 hours"}, {49, "2 days 1 hour"}}) {
    EXPECT_EQ(PlaceDescription::Duration(hours), text);
  }
  Player::hour = 20;
  MUI_data::Set(eCheck::sailOptimal, true);
  // From 20 o'clock, 50 hours end at 22 o'clock two days later. With sailOptimal set this still
  // does not count as an arrival at night.
  EXPECT_FALSE(PlaceDescription::EndsAtNight(50));
  EXPECT_TRUE(Str::Contains(PlaceDescription::Of(Place(120), 20), "13 hours"));
  EXPECT_TRUE(Str::Contains(PlaceDescription::Of(Place(120), 250), "+7"));
  EXPECT_TRUE(Str::Contains(PlaceDescription::Of(Place(120), 900), "+8"));
  EXPECT_FALSE(Str::Contains(PlaceDescription::Of(Place(120), 0), "miles"));

  Place(120).PrepareDescription();
  const std::string once = Place(120).description;
  // Preparing must replace the text and not add to it, since it may be done more than once for the
  // same place.
  Place(120).PrepareDescription();
  EXPECT_EQ(Place(120).description, once);
}

TEST_F(SmallChart, TheFeeIsNamedWhereverHeMayPutIn) {
  MoveFleetTo(101);
  Player::AddShip(1701)->area = 101;
  Player::AddReputation(-10, eParty::spain);
  const auto namesFee = [](int area) { return Str::Contains(PlaceDescription::Of(Place(area), 20), "Port fee"); };
  EXPECT_TRUE(namesFee(120));
  // An attack takes the fee out of the description of the town he is in, and victory brings it
  // back, so both flags have to be looked at.
  Player::attackTown = true;
  EXPECT_FALSE(namesFee(101)) << "He fights his way in.";
  Player::attackTownVictory = true;
  EXPECT_TRUE(namesFee(101));
  Player::AddReputation(-100, Place(120).party);
  EXPECT_FALSE(namesFee(120)) << "The port is closed to him.";
}

TEST_F(SmallChart, AShipThatLacksHandsToSailIsNamedBeforeHeLeavesHer) {
  MoveFleetTo(101);
  const ManifestPtr consort = Player::AddShip(304);
  const auto isNamed = [&] { return Str::Contains(PlaceDescription::LeftBehind(), consort->myName); };
  EXPECT_FALSE(isNamed());
  consort->crew = 2;
  // The shortage is followed by CheckCrew before the chart is asked. An order to stay then takes
  // her off the list, because she is left by choice and not for want of hands.
  consort->CheckCrew();
  EXPECT_TRUE(isNamed());
  consort->Order(false);
  EXPECT_FALSE(isNamed()) << "He has told her to stay.";
}

TEST_F(SmallChart, TheButtonsFollowTheSituation) {
  MoveFleetTo(101);
  // The whole set of offers is compared, so a button that appears unasked fails the test as surely
  // as one that is absent. Each step keeps the state of the last: the ship left in 120 explains
  // switchToTown, and the job to attack that town replaces it with attack.
  const auto offers = [] { return DescriptionWindow::OffersFor(Place(120)); };
  EXPECT_EQ(offers(), (Offers{.sail = true}));
  EXPECT_EQ(DescriptionWindow::OffersFor(Place(101)), Offers{});
  Player::task = eTask::level2;
  EXPECT_EQ(offers(), (Offers{.sail = true, .attackDenied = true}));
  Player::homeParty = eParty::british;
  EXPECT_EQ(offers(), (Offers{.sail = true}));

  Player::AddShip(304)->area = 120;
  EXPECT_EQ(offers(), (Offers{.sail = true, .switchToTown = true}));
  Player::job.type = eJob::attackTown;
  Player::job.area = 120;
  EXPECT_EQ(offers(), (Offers{.sail = true, .attack = true}));

  Player::job.Clear();
  Player::AddShip(304)->area = 1;
  EXPECT_EQ(DescriptionWindow::OffersFor(Place(1)), (Offers{.sail = true})) << "The pirates have her.";
}

TEST_F(SmallChart, TheFleetIsListedFromHereThenByArea) {
  MoveFleetTo(101);
  // Added out of order on purpose. Where the fleet lies comes first and the rest ascend by number,
  // which puts the independent ships, at -100, ahead of area 1.
  for (const int area : {120, 1, Player::areaShipOnIndependentMission, 101}) Player::AddShip(304)->area = area;
  Ids groups;
  for (const ShipsListPort& port : ShipsList::PrepareShipsList()) groups.push_back(port.area);
  EXPECT_EQ(groups, (Ids{101, -100, 1, 120}));
  // The ship that was moved to 101 and the one added there share a group.
  EXPECT_EQ(ShipsList::PrepareShipsList().front().ships.size(), 2u);
}

TEST_F(WorldMap, LockedSectionsStayLockedAfterAnExtraBase) {
  Open();
  Player::AddExtraBaseReward(108, false);
  EXPECT_EQ(Map::GetLocation(108)->type, eLoc::isBase);
  EXPECT_EQ(Map::GetLocation(108)->GetParty(), eParty::player);
  EXPECT_FALSE(Map::GetLocation(106)->IsPresent());
  // The player's day itself is the counter, so the town is asked for on nine different days; a job
  // must not lead into the sections still locked, even though 108 beyond them is now his.
  for (Player::day = 0; Player::day < 9; ++Player::day) EXPECT_LE(Map::GetJobTown(101), 103);
}

TEST_F(WorldMap, FillingTwiceLeavesOneLabel) {
  Open();
  // Fills the labels a second time on the open chart, which must replace the first set.
  Map::instance->OnPrepareScreenshot();
  EXPECT_EQ(CountLabels("Maracaibo"), 1);
  EXPECT_EQ(CountLabels("Cartagena"), 0);
  Player::maxMap = 1;
  Open();
  EXPECT_EQ(CountLabels("Cartagena\n••••"), 1);
  EXPECT_EQ(CountLabels("Bonaire"), 0) << "a premium town";
  EXPECT_EQ(CountLabels("Las Aves"), 0) << "a hidden port";
}

TEST_F(WorldMap, OpensOnTheHuntThatHidesAPlacePaidForBefore) {
  const Ids spots = Map::GetFreeMissionLocationAround(Player::area, 160);
  ASSERT_GT(spots.size(), 1);
  Map::instance->object->SetActive(false);
  RunFrames();
  // Asked for while the chart is closed, so it waits for the opening. The hunt is taken after it
  // and must win.
  Map::CenterOnLocationAfterOpen(Map::GetLocation(spots.front()), false);
  Job hunt;
  hunt.type = eJob::captureShip;
  hunt.area = spots.back();
  Player::job.Take(hunt);
  Map::instance->object->SetActive(true);
  RunFrames(3);
  // The chart moves under a fixed centre at the origin, so a place's distance from the origin
  // tells how far off centre it is.
  const auto offCentre = [](int area) { return Length(Vec2(Map::GetLocation(area)->object->Position())); };
  EXPECT_LT(offCentre(spots.back()), offCentre(spots.front()));
}

TEST_F(WorldMap, NothingCoversTheLinesOfAJob) {
  Player::maxMap = 3;
  struct Errand {
    eJob kind;
    int goal, from = 101;
  };
  for (const auto& [kind, goal, from] : {Errand{eJob::captureShip, 260},
                                         {eJob::captureShip, 241},
                                         {eJob::captureShip, 233, 118},
                                         {eJob::passenger, 121},
                                         {eJob::passenger, 127}}) {
    Player::area = from;
    for (const ManifestPtr& ship : Player::manifest) ship->area = from;
    Job job;
    job.type = kind;
    job.area = goal;
    Player::job.Take(job);
    // A hunt needs its mission generated as well as the job taken, so that the chart has the ship
    // to tell about.
    if (kind == eJob::captureShip) Player::GenerateCaptureShipMission(goal);
    Open();
    std::vector<Bounds> notes, labels;
    for (const Renderer* note : Map::instance->object->GetAllInChildren<Renderer>()) {
      const std::string path = note->object->Parent()->name + "/" + note->object->name;
      if (path != "Notes/Label" && path != "Notes/Goods" && path != "Sheet/Fleet") continue;
      const Bounds box = note->WorldBounds();
      // Flattened to one depth, because notes lying at different heights above the sheet would not
      // intersect as boxes although one hides the other on the screen.
      notes.push_back({WithZ(box.min, 0), WithZ(box.max, 0)});
      if (path == "Notes/Label") labels.push_back(notes.back());
    }
    // Guards against a pass with nothing compared, should the objects be named otherwise.
    ASSERT_GT(labels.size(), 10);
    for (const Bounds& label : labels) {
      // Each label is itself among the notes and meets its own box, so a count of 1 means that
      // nothing else touches it.
      EXPECT_EQ(std::ranges::count_if(notes, [&](const Bounds& o) { return o.Intersects(label); }), 1) << goal;
    }
  }
}

TEST_F(WorldMap, TownsChangeHandsWithTheYears) {
  EXPECT_EQ(Map::GetLocation(195)->party, eParty::british);
  Player::day = 9 * 360;
  // The date has to be worked out again after the day was set by hand to 3240, and the chart
  // reopened, before the new owner shows.
  GameDate::Init();
  Open();
  EXPECT_EQ(Map::GetLocation(195)->party, eParty::usa);
}

TEST_F(WorldMap, AShipComingHomeToNowhereIsStillDescribed) {
  const ManifestPtr ship = Player::AddShip(304);
  Player::shipsOnIndependentMission.push_back({.shipUID = ship->uid, .returnDay = 5, .returnToArea = 99});
  // Thins out the list of places so that the port of return cannot be relied on; the window must
  // still name the ship.
  std::erase_if(Map::locations, [](const Location* place) { return place->In(0); });
  Map::instance->descriptionWindow->ShowShipOnIndependentMissionDescription(*ship);
  EXPECT_TRUE(Str::Contains(Map::instance->descriptionWindow->locationName->text, ship->myName));
}

TEST_F(WorldMap, PlacesOutliveTheSceneForTheMultiplayerShop) {
  const int miles = Map::GetDistanceInMiles(101, 102);
  Map::StartMulti();
  Scene::Load("Shoreline");
  RunFrames(2);
  // The scene with the map is gone by now, so the distance comes from places that StartMulti kept.
  // BackFromMulti lets go of them, after which 101 is no longer found.
  EXPECT_EQ(Map::GetDistanceInMiles(101, 102), miles);
  Map::BackFromMulti(eBackFromMulti::BackFromSessionMenu);
  EXPECT_EQ(Map::GetLocation(101), nullptr);
}

TEST(Names, SpotsKeepTheirs) {
  EXPECT_EQ(LocationNameGenerator::Get(200), "Marlin Beach");
  EXPECT_EQ(LocationNameGenerator::Get(234), "Marlin Retreat");
}

TEST(Names, BadShipNamePatternsAreSkipped) {
  std::string many = "@0";
  for (int i = 0; i < 600; ++i) many += " 0+0";
  // The numbers after "@0" are patterns that join the lists by index: "0+1" draws from list 0 and
  // then list 1, giving "Sea Wolf". Text before the first "@", carriage returns and trailing
  // blanks do not count. In the third case "x", "0+", 7 and -1 are no usable patterns, and "0+2"
  // names a list without the empty line that ends the others, which leaves "1" and so "Wolf". With
  // no usable pattern the name is empty, and hundreds of patterns on one line are still read.
  for (const auto& [text, name] :
       std::map<std::string, std::string>{{"", ""},
                                          {"preamble@0 0+1\r\nSea \r\n\r\n@1 1+1\nWolf\n\n", "Sea Wolf"},
                                          {"@0 x 0+ 7 -1 0+2 1\nSea\n\n@1\nWolf\n\n@2\nLost\n", "Wolf"},
                                          {"@0 1\nSea\n\n@1\n", ""},
                                          {many + "\nHo\n\n@1\n\n", "Ho Ho"}}) {
    EXPECT_EQ(NameGenerator(text).Draw(), name) << text;
  }
}

TEST_F(SmallChart, TheFreeTownNumbersAreLogged) {
  std::vector<std::string> printed;
  // Collects the log while it is in scope. The first line gives the count and one line for each
  // number follows, so the count must be one less than the lines printed.
  const Log::Listener listener([&](Log::Level, std::string_view line) { printed.emplace_back(line); });
  Map::PrintFreeTowns();
  ASSERT_GT(printed.size(), 1u);
  EXPECT_EQ(printed.front(), fmt::format("free towns {}", printed.size() - 1));
  EXPECT_EQ(std::ranges::count(printed, "101"), 0);
  EXPECT_EQ(printed.back(), "199");
}

}  // namespace
