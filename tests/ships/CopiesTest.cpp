#include "match/MultiplayerGame.h"
#include "sea/weapons/BarrelTrap.h"
#include "ships/ShipTest.h"
#include "ships/network/ShipLists.h"
#include "state/factions/Party.h"

namespace {

constexpr eParty kLocal = eParty::netPlayer1;
constexpr eParty kHost = eParty::netPlayer2;
constexpr eParty kThird = eParty::netPlayer3;

/// The device of a guest in a match of three: his own ship, and his copy of the host's.
class Copies : public ShipTest {
protected:
  Copies() {
    // The controller stays switched off: these tests carry the packets themselves.
    match = Build(R"(<Object active="false"><MultiplayerGame/></Object>)")->Get<MultiplayerGame>();
    MultiplayerGame::instance = match;
    for (eParty party : {kHost, kLocal, kThird}) {
      auto player = std::make_shared<MultiplayerPlayer>();
      // Numbers follow the order of the list, so the host gets 1, the local player 2 and the third
      // 3; the two numbers assigned after the loop rely on this.
      player->networkNum = int(match->players.size()) + 1;
      player->party = party;
      match->players.push_back(player);
    }
    match->serverPlayerNum = 1;
    match->localPlayerNum = 2;
    Party::SetPlayer(kLocal);
    own = Launch(kLocal);
    own->InitMultiplayer(false, false);
    copy = Launch(kHost, {200, 0, 0});
    copy->InitMultiplayer(true, false);
    // Both ships are launched alike, so this figure serves for the copy as well.
    fullHull = own->manifest->hull;
  }

  void ReportDamage(const Ship& ship, std::string_view parts) {
    // The respawn count is read from the ship at each call, so a report speaks of her present life
    // even after she has respawned.
    ShipLists::ReadClientDamage(kThird, fmt::format("1;{},0,{},{};", int(ship.party), ship.netRespawnsCnt, parts));
  }

  MultiplayerGame* match;
  Ship* own;
  Ship* copy;
  int fullHull;
};

}  // namespace

TEST_F(Copies, EachHitIsWorkedOutOnOneDeviceOnly) {
  // Another player's shot is left to his report and costs nothing here, while a hit by spain on
  // our own ship is worked out at once.
  Strike(*own, 5, hpType::expl, kHost);
  EXPECT_EQ(own->manifest->hull, fullHull);
  Strike(*own, 5, hpType::expl, eParty::spain);
  EXPECT_EQ(own->manifest->hull, fullHull - 5);

  Strike(*copy, 5, hpType::expl, eParty::spain);
  EXPECT_EQ(copy->GetPacketEventsForClient(), "");
  // Our own shot at the copy is queued for her owner rather than taken off her hull; 2.5 travels
  // as 2.50.
  Strike(*copy, 2.5f, hpType::expl, kLocal);
  EXPECT_EQ(copy->manifest->hull, fullHull);
  EXPECT_TRUE(copy->GetPacketEventsForClient().starts_with("18,0,0,c,2.50,0.00,0,"));
  // Reading the packet empties the queue, so the same hit is not sent twice.
  EXPECT_EQ(copy->GetPacketEventsForClient(), "");
}

TEST_F(Copies, APausedOwnerIsToldTheExactLosses) {
  // The host was added first, so he is players[0].
  match->players[0]->isPaused = true;
  Strike(*copy, 1000, hpType::expl, kLocal);
  EXPECT_TRUE(copy->sinking);
  // With the owner paused the losses are settled here, and the report gives the hull she really
  // lost, fullHull, not the 1000 of the blow.
  EXPECT_EQ(copy->GetPacketEventsForClient(), fmt::format("18,0,0,p,0,{},0,0,0,1", fullHull));
}

TEST_F(Copies, ReportsCannotHealAndOnlyTheOwnerPicksLostGuns) {
  const int crew = own->GetCrewCount();
  // Of the hull figures only the 3 may count: the negative numbers around it must not add hull or
  // men.
  ReportDamage(*own, "pc,-9,-9,0,0,0,0,3,-50,0,-50,0.01,0,0,0,0,0,0,0");
  EXPECT_EQ(own->manifest->hull, fullHull - 3);
  EXPECT_EQ(own->manifest->hullLeft, fullHull);
  EXPECT_EQ(own->GetCrewCount(), crew);

  // The huge number costs our own ship starboard guns at once, but the copy keeps her four until
  // her owner says which are gone.
  for (const Ship* ship : {own, copy}) ReportDamage(*ship, "c,0,0,0,0,0,0,0,0,2000000000,0,0,0");
  EXPECT_LT(own->GetGunsCount(batteryDirection::right), 4);
  EXPECT_EQ(copy->GetGunsCount(batteryDirection::right), 4);
  // Sides -1 and 4 are out of range and change nothing; side 0 loses one gun, so the packed count
  // reads 403, three guns on one side and four on the other.
  for (int side : {-1, 4, 0}) copy->OnRemoteHitBatteryCannons(side, 2);
  EXPECT_EQ(copy->GetPackedGunsCount(), 403);
}

TEST_F(Copies, OnlyTheOwnerTakesAndBooksWhatAnotherPlayerReports) {
  match->gameConfig.gameType = eMultiGameType::eMultiGameTypeRoyale;
  Strike(*own, 5, hpType::expl, kLocal);
  EXPECT_TRUE(match->receivedDamage.empty());
  // The same report goes to both ships, and the copy must keep her hull, her flag and her place
  // afloat.
  for (const Ship* ship : {own, copy}) ReportDamage(*ship, "c,5,0,0,1000,0,0,0,0,0,0,0,0");
  EXPECT_EQ(copy->manifest->hull, fullHull);
  EXPECT_FALSE(copy->sinking);
  EXPECT_EQ(copy->party, kHost);
  EXPECT_TRUE(own->sinking);
  const auto& accounts = match->receivedDamage;
  const auto account = std::ranges::find(accounts, kThird, &ReceivedMultiDamage::byParty);
  ASSERT_NE(account, accounts.end());
  EXPECT_EQ(account->hull, 5);
}

