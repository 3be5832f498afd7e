/*
 * Covers what a captain can read in port: the guide, the treasure map, reports, the newspaper,
 * rumours and the hint markers. The first two tests call plain functions; the others change
 * Player, load the scene or open a window, and look for the text on the screen. Messages come one
 * at a time, so a test has to close each before it can expect the next.
 */
#include "MissionTest.h"
#include "missions/info/GuideTextItem.h"
#include "missions/info/Window_TreasureMap.h"
#include "state/fleet/Manifest.h"
#include "state/story/GameDate.h"
#include "ui/text/Trl.h"

namespace {

TEST_F(EngineTest, GuideKeysSpellTheTree) {
  // The digits after the underscore give the depth. The key g_ has none and is dropped, while
  // g_211 lacks its parent g_21 and is hung under g_2; both are reported with the depth of the
  // item before them.
  const auto root = GuideTextItem::LoadTextItems({"g_1", "g_11", "g_111", "g_12", "g_", "g_2", "g_211"});
  EXPECT_EQ(DebugLogItem(*root), "\n g_1\n  g_11\n   g_111\n  g_12\n g_2\n  g_211");
  EXPECT_TRUE(TakeError("Wrong child depth (1) - g_211"));
  EXPECT_TRUE(TakeError("Wrong child depth (2) - g_"));
  EXPECT_GT(GuideTextItem::LoadTextItems(Trl::GetGuide_order())->childs.size(), 3u);
}

TEST_F(EngineTest, TreasureBearingIsTheNearestPoint) {
  // Here y points north and x east. {0.3, 1} lies about 17 degrees off north, less than the 22.5
  // at which north-east begins.
  const std::pair<Vec3, const char*> bearings[] = {{{0, 1, 0}, "north"},       {{0.3f, 1, 0}, "north"},
                                                   {{1, 1, 0}, "north-east"},  {{-1, 0, 0}, "west"},
                                                   {{1, -1, 0}, "south-east"}, {{0, -1, 0}, "south"}};
  for (const auto& [island, name] : bearings) EXPECT_EQ(Window_TreasureMap::GetDirString(kZero, island), name);
}

TEST_F(MissionTest, TreasureMapLeadsToTheChart) {
  ASSERT_TRUE(Player::FoundNextTreasureMap());
  Part("TreasureMap").SetActive(true);
  EXPECT_TRUE(Says("tCurrentTreasureMap_Info"));
  ASSERT_TRUE(Shows("TreasureMap/Show"));
  Part("TreasureMap/Show").Send("Click");
  EXPECT_TRUE(WaitFor("Map", 1));
}

TEST_F(MissionTest, CaptainsReportsWaitForEachOther) {
  Player::independentMissionsReport = {"First report", "Second report"};
  Arrive(kTown);
  RunSeconds(3);
  EXPECT_TRUE(Acknowledge("First report"));
  EXPECT_TRUE(Acknowledge("Second report"));
}

TEST_F(MissionTest, CaptainsReportsLeaveAShipsNameUntranslated) {
  Arrive(kTown);
  const ManifestPtr ship = Player::AddShip(304);
  ship->myName = "tQuestYes";
  // The name must be a real text key, or the test would pass even if names were translated.
  ASSERT_TRUE(Trl::Has(ship->myName));
  Player::day = 5;
  // The ship is due back on day 5, which is today, so a single step brings it home with its
  // report.
  Player::shipsOnIndependentMission.push_back({.shipUID = ship->uid, .returnDay = 5, .returnToArea = kTown + 1});
  Player::StepShipsOnIndependentMissions();
  ASSERT_EQ(Player::independentMissionsReport.size(), 1u);
  EXPECT_TRUE(Str::Contains(Player::independentMissionsReport.front(), "tQuestYes ("));
}

TEST_F(MissionTest, NewspaperPrintsTheLatestEvent) {
  // Years have 360 days and count from 1768, so this is the start of 1777 and the latest event is
  // one of 1776.
  Player::day = (1777 - 1768) * 360;
  GameDate::Init();
  Part("Newspaper").SetActive(true);
  EXPECT_TRUE(Says("tEvent_1776_7"));
}

TEST_F(MissionTest, SiegeAndRevoltAreToldOneAfterTheOtherAndOnceToAnArrival) {
  Player::maxBaseArea = 4;
  Player::maxMap = 4;
  Player::day = Player::lastPaymentDay = 50;
  Player::towns = {102, 103};
  Arrive(kTown);
  EXPECT_TRUE(Acknowledge("tTownLost"));
  EXPECT_EQ(Player::towns.size(), 1u);
  EXPECT_TRUE(Acknowledge("tBaseUnderSiege"));
  EXPECT_GE(Player::special.GetBaseUnderSiege(), 1);
  EXPECT_LE(Player::special.GetBaseUnderSiege(), 3);

  // Loading the scene without moving the fleet is no new arrival, so neither the loss of a town
  // nor the siege may come again.
  Scene::Load("sea");
  RunSeconds(5);
  EXPECT_EQ(Player::towns.size(), 1u);
  EXPECT_FALSE(Says("tBaseUnderSiege"));
}

TEST_F(MissionTest, RumourIsPaidForAndSoldOncePerDay) {
  Player::task = eTask::equipYourShip;
  Player::RemoveAllMissions();
  const auto ask = [] {
    // Closing and opening the window makes it draw up its offers afresh for each question.
    Part("Rumours").SetActive(false);
    Part("Rumours").SetActive(true);
    Part("Rumours/Offers/0").Send("Click");
  };
  Player::SetGold(1);
  ask();
  EXPECT_TRUE(Says("tNoRumorsNoCash"));
  Player::SetGold(5);
  ask();
  ask();
  EXPECT_TRUE(Says("tNoRumors"));
  // The first question cost 2 of the 5 gold. The second found nothing left to sell that day and
  // was free.
  EXPECT_EQ(Player::GetGold(), 3);
  EXPECT_EQ(Player::GetMissionsNum(), 1);
}

TEST_F(MissionTest, TheFirstBaseStaysHisWhoeverLeavesItAtOnce) {
  Player::task = eTask::destroyPirateShip;
  Player::maxBaseArea = 0;
  Arrive(kTown);
  RunSeconds(4);
  EXPECT_EQ(Player::maxBaseArea, 0);
  EXPECT_EQ(Player::task, eTask::sailToYourBase);
}

TEST_F(MissionTest, ShopMarkerSparesThePlayersOwnBase) {
  Object* shop = Build(R"(<Object name="CargoShop"><Use template="hints/Marker" tasks="towns"/></Object>)");
  const auto isShown = [&] {
    // The marker is not expected to react within the same frame, so it gets a moment before its
    // renderer is read.
    RunSeconds(0.6f);
    return shop->Child(0)->Require<Renderer>().IsEnabled();
  };
  RunSeconds(2);
  EXPECT_FALSE(isShown());
  Player::task = eTask::towns;
  EXPECT_TRUE(isShown());
  // The task still asks for the marker, but area 0 is the player's own base.
  Player::area = 0;
  EXPECT_FALSE(isShown());
}

}  // namespace
