/*
 * Plays out meetings of ships at sea and checks crew, cargo, flags and on-screen advice
 * afterwards. The fixture puts the player's ketch on the open sea, and LayAlongside sets a second
 * ship beside her with a chosen flag and crew. A test then boards through the panel, starts a
 * fight or takes men away, and lets frames or seconds run so that the screens catch up. Most
 * expectations are written relative to the least crew a ketch can sail with. The melee figures at
 * the end need no scene.
 */
#include "PortTest.h"
#include "engine/services/Prefs.h"
#include "harbour/boarding/Melee.h"
#include "harbour/boarding/Ship_UI_Abordage.h"
#include "harbour/boarding/Ship_UI_Fight.h"
#include "harbour/boarding/Window_PickupCargo.h"
#include "harbour/repairs/Window_RepairKit.h"
#include "harbour/trade/CargoHelper.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ai/ShipAI.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/IngameUI.h"
#include "ui/text/Trl.h"

namespace {

class BoardingTest : public PortTest {
protected:
  static constexpr int kOpenSea = 200;

  // The preference marks the lesson on fighting as already given, so it stays out of the tests
  // that are not about it.
  BoardingTest() : own(Arrive(kOpenSea, {kKetch})), minimum(ShipData::GetMinCrew(kKetch)) {
    Prefs::SetInt("BoardingFightExplained", 1);
  }

  /// Returns once the screens have noticed her.
  ManifestPtr LayAlongside(int type, eParty party, int crew) {
    // The hold is emptied and the crew set only after she is spawned, so a test knows exactly what
    // is aboard. Five seconds then give the screens time to find her.
    const ManifestPtr other = Manifest::NewShip(type);
    const Object& ours = *own->ship->object;
    other->SpawnShip(ours.Position() + ours.Right() * 11.0f, ours.EulerAngles().y);
    other->ship->party = party;
    other->ship->object->Send("SetBehaviour", "stay");
    other->hold->Clear();
    other->SetCrew(crew);
    RunSeconds(5);
    return other;
  }

  void CloseMessageBox() {
    RunSeconds(0.5f);
    // The box has two closing buttons, and only those on show are clicked.
    for (Object* button :
         {Scene::Find("MessageBox")->Find("ButtonClose"), Scene::Find("MessageBox")->Find("ButtonClose2")}) {
      if (button->IsActive()) button->Send("Click");
    }
    RunFrames(2);
  }

  // The panel need not be open afterwards: a freed slave ship joins without it.
  static Ship_UI_Abordage& Board() {
    Ship_UI_Abordage::instance->Abordage();
    return *Ship_UI_Abordage::instance;
  }