TEST_F(Copies, AComputersShipWithoutACrewBurnsAndSinksForEverybody) {
  copy->InitMultiplayer(true, true);
  ShipLists::ReadEvents(kHost, true, {copy}, "1;0,-1,-1,0,0,0,0,-1,51,0,1,0,50,50,50,18;", false);
  EXPECT_TRUE(copy->sinking && copy->IsSetFireAfterCrewDied());

  // As server this device settles the hits on computers' ships itself, so she burns without any
  // packet.
  match->isServer = true;
  Ship* sailedHere = Launch(eParty::spain, {0, 0, 200});
  sailedHere->InitMultiplayer(true, true);
  Strike(*sailedHere, 5000, hpType::crew, kLocal);
  EXPECT_TRUE(sailedHere->sinking && sailedHere->IsSetFireAfterCrewDied());
}

TEST_F(Copies, JumpToAStalePositionAndGlideToAFreshOne) {
  ShipLists::ReadPositions(kHost, false, {copy}, 1000, "1;0,0,30000,0,0,0,0;");
  // The third number is x in hundredths, so 30000 means 300, and she is there within two frames.
  RunFrames(2);
  EXPECT_NEAR(copy->object->Position().x, 300, 0.1f);
  // This report follows the last by 1299, which still counts as fresh: she is short of 303 after
  // two frames and reaches 320, heading 20, by gliding.
  ShipLists::ReadPositions(kHost, false, {copy}, 2299, "1;0,0,32000,0,2000,0,0;");
  RunFrames(2);
  EXPECT_LT(copy->object->Position().x, 303);
  RunSeconds(3);
  EXPECT_NEAR(copy->object->Position().x, 320, 0.5f);
  EXPECT_NEAR(copy->object->EulerAngles().y, 20, 0.5f);
}

TEST_F(Copies, ReplayTheOwnersSalvoButNotANonsensicalOne) {
  for (const char* nonsense : {"1;0,4,0,1,15,0,0,-1,51,0;", "1;0,0,7,1,15,0,0,-1,51,0;"}) {
    ShipLists::ReadEvents(kHost, false, {copy}, nonsense, false);
  }
  // The bad salvos come first, while there are no balls in the air that could be mistaken for
  // theirs.
  EXPECT_FALSE(RunUntil([] { return Scene::FindComponent<CannonBall>(); }, 2));

  own->SetAmmoAll(int(eCargo::chainball));
  Reload(*own);
  own->Fire(batteryDirection::right);
  ShipLists::ReadEvents(kHost, false, {copy}, ShipLists::Events({own}), false);
  RunSeconds(1.3f);
  // Four balls are from our own ship and four from the copy, which repeats the salvo read from our
  // event text.
  EXPECT_EQ(Scene::FindComponents<CannonBall>().size(), 8u);
  EXPECT_EQ(copy->GetAmmo(eCargo::chainball), 96);
}

TEST_F(Copies, OnlyHerOwnerCanDeclareHerSunk) {
  constexpr const char* kSunk = "1;0,-1,-1,0,0,0,0,-1,51,0,5,0,0,0,0,51;";
  // The refused reports come before the host's, since a ship once sunk could not show that they
  // were ignored.
  ShipLists::ReadEvents(kThird, false, {own}, kSunk, false);
  EXPECT_TRUE(own->IsAlive());

  copy->InitMultiplayer(true, true);
  ShipLists::ReadEvents(kThird, true, {copy}, kSunk, false);
  EXPECT_TRUE(copy->IsAlive());
  ShipLists::ReadEvents(kHost, true, {copy}, kSunk, false);
  EXPECT_TRUE(copy->sinking);
}

TEST_F(Copies, EchoesWithoutFiniteNumbersAreIgnored) {
  copy->OnRemoteShipRespawn(kZero, INFINITY);
  copy->OnRemoteMoveMortar(NAN);
  copy->OnRemoteThrowBarrel({NAN, 0, 0}, kNoRotation, 1, false, false);
  copy->OnRemoteThrowBarrel(kZero, Quat(INFINITY, 0, 0, 0), 1, false, false);
  EXPECT_EQ(copy->netRespawnsCnt, 0);
  // A NaN that slipped through would fail here too, because it equals nothing, not even itself.
  EXPECT_EQ(copy->mortarAngle, 0);
  EXPECT_FALSE(Scene::FindComponent<BarrelTrap>());
}

TEST_F(Copies, InARoyaleSheRespawnsUntilHerLivesAreSpent) {
  match->gameConfig.gameType = eMultiGameType::eMultiGameTypeRoyale;
  match->gameConfig.respawnCnt = 2;
  for (int death = 1; death <= 2; ++death) {
    // A gun is removed before each death so that the count of 4 proves the respawn restores the
    // battery.
    own->RemoveOneCannon();
    ReportDamage(*own, "c,1e30,0,0,0,0,0,0,0,0,0,0,0");
    EXPECT_EQ(own->netRespawnsCnt, death);
    EXPECT_EQ(own->manifest->hull, fullHull);
    EXPECT_EQ(own->GetGunsCount(batteryDirection::right), 4);
  }
  // Both respawns are used up by now, so the third loss is final.
  Strike(*own, 1000, hpType::expl, eParty::spain);
  EXPECT_TRUE(own->sinking);
}
