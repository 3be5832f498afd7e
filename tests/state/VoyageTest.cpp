/*
 * Checks what happens when the fleet puts to sea and arrives: time, fees, encounters, saves, the
 * state of a port visit, and the earnings of buildings, distant ships and online matches. SailTo
 * makes a voyage, and with true as its second argument it attacks the town; SwitchToTown goes over
 * to ships lying elsewhere without one. Much of the behaviour depends on that difference, as a
 * voyage resets the visit and a switch does not. Defeat returns the player to the last save, so
 * tests often compare memory with the stored text.
 */
#include "CareerTest.h"
#include "match/MultiplayerGame.h"
#include "missions/jobs/Job.h"
#include "missions/quests/project/ProjectItem.h"
#include "missions/sea/Mission.h"
#include "state/cargo/Cargo.h"
#include "ui/settings/MUI_data.h"

namespace {

class VoyageTest : public CareerTest {
protected:
  // Each test starts in the Spanish town with 1000 gold, which the expected amounts below are
  // counted from.
  VoyageTest() {
    MoveFleetTo(kSpanishTown);
    Player::task = eTask::base1;
    Player::SetGold(1000);
    MUI_data::Set(eCheck::sailOptimal, false);
  }

  // Reads the text in storage and not the career in memory, so it shows what a restart would bring
  // back. Field 1 is the gold, 2 the area and 5 the counter of changes.
  static int StoredField(size_t index) { return *Str::ParseInt(Str::Split(Player::LoadGameSave(), ';').at(index)); }
};

TEST_F(VoyageTest, TripMovesActiveShipsPassesTimeAndSaves) {
  const ManifestPtr laidUp = Player::AddShip(201);
  laidUp->activeShip = false;
  // The fleet makes 5 miles an hour. The value is taken before sailing, and the comparison below
  // counts from day 0.
  const int hours = Player::hour + Map::GetDistanceInMiles(kSpanishTown, kBritishTown) / 5;
  SailTo(kBritishTown);
  EXPECT_EQ(Player::manifest[0]->area, kBritishTown);
  EXPECT_EQ(laidUp->area, kSpanishTown);
  EXPECT_GT(Player::day, 0);
  EXPECT_EQ(Player::day * 24 + Player::hour, hours);
  // The salvage that a new career begins with has gone stale during the voyage.
  EXPECT_EQ(Player::GetMissionsNum(), 0);
  EXPECT_EQ(StoredField(2), kBritishTown);
}

TEST_F(VoyageTest, ShipsInABesiegedBaseJoinTheFightUpToTheSizeOfHisFleet) {
  Player::maxBaseArea = 0;
  Player::special.SetBaseUnderSiege(0);
  // With the ship he arrives in, three lie at the base, so the limit on the fleet size is what
  // decides the number ready to sail.
  for (int i = 0; i < 2; ++i) Player::AddShip(201)->area = 0;
  SailTo(0);
  EXPECT_TRUE(Player::manifest[0]->activeShip);
  EXPECT_EQ(Player::GetNumberOfShipsReadyToSail(), Player::GetMaxFleetSize());
}

TEST_F(VoyageTest, FeeGoesToTheTownThatIsReached) {
  Player::AddShip(1251);
  // Left over from another choice on the chart. The fee of 60 has to depend on the British port
  // that is reached, and the way back to the Spanish one is free.
  Player::nextLocationParty = eParty::spain;
  Player::AddReputation(-20, eParty::british);
  SailTo(kBritishTown);
  EXPECT_EQ(Player::GetGold(), 940);
  SailTo(kSpanishTown);
  EXPECT_EQ(Player::GetGold(), 940);
}

TEST_F(VoyageTest, GoodsAreAsTheChartPromisedForTheWholeVisit) {
  Player::day = 9;
  const Location& town = *Map::GetLocation(kBritishTown);
  // Asks the town anew on each call, so the comparisons follow any change of the day.
  const auto goods = [&] { return std::pair(town.GetExpensiveCargo(), town.GetCheapCargo()); };
  const auto promised = goods();
  EXPECT_NE(promised, std::pair(eCargo::num, eCargo::num));
  SailTo(kBritishTown);
  // Makes sure that the voyage passed midnight. On the same day the goods would agree even if they
  // were not held for the visit.
  ASSERT_GT(Player::day, 9);
  EXPECT_EQ(goods(), promised);
  Player::AddDays(1);
  Player::Save();
  Restart();
  EXPECT_EQ(goods(), promised);
  SailTo(kSpanishTown);
  ASSERT_TRUE(Player::Load());
  EXPECT_EQ(Player::area, kSpanishTown);
  // With the visit over, the British town's goods are again worked out from the current day.
  EXPECT_NE(goods(), promised);
}

TEST_F(VoyageTest, EveryVoyageFindsTheShopAndTheQuayAsNew) {
  Player::career.business.visit.crewArea = kSpanishTown;
  Player::career.business.visit.shop = BData::Construct(eBuilding::Warehouse);
  SailTo(Player::area);
  EXPECT_EQ(Player::career.business.visit.crewArea, kSpanishTown) << "though the chart offers to sail to where he lies";
  EXPECT_TRUE(Player::career.business.visit.shop);
  Player::AddShip(201)->area = kBritishTown;
  // Goes over to the British port and back, ending where it began, so that the visit can be
  // compared with its state before.
  for (const int port : {kBritishTown, int(kSpanishTown)}) {
    Player::SetNextLocation(Map::GetLocation(port));
    Player::SwitchToTown();
  }
  EXPECT_EQ(Player::career.business.visit.crewArea, kSpanishTown) << "though he has been aboard his ships elsewhere";
  SailTo(kBritishTown);
  SailTo(kSpanishTown);
  EXPECT_EQ(Player::career.business.visit.crewArea, -1);
  EXPECT_FALSE(Player::career.business.visit.shop);
}

TEST_F(VoyageTest, GunsOffHisShipsAreForgottenOnceTheyAreLost) {
  Player::AddShip(201)->hold->Add(eCargo::cannon, 5);
  Player::special.SetVal(eSpecial::ownGuns, 20);
  SailTo(kBritishTown);
  // He had 20 guns of his own on record, but only 5 are left in his holds, so the record drops to
  // 5.
  EXPECT_EQ(Player::special.GetVal(eSpecial::ownGuns), 5);
}

TEST_F(VoyageTest, WhereHeGoesOverToHisOtherShipsHeHearsWhatIsTalkedOfThere) {
  Player::AddShip(201)->area = kBritishTown;
  Visit& visit = Player::career.business.visit;
  // The assignment sets the other members of the visit to their defaults, so the two flags checked
  // below can only come from the switch.
  visit = {.rumourDay = Player::day};
  Player::SetNextLocation(Map::GetLocation(kBritishTown));
  Player::SwitchToTown();
  EXPECT_NE(visit.rumourDay, Player::day) << "the rumours were another tavern's";
  EXPECT_TRUE(visit.siegeNewsDue && visit.townNewsDue);
}

TEST_F(VoyageTest, NeitherTheMainMenuNorADefeatIsANewArrival) {
  SailTo(kSpanishTown);
  Player::career.business.visit.crewArea = kSpanishTown;
  Player::career.business.reports.windowOpened = true;
  Player::SaveOnExitToMainMenu();
  // Makes Init load the career again, as on the way back from the main menu.
  Player::initialized = false;
  Player::Init();
  EXPECT_EQ(Player::career.business.visit.crewArea, kSpanishTown);
  EXPECT_TRUE(Player::career.business.reports.windowOpened);
  SailTo(kBritishTown, true);
  // Sailing out to attack ends the visit. The load afterwards has to restore it from what was
  // stored with the port.
  EXPECT_EQ(Player::career.business.visit.crewArea, -1);
  ASSERT_TRUE(Player::Load());
  EXPECT_EQ(Player::area, kSpanishTown);
  EXPECT_EQ(Player::career.business.visit.crewArea, kSpanishTown);
}

TEST_F(VoyageTest, WhatHeHasHeardOfGoesStaleWithAVoyageAlone) {
  ASSERT_EQ(Player::GetMissionsNum(), 1);
  SailTo(Player::area);
  EXPECT_EQ(Player::GetMissionsNum(), 1) << "though the chart offers to sail to where he lies";
  Player::AddShip(201)->area = kBritishTown;
  // SetNextLocation has to come first, as SwitchToTown takes its destination from it.
  Player::SetNextLocation(Map::GetLocation(kBritishTown));
  Player::SwitchToTown();
  EXPECT_EQ(Player::area, kBritishTown);
  EXPECT_EQ(Player::GetMissionsNum(), 1);
  SailTo(kSpanishTown);
  EXPECT_EQ(Player::GetMissionsNum(), 0);
}

TEST_F(VoyageTest, NothingIsLearntByPuttingInAgainWhereHeLies) {
  const int before = Player::experience;
  SailTo(Player::area);
  EXPECT_EQ(Player::experience, before);
  SailTo(kBritishTown);
  EXPECT_GT(Player::experience, before);
}

TEST_F(VoyageTest, WhoHasFoughtForAPortHasMadeAVoyageToIt) {
  SailTo(kBritishTown, true);
  ASSERT_EQ(Player::GetMissionsNum(), 1);
  // The fleet already lies at the town it has attacked, so without the victory flag the next
  // SailTo would count as no voyage, as in the tests above.
  Player::attackTownVictory = true;
  SailTo(kBritishTown);
  EXPECT_EQ(Player::GetMissionsNum(), 0);
}

TEST_F(VoyageTest, ADefeatLeavesHimTheJobAndTheQuestThatHePutToSeaWith) {
  Job hunt;
  hunt.type = eJob::captureShip;
  hunt.area = kSpotBetween;
  hunt.startArea = kSpanishTown;
  Player::job.Take(hunt);
  TMGquest::ProjectItem quest;
  Player::career.business.activeQuest = &quest;
  SailTo(kSpotBetween);
  // The job is taken away while he is out, so it can only come back from what was remembered when
  // he put to sea.
  Player::job.Clear();
  Player::LoadAfterDefeat();
  EXPECT_EQ(Player::job.type, eJob::captureShip);
  EXPECT_EQ(Player::career.business.activeQuest, &quest);
  EXPECT_TRUE(Player::GetExistingMission(kSpotBetween));
  // An ordinary load differs from a return after defeat: the job is not part of it.
  ASSERT_TRUE(Player::Load());
  EXPECT_FALSE(Player::job.Has());
}

TEST_F(VoyageTest, PortIsOpenAtExactlyTheSmugglersRank) {
  // A loss of 30 leaves him at the lowest rank that is still admitted, and one more point closes
  // the port.
  Player::AddReputation(-30, eParty::british);
  EXPECT_TRUE(Player::CanSailTo(kBritishTown, eParty::british));
  Player::AddReputation(-1, eParty::british);
  EXPECT_FALSE(Player::CanSailTo(kBritishTown, eParty::british));

  SailTo(kBritishTown, true);
  Player::StartOpenWorld();
  EXPECT_FALSE(Player::CanAutoSailTo(kBritishTown, eParty::british)) << "no ship finds a home where he has fled from";
}

TEST_F(VoyageTest, PortIsSavedBeforeATownAttack) {
  SailTo(kBritishTown, true);
  EXPECT_EQ(Player::GetMission(kBritishTown)->type, eMission::attackTown);
  // Gold and area are those of the port he left, so a defeat before the town returns him there.
  EXPECT_EQ(std::tuple(StoredField(1), StoredField(2)), std::tuple(1000, kSpanishTown));
}

TEST_F(VoyageTest, OnlyAPortThatIsHisIsSavedWhenHeLeavesIt) {
  // Returns the area in storage after he has left by the open sea and landed with an attack. The
  // one piece of gold tells a save made after leaving from one made before.
  const auto leaveByOpenSea = [](int landfall) {
    Player::StartOpenWorld();
    Player::AddGold(1);
    SailTo(landfall, true);
    return StoredField(2);
  };
  SailTo(kBritishTown, true);
  EXPECT_EQ(leaveByOpenSea(kSpanishTown), kSpanishTown) << "he has given up the attack";
  Player::attackTownVictory = true;
  EXPECT_EQ(leaveByOpenSea(kBritishTown), kSpanishTown);
  EXPECT_EQ(StoredField(1), Player::GetGold()) << "what he won on the open sea is kept";

  // With no base of his own, sailing to 0 is a fight for it. Setting 0 afterwards makes the base
  // his while he lies there, and leaving it then has to be saved.
  Player::maxBaseArea = -1;
  SailTo(0);
  Player::maxBaseArea = 0;
  EXPECT_EQ(leaveByOpenSea(kBritishTown), 0);
}

TEST_F(VoyageTest, EncounterFollowsTheRoll) {
  struct Case {
    int roll;
    int level;
    eJob job;
    int ship;
    // Empty when nothing is met and the fleet arrives at its port.
    std::optional<eMission> met;
    eParty owner = eParty::british;
  };
  const Case cases[] = {{4, 5, eJob::none, 101, {}},
                        {7, 6, eJob::none, 101, eMission::meetPirates},
                        {9, 6, eJob::none, 101, {}},
                        {14, 6, eJob::none, 101, eMission::meetPatrol},
                        {17, 6, eJob::smuggle, 101, eMission::meetPatrol},
                        {17, 6, eJob::smuggle, 101, {}, eParty::player},
                        {17, 6, eJob::passenger, 101, eMission::meetPirates},
                        {22, 6, eJob::passenger, 101, {}},
                        {22, 6, eJob::escort, 101, eMission::meetPirates},
                        {22, 6, eJob::none, 1701, eMission::meetPirates}};
  Player::AddReputation(-100, eParty::french);
  for (const Case& trip : cases) {
    MoveFleetTo(kSpanishTown);
    Map::GetLocation(kBritishTown)->party = trip.owner;
    Player::manifest[0]->typeID = trip.ship;
    Player::level = trip.level;
    Player::job.type = trip.job;
    Player::hour = 0;
    // The roll is the sum of both areas and the day, modulo 24. Subtracting the remainder of the
    // areas leaves the wanted roll, and the extra 24 keeps the day positive. The hour is set to 0
    // so that nothing is carried over from the trip before.
    Player::day = trip.roll + 24 - (kSpanishTown + kBritishTown) % 24;
    SailTo(kBritishTown);
    EXPECT_EQ(Player::area, trip.met ? kSpotBetween : kBritishTown) << trip.roll;
    EXPECT_EQ(Player::GetMission(Player::area)->type, trip.met.value_or(eMission::town)) << trip.roll;
  }
}

TEST_F(VoyageTest, WhoSailsTheOpenSeaForAJobIsWaylaidOffItsPort) {
  constexpr int kSpotOffPort = 301;
  const Vec2 port = Map::GetLocation(kBritishTown)->ChartPos(), start = Map::GetLocation(kSpanishTown)->ChartPos();
  // The spot lies a tenth of the way from the port towards the start, so it is close to the port
  // the job leads to.
  AddPlace(kSpotOffPort, eLoc::mission, eParty::player, Vec3(port + (start - port) * 0.1f, 0));
  Player::level = 6;
  Player::job.type = eJob::escort;
  Player::job.area = kBritishTown;
  Player::StartOpenWorld();
  SailTo(kBritishTown);
  EXPECT_EQ(Player::area, kSpotOffPort);
  EXPECT_EQ(Player::GetMission(Player::area)->type, eMission::meetPirates);
}

TEST_F(VoyageTest, LostFleetGoesBackToTheSave) {
  Player::Save();
  Player::SetGold(5);
  // With his only ship lost there is nothing to sail with, so the voyage is replaced by a load,
  // which brings back the 1000 gold.
  Player::manifest[0]->hullLeft = 0;
  SailTo(kBritishTown);
  EXPECT_EQ(std::tuple(Player::area, Player::GetGold()), std::tuple(kSpanishTown, 1000));
}

TEST_F(VoyageTest, ShipsThatLieWhereHeFightsOrHasSailedFromAreNoFleetOfHis) {
  Player::maxBaseArea = 0;
  Player::special.SetBaseUnderSiege(0);
  const ManifestPtr laidUp = Player::AddShip(201);
  laidUp->activeShip = false;
  // Three ways to be away from port: attacking a town, defending a besieged base, and sailing the
  // open sea. Each is tried with both ways of leaving, by chart and by open sea.
  const std::function<void()> fronts[] = {[] { SailTo(kBritishTown, true); }, [] { SailTo(0); },
                                          Player::StartOpenWorld};
  for (const auto& putToSea : fronts) {
    for (const bool toOpenSea : {false, true}) {
      putToSea();
      const ManifestPtr flagship = Player::GetShipsManifestsReadyToSail().at(0);
      // Each round ends with a load that builds the fleet anew. The pointer from before then
      // refers to a ship outside the fleet, and only its uid still finds the current one.
      Player::FindManifestByUID(laidUp->uid)->area = Player::area;
      AddBuilding(eBuilding::Warehouse);
      EXPECT_EQ(Player::GetNumberOfManifestsInThisArea(), 1);
      EXPECT_EQ(Player::GetNextManifestInThisBase(flagship, nullptr), flagship);

      Player::SetGold(5);
      flagship->hullLeft = 0;
      // The laid-up ship must not count as a fleet to go on with, so leaving with a lost flagship
      // has to end in the load.
      toOpenSea ? Player::StartOpenWorld() : SailTo(kBritishTown);
      EXPECT_EQ(std::tuple(Player::area, Player::GetGold()), std::tuple(kSpanishTown, 1000));
      EXPECT_EQ(Player::GetNumberOfManifestsInThisArea(), 2) << "both lie in the port that he is back in";
    }
  }
}

TEST_F(VoyageTest, APrizeTeachesHimOnceHoweverHeLeaves) {
  Player::experience = 0;
  Player::captureExp = 20;
  Player::StartOpenWorld();
  EXPECT_EQ(Player::experience, 20);
  Player::missionDamage = 150;
  Player::captureExp = 20;
  Player::TurnDamageIntoExperience();
  // The first call has to use up both damage and prize. The 165 are the 20 he had and 145 for this
  // fight, and a second call adds nothing.
  Player::TurnDamageIntoExperience();
  EXPECT_EQ(Player::experience, 165);
}

TEST_F(VoyageTest, CapturedBaseComesWithBuildingsThatWorkByTheWeek) {
  Player::maxBaseArea = -1;
  SailTo(0);
  EXPECT_FALSE(Player::IsInBaseOrTown());
  Player::experience = 0;
  Player::missionDamage = 260;
  EXPECT_TRUE(Player::Victory());
  // Taking the base gives 175 experience, enough for level 2 and two skill points.
  EXPECT_EQ(std::tuple(Player::experience, Player::level, Player::skillPoints), std::tuple(175, 2, 2));
  SailTo(0);
  ASSERT_TRUE(Player::IsInBase());
  CargoHold& store = *Player::GetWarehouseManifestInThisBase()->hold;
  EXPECT_EQ(store.CargoText(), "ball 30, cotton 2, ");

  AddBuilding(eBuilding::Rummaker);
  // Thirteen days contain one full week, which brings 2 cotton and 2 rum.
  Player::AddDays(13);
  Player::ProcessBuildings();
  EXPECT_EQ(store.CargoText(), "ball 30, rum 2, cotton 4, ");

  AddBuilding(eBuilding::Shop);
  AddBuilding(eBuilding::MerchantGuild);
  store.SetMerchantAuto(eCargo::rum, true);
  // The fourteenth day completes the second week. Cotton grows to 6, while the 2 new rum are sold
  // at once because of the automatic sale, which brings 24 gold and leaves the stock of rum at 2.
  Player::AddDays(1);
  Player::ProcessBuildings();
  EXPECT_EQ(store.CargoText(), "ball 30, rum 2, cotton 6, ");
  EXPECT_EQ(std::tuple(Player::GetGold(), Player::infoMerchantsExtraAutoGold), std::tuple(1024, 2));
  EXPECT_TRUE(Player::independentMissionsReport.empty());

  // What finds no room is lost, and he hears how much.
  store.Add(eCargo::cotton, store.GetFreeSpaceFor(eCargo::cotton));
  // Two weeks of 2 cotton each find the warehouse full, so the report has to name 4 as lost.
  Player::AddDays(14);
  Player::ProcessBuildings();
  ASSERT_EQ(Player::independentMissionsReport.size(), 1u);
  EXPECT_TRUE(Str::Contains(Player::independentMissionsReport[0], Cargo::GetName(eCargo::cotton) + ": 4"));
}

TEST_F(VoyageTest, BuildingsCostMoreInLaterBasesExceptToAMayor) {
  Player::area = 0;
  EXPECT_EQ(BData::UCost(eBuilding::Tavern, 3), 780);
  Player::area = 4;
  EXPECT_EQ(BData::BCost(eBuilding::Tavern), 600);
  EXPECT_EQ(BData::BCost(eBuilding::Lighthouse), 1);
  Player::upgrade.Add(eSkill::mayor);
  // The mayor skill brings the 600 down to 225 in the same base.
  EXPECT_EQ(BData::BCost(eBuilding::Tavern), 225);
}

TEST_F(VoyageTest, ConquestPaysTheTreasuryAndTheJob) {
  Player::job.type = eJob::attackTown;
  Player::job.area = kBritishTown;
  Player::job.price = 700;
  SailTo(kBritishTown, true);
  Player::Victory();
  // The 1000 he had, 700 for the job and 5000 from the treasury.
  EXPECT_EQ(Player::GetGold(), 6700);
  EXPECT_TRUE(Player::IsTownConquered(kBritishTown));
  EXPECT_FALSE(Player::job.Has());
}

TEST_F(VoyageTest, ShipAwayIsPaidForItsDaysAndComesHome) {
  const ManifestPtr ship = Player::AddShip(1701);
  ship->area = Player::areaShipOnIndependentMission;
  // The ship is entered as already away, with pay due on day 7. Area 999 is no port to return to,
  // so she has to end up in base 0.
  Player::shipsOnIndependentMission.push_back({.shipUID = ship->uid, .nextEarningsDay = 7, .returnToArea = 999});
  Player::day = 7;
  Player::StepShipsOnIndependentMissions();
  const int pay = Player::GetGold() - 1000;
  // The earnings are random, so they are checked against the lowest and the highest that a week
  // can bring.
  EXPECT_GE(pay, Player::GetIndependentMissionEarningsWeekly(*ship, eIndependentMissionType::safeTrade, false));
  EXPECT_LE(pay, Player::GetIndependentMissionEarningsWeekly(*ship, eIndependentMissionType::safeTrade, true));
  ASSERT_EQ(Player::independentMissionsReport.size(), 1u);
  EXPECT_TRUE(Str::Contains(Player::independentMissionsReport[0], std::to_string(pay)));

  Player::ReturnShipFromIndependentMission(ship->uid);
  // Calling her back does not bring her home the same day. She stays away until the next payday,
  // day 14.
  Player::StepShipsOnIndependentMissions();
  EXPECT_EQ(ship->area, Player::areaShipOnIndependentMission);
  Player::day = 14;
  Player::StepShipsOnIndependentMissions();
  EXPECT_EQ(ship->area, 0);
  EXPECT_TRUE(Player::shipsOnIndependentMission.empty());
}

TEST_F(VoyageTest, APortNamesTheShipsThatNoVictoryHasNamed) {
  const ManifestPtr bought = Player::AddShip(1286);
  const int hands = bought->crew;
  const bool salvaged = Player::LoseShip(bought);
  EXPECT_TRUE(salvaged);
  EXPECT_EQ(bought->area, 0);

  Player::MournShip({bought, false, salvaged});
  // The loss took her crew, and mourning her as salvaged has to give her the same number of hands
  // again.
  EXPECT_EQ(bought->crew, hands);
  SailTo(kBritishTown);
  ASSERT_EQ(Player::independentMissionsReport.size(), 1u);
  EXPECT_TRUE(Str::Contains(Player::independentMissionsReport[0], bought->myName));
  SailTo(kSpanishTown);
  // The report was due once. A second arrival must not add the same loss again.
  EXPECT_EQ(Player::independentMissionsReport.size(), 1u);
}

TEST_F(VoyageTest, TheLongerAShipIsAwayTheSoonerSheIsLost) {
  constexpr auto kPiracy = eIndependentMissionType::piracy;
  const auto lostOf2000 = [](int periods) {
    int lost = 0;
    // All ships are judged on the same day, which is a whole number of earning periods since day
    // 0.
    Player::day = periods * Player::GetIndependentMissionEarningsDays(kPiracy, true);
    for (int i = 0; i < 2000; ++i) {
      const ManifestPtr ship = Player::AddShip(1701);
      // Replaces the whole list, so it is empty after the step exactly when this one ship was
      // lost.
      Player::shipsOnIndependentMission = {{.shipUID = ship->uid, .missionType = kPiracy}};
      Player::StepShipsOnIndependentMissions();
      lost += int(Player::shipsOnIndependentMission.empty());
      Player::RemoveManifest(ship);
    }
    return lost;
  };
  // The fixed seed makes the counts repeatable. Ships out for 40 periods must be lost more than
  // one and a half times as often as after 3, and none may be lost after the first.
  Random::Seed(1);
  const int early = lostOf2000(3);
  EXPECT_GT(lostOf2000(40), 3 * early / 2);
  EXPECT_EQ(lostOf2000(1), 0);
}

TEST_F(VoyageTest, BoughtShipAwayIsNeverLostForGood) {
  const ManifestPtr flagship = Player::AddShip(1286);
  const int hands = flagship->crew;
  flagship->area = Player::areaShipOnIndependentMission;
  Player::shipsOnIndependentMission.push_back(
      {.shipUID = flagship->uid, .missionType = eIndependentMissionType::piracy});
  // The upper limit keeps the test from running on for ever if the ship is never lost; the check
  // after the loop then fails.
  for (int months = 0; months < 1000 && !Player::shipsOnIndependentMission.empty(); ++months) {
    Player::AddDays(30);
    Player::StepShipsOnIndependentMissions();
  }
  EXPECT_TRUE(Player::shipsOnIndependentMission.empty());
  // Comparing pointers shows that the same ship came back with her hands, and not a new one in her
  // place.
  EXPECT_EQ(Player::FindManifestByUID(flagship->uid), flagship);
  EXPECT_EQ(std::tuple(flagship->area, flagship->crew), std::tuple(0, hands));
}

TEST_F(VoyageTest, MatchChangesOnlyPurseHoldsAndOnlineRecords) {
  const ManifestPtr sunk = Player::manifest[0];
  sunk->hold->Add(eCargo::ball, 100);
  Player::StartMulti();
  Player::UpdateFairnessRatingOnStartMultiplayerGame();
  Player::UpdateFairnessRatingOnEndMultiplayerGame(false);
  constexpr size_t kChanges = 5;
  const int changes = StoredField(kChanges);
  Player::AddNetBannedPlayerID(7, "Cheat");
  // Online records are stored during the match itself, while losses to the fleet are not.
  EXPECT_GT(StoredField(kChanges), changes) << "so that the cloud takes it";
  Player::AddGold(-40);
  sunk->hold->Add(eCargo::ball, -60);
  // Goods picked up in the match are counted apart. Unloading 20 and loading them again must not
  // turn them into goods of his own, so none are left afterwards.
  sunk->hold->AddToMission(eCargo::explball, 30);
  sunk->hold->Add(eCargo::explball, -20);
  sunk->hold->Add(eCargo::explball, 20);  // He has loaded and unloaded what he found.
  sunk->hull = 0;
  Player::RemoveManifest(sunk);
  // The ship is missing from the fleet and listed here instead, as after being sunk. BackFromMulti
  // has to put her back undamaged.
  Player::manifestsRemovedInMultiplayer = {sunk};

  Player::BackFromMulti(eBackFromMulti::Defeat, eMultiGameType::eMultiGameTypePvP);
  Restart();
  ASSERT_EQ(Player::manifest.size(), 1u);
  EXPECT_FALSE(Player::manifest[0]->IsShipDamaged());
  EXPECT_EQ(Player::manifest[0]->hold->GetCount(eCargo::ball), 40);
  EXPECT_EQ(Player::manifest[0]->hold->GetCount(eCargo::explball), 0);
  // The 40 gold spent and the 60 shot fired stay spent, which leaves 960 gold and 40 ball.
  EXPECT_EQ(std::tuple(Player::GetGold(), Player::netFairnessRatingVal), std::tuple(960, 1));
  EXPECT_EQ(Player::netBannedPlayersIDs.size(), 1u);
}

TEST_F(VoyageTest, ClosingTheGameInAMatchCostsFairnessThatTimeGivesBack) {
  const std::string anotherCareer = Player::GetSaveString();
  Player::netName.clear();
  Player::netFairnessRatingVal = -8;
  Player::Save();
  Player::UpdateFairnessRatingOnStartMultiplayerGame();
  // Another career has its own rating, so the penalty of the first must not show in it.
  ASSERT_TRUE(Player::LoadFromString(anotherCareer));
  EXPECT_EQ(Player::GetMultiplayerFairnessRating(), 0);
  Restart();
  // Starting a match took one point from the stored -8 without a call to Save. As the match was
  // never ended, the point stays lost.
  EXPECT_EQ(Player::GetMultiplayerFairnessRating(), -9);
  EXPECT_TRUE(Player::IsLowLevelMultiplayerFairnessRating());
  // Moves the real clock and not the days of the career. A month lifts the rating out of the low
  // range without clearing it completely.
  DateTime::SetClock(DateTime::Now().AddDays(30));
  Player::StepMultiplayerFairnessRating();
  EXPECT_FALSE(Player::IsLowLevelMultiplayerFairnessRating());
  EXPECT_LT(Player::GetMultiplayerFairnessRating(), 0);
}

}  // namespace