  ManifestPtr own;
  int minimum;
};

TEST_F(BoardingTest, CaptureMovesOnlyTheMissingHands) {
  const int full = ShipData::GetCrew(*own);
  // Two hands short, two go over; at the minimum or above, nobody does. Each round begins with a
  // full crew and ends with the prize struck from the fleet.
  for (const int crew : {minimum - 2, minimum, minimum + 3, full}) {
    own->SetCrew(full);
    const ManifestPtr prize = LayAlongside(kKetch, eParty::whiteFlag, crew);
    Board().AbordageCaptureShip();
    EXPECT_EQ(prize->GetCrew(), std::max(crew, minimum));
    // Hands are moved, neither made nor lost.
    EXPECT_EQ(own->GetCrew() + prize->GetCrew(), full + crew);
    EXPECT_GE(Player::FindManifestIndex(prize), 0);
    // The reward is 20 in every round, so it does not add up over the captures.
    EXPECT_EQ(Player::captureExp, 20);
    Ship_UI_Abordage::instance->EndAbordage();
    Player::RemoveShip(prize);
    RunFrames(2);
  }
}

TEST_F(BoardingTest, HeIsToldHowManyHandsAPrizeTakes) {
  own->SetCrew(minimum + 2);
  LayAlongside(kKetch, eParty::whiteFlag, 1);
  const Ship_UI_Abordage& screen = Board();
  EXPECT_TRUE(screen.noCaptureShipButton->IsActive());
  // With one man aboard she lacks minimum - 1, and the two above his own minimum are all he can
  // send.
  EXPECT_EQ(screen.prizeNote->text, Trl::GetFormat("tCaptureCrewMissing", minimum - 1, 2));
}

TEST_F(BoardingTest, OnlyTheHandsThatSheCanSpareLieReady) {
  LayAlongside(kFrigate, eParty::whiteFlag, 0);
  const Ship_UI_Abordage& screen = Board();
  Ship_UI_Abordage::instance->AbordageMoveCrew1();
  // Ending the helper at what it proposes sends every spare hand, which leaves his ship at her
  // minimum and still his.
  screen.helper->End();
  EXPECT_EQ(own->GetCrew(), minimum);
  EXPECT_EQ(own->ship->party, eParty::player);
}

TEST_F(BoardingTest, HandsWhoFindNoBerthSaySo) {
  const ManifestPtr prize = LayAlongside(kKetch, eParty::whiteFlag, 1);
  // A full crew leaves no berth, so the note must explain it and the helper must not open.
  prize->SetCrew(ShipData::GetCrew(*prize));
  auto& screen = Board();
  screen.AbordageMoveCrew1();
  EXPECT_EQ(screen.prizeNote->text, Trl::Get("tCrewNoBerth"));
  EXPECT_FALSE(screen.helper->object->IsActive());
}

TEST_F(BoardingTest, ThePanelStaysOpenUntilThePlayerHasAShipAgain) {
  LayAlongside(kFrigate, eParty::whiteFlag, 1);
  own->SetCrew(minimum);
  auto& screen = Board();
  EXPECT_FALSE(screen.CanCaptureShip());
  screen.AbordageMoveCrew1();
  // One hand goes over, so the ketch falls to minimum - 1 while the frigate has only two. Neither
  // can sail, and EndAbordage has to refuse.
  screen.CargoHelperEnd(1);
  screen.EndAbordage();
  EXPECT_TRUE(Ship_UI_Abordage::abordage);
  EXPECT_EQ(screen.prizeNote->text, Trl::Get("tCastOffNoHands"));
  EXPECT_EQ(own->ship->party, eParty::whiteFlag);

  // The same hand comes back, the ketch is at her minimum again and flies his flag, so the panel
  // may close.
  screen.AbordageMoveCrew2();
  screen.CargoHelperEnd(1);
  screen.EndAbordage();
  EXPECT_FALSE(Ship_UI_Abordage::abordage);
  EXPECT_EQ(own->ship->party, eParty::player);
}

TEST_F(BoardingTest, ThePanelClosesWhenTheLastShipStrikesAndNobodyIsLeftToManOne) {
  constexpr int kCrates = 1;
  for (const int other : {kCrates, kKetch}) {
    // The first round costs him his whole crew, so each round loads the scene anew.
    own = Arrive(kOpenSea, {kKetch});
    LayAlongside(other, eParty::whiteFlag, 0);
    const Ship_UI_Abordage& screen = Board();
    EXPECT_TRUE(Ship_UI_Abordage::abordage);
    own->ship->HitCrew(1, false, eParty::spain);
    RunFrames(2);
    // One man lost from a full crew must show at once while the panel is open.
    EXPECT_EQ(screen.crew1->text, fmt::format("{}/{}", ShipData::GetCrew(*own) - 1, ShipData::GetCrew(*own)));
    own->ship->HitCrew(1000, false, eParty::spain);
    RunFrames(2);
    EXPECT_FALSE(Ship_UI_Abordage::abordage);
  }
}

TEST_F(BoardingTest, TheAdviceBesideAnEnemyEndsAsSheStrikesOrSinks) {
  // Looks at the text only while the message is on show, since old words may remain in a hidden
  // one.
  const auto says = [](std::string_view words) {
    return Shows("Message/Text") && Str::Contains(Part("Message/Text").Require<Text>().text, words);
  };
  ManifestPtr enemy = LayAlongside(kKetch, eParty::spain, minimum);
  RunUntil([&] { return says("Grapnels"); });
  // More than any crew here, so nobody is left and she strikes.
  enemy->ship->HitCrew(1000, false, eParty::player);
  RunFrames(2);
  EXPECT_TRUE(says("has struck"));
  EXPECT_TRUE(RunUntil([] { return Shows("BoardButton"); }, 1));
  EXPECT_EQ(Part("BoardButton/Whom").Require<Text>().text, enemy->myName);
  Ship& prize = *enemy->ship;
  prize.Hit(1000, hpType::expl, eParty::player);
  RunFrames(2);
  EXPECT_TRUE(says("last balls sink her"));
  prize.Remove();

  RunSeconds(7);
  // A ship with nobody aboard gets words of her own, without a shot fired.
  enemy = LayAlongside(kKetch, eParty::spain, 0);
  EXPECT_TRUE(says("Not a soul"));
}

TEST_F(BoardingTest, GrapeIsExplainedOnlyBesideAnEnemyWhoStillResists) {
  for (const int crew : {minimum, minimum + 9}) {
    const ManifestPtr enemy = LayAlongside(kKetch, eParty::spain, crew);
    RunSeconds(7);  // Until then she has his attention, and he is told at once that she has struck.
    const auto explains = [] {
      return Shows("Message/Text") && Str::Contains(Part("Message/Text").Require<Text>().text, "stop your grape");
    };
    // One man fewer puts the first enemy at minimum - 1, so she strikes and needs no advice. The
    // second still has minimum + 8 and fights on.
    enemy->ship->HitCrew(1, true, eParty::player);
    RunFrames(2);
    EXPECT_EQ(explains(), crew > minimum);
    // With the rest gone she no longer resists, and the advice must vanish within two frames.
    enemy->ship->HitCrew(1000, true, eParty::player);
    RunFrames(2);
    EXPECT_FALSE(explains());
    enemy->ship->Remove();
  }
}

TEST_F(BoardingTest, PiratesWhoBurnTheirShipRatherThanStrikeAreReported) {
  for (const eParty party : {eParty::spain, eParty::pirate1}) {
    const ManifestPtr enemy = LayAlongside(kKetch, party, minimum + 1);
    // The same loss makes the Spaniard strike and the pirate burn his ship, so the flag alone
    // decides the message.
    enemy->ship->HitCrew(50, false, eParty::player);
    RunFrames(2);
    EXPECT_EQ(Str::Contains(Part("Message/Text").Require<Text>().text, "rather burn"), party == eParty::pirate1);
  }
}

TEST_F(BoardingTest, NobodyBoardsTheShipThatHeHasJustGoneOverTo) {
  const ManifestPtr consort = LayAlongside(kKetch, eParty::player, minimum);
  Player::AddManifest(consort);
  ShipControl::UpdateShips();
  ASSERT_TRUE(Ship_UI_Abordage::instance->IsAShip(consort->ship));
  // With time stopped, the panel has to follow the change of ship by frames alone, not by a timer.
  Time::SetScale(0);
  ShipControl::SelectShip(consort->ship);
  RunFrames();
  // The roles are exchanged: the ship he left is now the one alongside.
  EXPECT_TRUE(Ship_UI_Abordage::instance->IsAShip(own->ship));
}

TEST_F(BoardingTest, EmptyGunsLoadTheShotThatIsHandedOver) {
  const ManifestPtr consort = LayAlongside(kKetch, eParty::player, minimum);
  // LayAlongside has cleared her hold, so her guns start with nothing to load.
  const auto isEmpty = [&] { return consort->ship->GetBattery(batteryDirection::right)->NoAmmo(); };
  EXPECT_TRUE(isEmpty());
  own->hold->Add(eCargo::ball, 40);
  auto& screen = Board();
  screen.PutCargo(int(eCargo::ball));
  screen.CargoHelperEnd(40);
  EXPECT_FALSE(isEmpty());
}

TEST_F(BoardingTest, AFreedSlaveShipJoinsWithoutThePanel) {
  const ManifestPtr slaver = LayAlongside(kKetch, eParty::whiteFlag, 1);
  slaver->ship->SetSlaveShip(true);
  Board();
  EXPECT_FALSE(Ship_UI_Abordage::abordage);
  // She came with one hand and gets a full crew, without any taken by the player through the
  // panel.
  EXPECT_EQ(slaver->GetCrew(), ShipData::GetCrew(*slaver));
  EXPECT_GE(Player::FindManifestIndex(slaver), 0);
}

TEST_F(BoardingTest, AFarLargerCrewBoardsByItselfAndWins) {
  own->SetCrew(minimum + 4);
  LayAlongside(kKetch, eParty::spain, 60);
  // Nobody has called StartFight: the odds of 60 to minimum + 4 bring it on.
  EXPECT_TRUE(Ship_UI_Fight::fight);
  EXPECT_TRUE(ShipAI::holdFire);
  const Ref<Ship> ours = own->ship;
  // A white flag on his own ship is the sign that he has lost.
  EXPECT_TRUE(RunUntil([&] { return ours->party == eParty::whiteFlag; }, 8));
  // Guns may fire again only shortly after the end, and no advice may follow about the ship that
  // beat him.
  RunSeconds(0.7f);
  EXPECT_FALSE(ShipAI::holdFire);
  EXPECT_FALSE(Shows("Message/Text")) << "advice on how to board the victor";
}

TEST_F(BoardingTest, HowToFightIsToldUntilHeHasStruckABlow) {
  // Undoes what the fixture has set, so the lesson counts as not yet given.
  Prefs::DeleteKey("BoardingFightExplained");
  Player::upgrade.Add(eSkill::hooks);
  own->SetCrew(minimum + 20);
  auto& screen = *Scene::FindComponent<Ship_UI_Fight>();
  const auto isTold = [&](bool strikes) {
    const ManifestPtr enemy = LayAlongside(kKetch, eParty::spain, minimum + 20);
    screen.StartFight();
    RunSeconds(1);
    // Read before the blow, because striking is what ends the lesson for good.
    const bool told = screen.lesson->IsActive();
    if (strikes) screen.Fight(0);
    enemy->ship->Remove();
    return told;
  };
  // The first fight passes without a blow, so the second must teach again. He strikes in that one,
  // and the third is silent.
  EXPECT_TRUE(isTold(false));
  EXPECT_TRUE(isTold(true)) << "the first fight was over too soon";
  EXPECT_FALSE(isTold(true));
}

TEST_F(BoardingTest, WhereAGhostShipLiesDecidesWhatIsFoundAboard) {
  Player::upgrade.Add(eSkill::hooks);
  const auto grappleGhostAt = [&](float x) {
    const ManifestPtr ghost = LayAlongside(kKetch, eParty::spain, 0);
    ghost->hold->Add(eCargo::rum, 1);
    // No frame runs between the move and StartFight, so the screens still take her to be
    // alongside.
    ghost->ship->object->SetPosition({x, 0, 2000});
    Scene::FindComponent<Ship_UI_Fight>()->StartFight();
    CloseMessageBox();
    return ghost;
  };

  // In these cases the last digit of the whole part of x decides: 0 nothing, 1 gold, 2 disease, 3
  // an ambush, 4 a map.
  const ManifestPtr empty = grappleGhostAt(0.5f);
  EXPECT_EQ(empty->ship->party, eParty::whiteFlag);
  EXPECT_EQ(empty->hold->GetTotalWeight(), 0);

  grappleGhostAt(101);
  // The find is 200, on top of the 1000 that Arrive gives.
  EXPECT_EQ(Player::gold, 1200);

  const int hands = own->GetCrew();
  const ManifestPtr plague = grappleGhostAt(202);
  EXPECT_EQ(own->GetCrew(), hands - 5);
  // Her manifest may have let go of the ship or still hold a dead one; either will do.
  EXPECT_FALSE(plague->ship && plague->ship->IsAlive());

  grappleGhostAt(304);
  EXPECT_TRUE(Player::HaveTreasureMap());
  EXPECT_FALSE(Ship_UI_Fight::fight);

  const ManifestPtr trap = grappleGhostAt(403);
  // She was laid alongside with nobody, so these men have come out of hiding.
  EXPECT_GT(trap->GetCrew(), minimum);
  EXPECT_TRUE(Ship_UI_Fight::fight);
  EXPECT_FALSE(IngameUI::IsVisible());
}

TEST_F(BoardingTest, APirateIsSearchedForAMapOnce) {
  const ManifestPtr pirate = LayAlongside(kKetch, eParty::whiteFlag, minimum);
  pirate->ship->SetPartyBeforWhiteFlag(eParty::pirate1);
  Board().EndAbordage();
  EXPECT_TRUE(pirate->ship->DidCheckedFindTreasureMapInCapturedShip());
  // Either outcome of the first search is accepted. Twenty more visits must not change it.
  const bool found = Player::HaveTreasureMap();
  for (int visit = 0; visit < 20; ++visit) Board().EndAbordage();
  EXPECT_EQ(Player::HaveTreasureMap(), found);
}

TEST_F(BoardingTest, GrapnelsHaulTheShipsTogether) {
  Player::upgrade.Add(eSkill::hooks);
  own->SetCrew(500);
  const ManifestPtr enemy = LayAlongside(kKetch, eParty::spain, 20);
  Object& theirs = *enemy->ship->object;
  const Object& ours = *own->ship->object;
  theirs.SetPosition(ours.Position() + ours.Right() * 40.0f);
  Scene::FindComponent<Ship_UI_Fight>()->StartFight();
  RunSeconds(5);
  // From 40 apart they are drawn to about 20 within five seconds.
  EXPECT_NEAR(Distance(theirs.Position(), ours.Position()), 20, 2);
}

TEST_F(BoardingTest, WoodGoesToTheWeakerSideAndAKitIsNotWastedOnAScratch) {
  own->hull = own->hullLeft = 20;
  own->hold->Clear();
  own->hold->Add(eCargo::wood, 1);
  auto& window = Open<Window_RepairKit>();
  window.RepairHull();
  EXPECT_EQ(own->hull, 20) << "without the skill";
  Player::upgrade.Add(eSkill::woodCraft);
  // The hold has one piece of wood. It yields five points over both calls, three for one side and
  // two for the other: 20 + 20 becomes 23 + 22.
  window.RepairHull();
  window.RepairHull();
  EXPECT_EQ(own->hull, 23);
  EXPECT_EQ(own->hullLeft, 22);

  Player::special.SetRepairKitCount(2);
  window.RepairNow();
  EXPECT_EQ(own->hullLeft, 44);
  // One point below the full 44 is a scratch, so the second kit must remain.
  own->hull = 43;
  window.RepairNow();
  EXPECT_EQ(Player::special.GetRepairKitCount(), 1);
}

TEST_F(BoardingTest, TheFightButtonWarnsOfFirearmsAndPoorOdds) {
  Player::upgrade.Add(eSkill::hooks);
  own->SetCrew(minimum + 16);
  const ManifestPtr enemy = LayAlongside(kKetch, eParty::spain, minimum + 8);
  const auto& screen = *Scene::FindComponent<Ship_UI_Fight>();
  const auto odds = [&](bool firearms) {
    enemy->upgrade = Upgrade();
    if (firearms) enemy->upgrade.Add(eUpgrade::weapon1);
    RunSeconds(1);
    return Str::Replace(screen.odds->text, "\n", " ");
  };
  // The button counts only men above the minimum: (minimum + 16) against (minimum + 8) reads as 16
  // against 8.
  EXPECT_EQ(odds(false), "16 men against 8");
  EXPECT_EQ(odds(true), "Poor odds! 16 men against 8 with firearms");
}

TEST_F(BoardingTest, ThePickUpNoticeGoesWithinThreeSeconds) {
  Window_PickupCargo::Show(eCargo::rum, 7);
  const auto& notice = *Scene::FindComponent<Window_PickupCargo>();
  RunSeconds(1.9f);
  EXPECT_TRUE(notice.text->object->IsActive());
  EXPECT_EQ(notice.text->text, "x7");
  // Now 3.1 seconds have passed in all.
  RunSeconds(1.2f);
  EXPECT_FALSE(notice.text->object->IsActive());
}

TEST(MeleeTest, BlowsCooldownsAndGhosts) {
  EXPECT_FLOAT_EQ(Melee::PlayerBlow(100, 100, 0).least, 1.4f);
  EXPECT_FLOAT_EQ(Melee::PlayerBlow(100, 100, 0).most, 8);
  // Sixty more men on his side lift the hardest blow from 8 to 10.
  EXPECT_FLOAT_EQ(Melee::PlayerBlow(160, 100, 0).most, 10);
  EXPECT_FLOAT_EQ(Melee::EnemyBlow(100, 160, 0).most, 11);
  EXPECT_EQ(Melee::WithLeadership(1, true, true), 3);
  EXPECT_FLOAT_EQ(Melee::Cooldown(4, 0), 6.98f);
  // The sign and the fraction do not matter: 12 ends in 2, which is disease as at x = 202. The
  // flag turns that into an empty ship.
  EXPECT_EQ(Melee::GhostAt(-12.7f, false), Melee::Ghost::disease);
  EXPECT_EQ(Melee::GhostAt(-12.7f, true), Melee::Ghost::empty);
}

}  // namespace
