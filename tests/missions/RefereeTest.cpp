/*
 * Stages one sea mission after another and checks when it ends, who has won and what it pays.
 * Begin starts a mission, the test sinks, strikes or moves ships directly, and WaitFor,
 * Acknowledge and RunUntil let the game run until the answer shows or the limit is up. Jobs, gold
 * and reputation are static player state and are set before Begin. FightTest puts ten kinds
 * through the same victory and defeat, while the other tests cover rules that belong to a single
 * kind.
 */
#include "MissionTest.h"
#include "engine/physics/Body.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "sea/forts/Fort.h"
#include "sea/weapons/BarrelTrap.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/cargo/Cargo.h"
#include "state/cargo/CargoHold.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "world/areas/Soundings.h"

namespace {

struct Fight {
  eMission kind;
  int area;
  // The message that opens the fight, or null for the kinds that begin without one.
  const char* opening = nullptr;
};

class FightTest : public MissionTest, public testing::WithParamInterface<Fight> {
protected:
  // The opening message is closed here, before either test body runs. EXPECT is used because a
  // fatal assertion cannot return from a constructor.
  FightTest() {
    Begin(GetParam().kind, GetParam().area);
    if (GetParam().opening) {
      EXPECT_TRUE(Acknowledge(GetParam().opening));
    }
  }
};

TEST_P(FightTest, IsWonWhenTheLastEnemyIsGone) {
  // Gives a premature victory time to show while the enemy is still afloat.
  RunSeconds(3);
  ASSERT_FALSE(Strangers().empty());
  EXPECT_FALSE(Shows("VictoryWindow"));
  SinkStrangers();
  EXPECT_TRUE(WaitFor("VictoryWindow"));
  // Holds both ways: convoy and taxShip must give no experience, and the other kinds must give
  // some.
  EXPECT_EQ(Player::GetExperience() > 0, GetParam().kind != eMission::convoy && GetParam().kind != eMission::taxShip);

  RunFrames(3);
  Part("VictoryWindow/Continue").Send("Click");
  ShipControl::GetShip()->HitHull(10000, eParty::british, false);
  EXPECT_TRUE(WaitFor("DefeatWindow")) << "though his last ship went down only after the battle";
}

TEST_P(FightTest, IsLostWithTheFleet) {
  ShipControl::GetShip()->HitHull(10000, eParty::british, false);
  EXPECT_TRUE(WaitFor("DefeatWindow"));
}

// The last argument names each test after its kind. Test names must be unique, so a kind can stand
// in this list only once.
INSTANTIATE_TEST_SUITE_P(Kinds, FightTest,
                         testing::Values(Fight{eMission::intercept, 260, "tMeetMerchants"},
                                         Fight{eMission::slaveShip, 260, "tMeetSlaveShip"},
                                         Fight{eMission::meetPirates, 260, "tMeetPirates"},
                                         Fight{eMission::meetPatrol, 260, "tMeetPatrol"}, Fight{eMission::fight, 260},
                                         Fight{eMission::convoy, 260}, Fight{eMission::taxShip, 260},
                                         Fight{eMission::killPirates, 260}, Fight{eMission::fightForBase, 1},
                                         Fight{eMission::siege, 1}),
                         [](const auto& row) { return EnumName(row.param.kind); });

class CaptureJobTest : public MissionTest {
protected:
  // Gold starts at 0, so whatever he has at the end is the reward for the job.
  CaptureJobTest() {
    Player::job.type = eJob::captureShip;
    Player::job.area = kSpot;
    Player::job.price = 150;
    Player::SetGold(0);
    Begin(eMission::captureShip);
  }
};

TEST_F(CaptureJobTest, PaysOnceForAPirateWhoStrikes) {
  Strangers().at(0)->HoistWhiteFlag();
  EXPECT_TRUE(Acknowledge("tJobCaptureShipEndOK"));
  // Three more seconds in which a second payment would show.
  RunSeconds(3);
  EXPECT_EQ(Player::GetGold(), 150);
  EXPECT_FALSE(Player::job.Has());
}

TEST_F(CaptureJobTest, PaysNothingForOneWhoSinks) {
  SinkStrangers();
  EXPECT_TRUE(Acknowledge("tJobCaptureShipFailure"));
  EXPECT_EQ(Player::GetGold(), 0);
}

TEST_F(MissionTest, AMerchantInNeedCanBeReachedBeforeThePirateHasHer) {
  for (const int spot : {221, 227, 260}) {
    Begin(eMission::helpMerchant, spot);
    // The merchant is the first stranger and the pirate the second.
    const Vec3 merchant = Strangers().at(0)->object->Position();
    const float pirateAway = Distance(Strangers().at(1)->object->Position(), merchant);
    EXPECT_GT(pirateAway, 290) << spot;
    EXPECT_GT(pirateAway, Distance(ShipControl::GetShip()->object->Position(), merchant)) << spot;
  }
}

TEST_F(MissionTest, ReinforcementsComeUpWhereNoLandKeepsThemFromThePlayer) {
  for (const int spot : {221, 227, 260}) {
    Begin(eMission::fight, spot);
    const Vec3 anchor = WithY(Strangers().at(0)->object->Position(), 0);
    std::optional<Vec3> lee;
    // Tries twelve headings 30 degrees apart, then starts again 100 farther out, from 500 up to
    // 1400. Look 14, for example, is heading 60 at distance 600. The first open water that has
    // land between it and the enemy is taken.
    for (int look = 0; look < 120 && !lee; ++look) {
      const Vec3 place =
          anchor + Euler(0, 30.0f * float(look % 12), 0) * kForward * (500.0f + 100.0f * float(look / 12));
      if (Soundings::IsOpenWater(place, 40) && !Soundings::IsOpenWay(anchor, place)) lee = place;
    }
    ASSERT_TRUE(lee) << spot;
    const Object& own = *ShipControl::GetShip()->object;
    // With the player behind land, ships that simply came up near the first enemy would be cut off
    // from him.
    ShipControl::GetShip()->object->SetPosition(*lee);
    RunFrames();
    Player::tmpMission->SpawnMissionShips(1);
    RunFrames(2);
    // The newest ship stands last in the list.
    const Vec3 late = Strangers().back()->object->Position();
    EXPECT_TRUE(Soundings::IsOpenWay(late, own.Position())) << spot;
    EXPECT_GT(Distance(late, own.Position()), 250) << spot;
  }
}

TEST_F(MissionTest, EveryShipOfAFleetComesUpAfloatAndClearOfTheOthers) {
  // Four consorts and his own ship make a fleet of five, against five enemies further down.
  for (int consort = 0; consort < 4; ++consort) Player::AddShip(304)->activeShip = true;
  for (const int spot : {221, 256, 340}) {
    Begin(eMission::fight, spot);
    // Creeps forward in steps of 10 from 1500 out until the water is no longer open for 100
    // around, so it stops just off the shore.
    Vec3 offShore = kForward * -1500.0f;
    while (Soundings::IsOpenWater(offShore, 100)) offShore += kForward * 10.0f;
    // One step back is the last place that still was open.
    Player::SpawnShips(offShore - kForward * 10.0f);
    Player::tmpMission->ships.assign(5, 1251);
    // The enemy is posted on the very point that failed the test for open water, so its ships have
    // to be spread out to stay afloat.
    Player::tmpMission->posE = offShore;
    Player::tmpMission->SpawnMissionShips(0);
    RunFrames();
    const ShipsManager::Ships all = ShipsManager::GetShips();
    for (const Ref<Ship>& ship : all) {
      // A reference can be empty, so it is tested before use, here and in the inner loop.
      if (!ship) continue;
      const Vec3 berth = ship->object->Position();
      EXPECT_FALSE(Soundings::IsShoal(berth, 3)) << spot;
      for (const Ref<Ship>& other : all)
        EXPECT_TRUE(!other || other == ship || Distance(other->object->Position(), berth) > 20) << spot;
    }
  }
}

TEST_F(MissionTest, MerchantIsSavedByOutlivingThePirate) {
  Begin(eMission::helpMerchant);
  // Sinking the pirate, stranger 1, saves the merchant; in the second half she goes down herself.
  Strangers().at(1)->Sink();
  ASSERT_TRUE(WaitFor("VictoryWindow"));
  EXPECT_TRUE(Says("tMerchantSaved"));

  Begin(eMission::helpMerchant);
  RunSeconds(2);
  Strangers().at(0)->Sink();
  EXPECT_TRUE(Acknowledge("tMerchantDestroyed"));
}

TEST_F(MissionTest, EscortFailsWhenTheMerchantStrikes) {
  Player::job.type = eJob::escort;
  Player::job.party = eParty::spain;
  Player::job.ship = 304;
  Begin(eMission::meetPirates);
  ASSERT_TRUE(Acknowledge("tMeetPirates"));
  // The escorted ship comes last, after the pirates; the rest of the test relies on that.
  ASSERT_EQ(Strangers().back()->party, eParty::spain);
  const float standing = Player::GetReputation(eParty::spain);
  Strangers().back()->HoistWhiteFlag();
  EXPECT_TRUE(Acknowledge("tJobEscortFailure"));
  EXPECT_FALSE(Player::job.Has());
  EXPECT_NEAR(Player::GetReputation(eParty::spain), standing - 0.05f, 0.001f);
}

TEST_F(MissionTest, ShellsInTheGunsCountForAnAttackOnATown) {
  Begin(eMission::fight);
  Ship& ship = *ShipControl::GetShip();
  ship.manifest->upgrade.Add(eUpgrade::mortar1);
  ship.manifest->hold->Add(eCargo::explball, 19);
  EXPECT_FALSE(Player::HaveFleetToAttackTown(true));
  // The hold has 19 shells, one too few, and this makes it 20. Loading the guns then takes some
  // out of the hold, and the attack must still be allowed.
  ship.manifest->hold->Add(eCargo::explball, 1);
  ship.SetAmmoAll(int(eCargo::explball));
  EXPECT_LT(ship.GetCargoCount(eCargo::explball), 20);
  EXPECT_TRUE(Player::HaveFleetToAttackTown(true));
}

TEST_F(MissionTest, TownFallsOnlyWithItsFortAndItsShips) {
  Player::attackTown = true;
  Begin(eMission::attackTown, kTown);
  SinkStrangers();
  EXPECT_FALSE(WaitFor("VictoryWindow", 10));
  EXPECT_TRUE(Mission_UI::IsMapAvailable()) << "he may give up";
  // Polls the message line, since the hints follow one another while the game runs.
  const auto hears = [this](std::string_view want) {
    return RunUntil([&] { return Str::Contains(Part("Message/Text").Require<Text>().text, want); }, 10);
  };
  EXPECT_TRUE(hears("no mortar"));
  // With a mortar aboard the complaint moves on to the shells.
  ShipControl::GetShip()->manifest->upgrade.Add(eUpgrade::mortar1);
  EXPECT_TRUE(hears("no shells"));
  // Stands for a destroyed fort, the last thing that kept the town from falling.
  Scene::Find("Fort")->Require<Fort>().exist = false;
  RunFrames(2);
  EXPECT_FALSE(RunUntil(Mission_UI::IsMapAvailable, 4)) << "he would sail away from a town that is as good as his";
  EXPECT_TRUE(WaitFor("VictoryWindow"));
  EXPECT_TRUE(Player::IsTownConquered(kTown));
}

TEST_F(MissionTest, AlliesDoNotHoldUpTheDefenceOfATown) {
  Player::homeParty = eParty::spain;
  Player::attackTown = true;
  Player::job.type = eJob::protectTown;
  Player::job.area = kTown;
  Player::job.party = eParty::british;
  Player::job.price = 1000;
  Player::SetGold(0);
  Begin(eMission::protectTown, kTown);
  // The British are the attackers in this job. The strangers left afloat are on the player's side
  // and must not delay the victory.
  for (Ship* ship : Strangers()) {
    if (ship->party == eParty::british) ship->Sink();
  }
  EXPECT_FALSE(Strangers().empty());
  EXPECT_TRUE(WaitFor("VictoryWindow"));
  EXPECT_EQ(Player::GetGold(), 1000);
  // Defending a town must not enter it as conquered.
  EXPECT_FALSE(Player::IsTownConquered(kTown));
}

TEST_F(MissionTest, SalvageIsRewardedOnceAllOfItIsGone) {
  Player::task = eTask::recoverCargo2;
  Begin(eMission::cargo);
  MoveAlongside(*Strangers().at(0), 90);
  EXPECT_TRUE(RunUntil([] { return Says("tMsgBewareOfTraps"); }));
  const Ref<Ship> salvage = Strangers().at(0);
  // The traps are put right on top of the salvage, which has to survive them.
  for (const BarrelTrap* trap : ShipsManager::barrels) trap->object->SetPosition(salvage->object->Position());
  RunSeconds(1);
  ASSERT_TRUE(salvage) << "blown up by its own traps";
  salvage->HitHull(10000, eParty::player, true);
  // The task window comes before the message about the salvage, so it has to be closed first.
  ASSERT_TRUE(WaitFor("TaskWindow"));
  Part("TaskWindow/Aye").Send("Click");
  EXPECT_TRUE(RunUntil([] { return Says("tMsgSalvageSunk"); }));
  EXPECT_EQ(Player::GetExperience(), 5);
  EXPECT_EQ(Player::task, eTask::sailToTown2);
}

TEST_F(MissionTest, NobodyIsSentAfterSalvageThatWasSunkFromAfar) {
  Begin(eMission::cargo);
  // At 150 he gets the news of the find; the warning of traps belongs to the test that lies at 90.
  MoveAlongside(*Strangers().at(0), 150);
  EXPECT_TRUE(RunUntil([] { return Says("tMsgFindCargo"); }));
  Strangers().at(0)->HitHull(10000, eParty::player, true);
  RunSeconds(8);  // The news of its end comes first.
  // Had the order to fetch the cargo come again, it would have replaced this message.
  EXPECT_TRUE(Says("tMsgSalvageSunk"));
}

TEST_F(MissionTest, APirateComesForTheSalvageOfASeasonedCaptain) {
  Player::level = 4;
  Begin(eMission::cargo);
  // Nothing may come up early; the pirate is due only within the longer wait that follows.
  EXPECT_FALSE(WaitFor("MessageBox", 14));
  ASSERT_TRUE(Acknowledge("tPirateShipApproaching", 140));
  EXPECT_TRUE(Party::IsPirate(Strangers().back()->party));
}

TEST_F(MissionTest, AWarshipComesToTheAidOfAMerchantWhoIsChasedTooLong) {
  Player::level = 4;
  Begin(eMission::intercept);
  const Ref<Ship> merchant = Strangers().at(0);
  // A merchant who stays put neither escapes nor ends the fight, so the chase lasts until the
  // warship comes.
  merchant->object->Send("SetBehaviour", eAI::stay);
  // Speeds up the game clock, since the warship takes a long time to arrive.
  Time::SetScale(8);
  ASSERT_TRUE(Acknowledge("tMilitaryShipApproaching", 670));
  ASSERT_EQ(Strangers().size(), 2u);
  merchant->Sink();
  // The merchant's end is not enough while the warship is still there.
  EXPECT_FALSE(WaitFor("VictoryWindow", 1));
  SinkStrangers();
  EXPECT_TRUE(WaitFor("VictoryWindow"));
}

TEST_F(MissionTest, TheOtherKindsAreLostWithTheFleetToo) {
  using enum eMission;
  for (const eMission kind : {cargo, smuggler, helpMerchant, captureShip, attackTown, protectTown}) {
    SCOPED_TRACE(EnumName(kind));
    const bool townBattle = kind == attackTown || kind == protectTown;
    // Each round costs him his ship, so the next one may need a new one.
    if (Player::GetNumberOfManifestsInThisArea() == 0) Player::AddShip(304);
    Player::homeParty = eParty::spain;
    Player::job.party = eParty::british;
    Player::attackTown = townBattle;
    Begin(kind, townBattle ? kTown : kSpot);
    if (kind == smuggler) Acknowledge("tMeetSmuggler");
    ShipControl::GetShip()->HitHull(10000, eParty::british, false);
    EXPECT_TRUE(WaitFor("DefeatWindow"));
    Player::Save();  // A purchase may arrive now.
    // A lost battle must not be written to the save, or loading it would bring the defeat back.
    EXPECT_FALSE(Player::HaveGameSave());
  }
}

class SmugglerTest : public MissionTest {
protected:
  // Reputation starts at 20, and the tests below measure against that number.
  SmugglerTest() {
    Player::SetGold(0);
    Player::reputationSmuggler = 20;
    Begin(eMission::smuggler);
    EXPECT_TRUE(Acknowledge("tMeetSmuggler"));
  }
};

TEST_F(SmugglerTest, BuysFiveEvenWithAFullHoldAndThenThePatrolComes) {
  const eCargo goods = Cargo::GetSmugglerCargo(kSpot);
  CargoHold& hold = *ShipControl::GetShip()->manifest->hold;
  hold.SetHold(goods, 8);
  // The smuggler has no room at all and must still take his five.
  Strangers().at(0)->manifest->hold->SetSize(0);
  // The price is read before the deal, so that the sale itself cannot affect the expected sum.
  const int unitPrice = Cargo::SellPriceSmuggler(goods);
  MoveAlongside(*Strangers().at(0), 45);

  ASSERT_TRUE(Acknowledge("tSmugglerDealDone"));
  EXPECT_EQ(Player::GetGold(), 5 * unitPrice);
  // Of the eight, five are sold and three remain; reputation rises from 20 to 21.
  EXPECT_EQ(hold.GetCount(goods), 3);
  EXPECT_EQ(Player::reputationSmuggler, 21);
  // The patrol leaves him a while in peace and then comes with two ships.
  EXPECT_FALSE(WaitFor("MessageBox", 50));
  const size_t before = Strangers().size();
  EXPECT_TRUE(Acknowledge("tSmugglersPatrol", 90));
  EXPECT_EQ(Strangers().size(), before + 2);
}

TEST_F(SmugglerTest, RunsFromAnEmptyHold) {
  ShipControl::GetShip()->manifest->hold->Clear();
  MoveAlongside(*Strangers().at(0), 45);
  EXPECT_TRUE(Acknowledge("tSmugglersNotHappy"));
  // Coming with nothing to sell costs one point, 20 to 19.
  EXPECT_EQ(Player::reputationSmuggler, 19);
}

TEST_F(SmugglerTest, DealsWithNobodyWhoRushesPast) {
  Ship& own = *ShipControl::GetShip();
  own.manifest->hold->SetHold(Cargo::GetSmugglerCargo(kSpot), 3);
  RunSeconds(3);
  own.rb->velocity = own.object->Forward() * 20.0f;
  RunFrames(2);
  // Runs at every poll and renews both speed and place, as the ship would otherwise slow down or
  // drift out of reach. Distance alone would allow the deal, so only the speed can be what
  // prevents it.
  const auto rush = [&] {
    own.rb->velocity = own.object->Forward() * 20.0f;
    own.object->SetPosition(Strangers().at(0)->object->Position() - kRight * 45.0f);
    return Shows("MessageBox");
  };
  EXPECT_FALSE(RunUntil(rush, 1));
  // At rest in the same place he gets his deal almost at once.
  own.rb->velocity = kZero;
  MoveAlongside(*Strangers().at(0), 45);
  EXPECT_TRUE(Acknowledge("tSmugglerDealDone", 1));
}

TEST_F(SmugglerTest, ResentsAShotOnce) {
  Strangers().at(0)->HitHull(3, eParty::player, false);
  EXPECT_TRUE(Acknowledge("tSmugglersAttacked"));
  RunSeconds(1);
  // One shot costs five points, 20 to 15, and the second that has passed must not cost any more.
  EXPECT_EQ(Player::reputationSmuggler, 15);
}

}  // namespace
