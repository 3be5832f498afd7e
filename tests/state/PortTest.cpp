/*
 * Loads the real sea scene and plays through the rules that join the player's state to live ships,
 * the HUD and its windows. Most tests set the task, gold or fleet first and then call EnterPort,
 * so the scene starts from that state. ReachesTask keeps running frames with the HUD shown until
 * the story arrives at a step.
 */
#include "CareerTest.h"
#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/daily/ChallangeOfTheDay.h"
#include "ui/buttons/ClickActions.h"
#include "ui/hints/IngameUI.h"

namespace {

/// The rules that need live ships and screens, in the real sea scene in port.
class PortTest : public CareerTest {
protected:
  PortTest() {
    // The chart holds plain pointers to these places, which loading a scene would otherwise leave
    // dangling.
    for (const Location* place : Map::locations) place->object->KeepAcrossScenes();
    MoveFleetTo(kSpanishTown);
  }

  void EnterPort() {
    Scene::Load("sea");
    ASSERT_TRUE(RunUntil([] { return ShipControl::GetShip() != nullptr; }));
    RunFrames(5);
  }

  /// Keeps the HUD up, as a player does who closes each task's window.
  bool ReachesTask(eTask step) {
    // False means that the whole waiting time went by without the step, so expecting false also
    // shows that the story stays where it is.
    return RunUntil([&] {
      IngameUI::Show();
      return Player::task == step;
    });
  }
};

TEST_F(PortTest, SceneThatStartsWithoutAFleetGoesBackToTheSave) {
  Player::Save();
  EnterPort();
  Player::manifest[0]->DespawnShip();
  // With the fleet gone, StartMission2 has only the save written at the top of the test to return
  // to.
  Player::manifest = {};
  Player::StartMission2();
  EXPECT_TRUE(TakeError("No manifest in start mission"));
  ASSERT_EQ(Player::manifest.size(), 1u);
  EXPECT_EQ(Player::manifest[0]->typeID, Player::defaultShipTypeID);
  EXPECT_TRUE(Player::manifest[0]->ship);
}

TEST_F(PortTest, SellingTheSalvageBuysALeakyKetch) {
  Player::task = eTask::sailBackToMaracaibo;
  const ManifestPtr sloop = Player::manifest[0];
  sloop->hold->Add(eCargo::rum, 2);
  EnterPort();
  ASSERT_TRUE(ReachesTask(eTask::sellAllCargo));
  // Two casks of rum are still aboard, and they hold the story at this step until the hold is
  // cleared.
  EXPECT_FALSE(ReachesTask(eTask::repairYourShip));

  sloop->hold->Clear();
  ASSERT_TRUE(ReachesTask(eTask::repairYourShip));
  RunFrames(5);
  ASSERT_EQ(Player::manifest.size(), 1u);
  Manifest& ketch = *Player::manifest[0];
  const int whole = ShipData::GetHull(ketch);
  EXPECT_EQ(std::tuple(ketch.typeID, ketch.hull, ketch.hullLeft, Player::GetGold()),
            std::tuple(304, whole - 10, whole - 15, 60));
  // Control must pass to the new ketch, and the sloop must lose her ship in the scene.
  EXPECT_EQ(ShipControl::GetShip(), ketch.ship.get());
  EXPECT_FALSE(sloop->ship);

  ketch.AddUpgrade(eUpgrade::hp1);
  ASSERT_TRUE(ReachesTask(eTask::sailToCargo2));
  EXPECT_TRUE(Player::HasMissionInArea(260));
}

TEST_F(PortTest, BeginnerWhoHasSquanderedHisMoneyCanStillFollowHisOrders) {
  Manifest& ship = *Player::manifest[0];
  const auto receivesHelp = [this] {
    const int gold = Player::GetGold();
    return RunUntil([&] {
      IngameUI::Show();
      return Player::GetGold() > gold;
    });
  };
  Player::task = eTask::equipYourShip;
  Player::SetGold(10);
  ship.hold->Add(eCargo::ball, 40);
  EnterPort();
  EXPECT_FALSE(receivesHelp()) << "he has enough for the missing shot";
  // Help begins just below the price of what is missing: 10 is enough, 9 is not.
  Player::SetGold(9);
  const ManifestPtr consort = Player::AddShip(Player::defaultShipTypeID);
  // Goods on any ship of the fleet are taken into account, so help comes only after the consort
  // and her shot are gone.
  consort->hold->Add(eCargo::ball, 1);
  EXPECT_FALSE(receivesHelp()) << "he has only shifted his goods";
  Player::RemoveShip(consort);
  EXPECT_TRUE(receivesHelp());

  Player::task = eTask::repairYourShip;
  Player::SetGold(0);
  ship.hull = 10;
  ASSERT_TRUE(receivesHelp());
  // The gift must cover two coins for each missing point: with a full hull of 60 that is 2 * (60 -
  // 10) = 100.
  EXPECT_GE(Player::GetGold(), 2 * (ShipData::GetHull(ship) - 10));
}

TEST_F(PortTest, StoryStopsAtTheFirstGoalNotReached) {
  // Base 4 and map 3 are already reached, so the story runs on through map3 and base4 but waits at
  // map4 for a further chart.
  Player::task = eTask::base3;
  Player::maxBaseArea = 4;
  Player::maxMap = 3;
  EnterPort();
  for (const eTask step : {eTask::map3, eTask::base4, eTask::map4}) ASSERT_TRUE(ReachesTask(step));
  EXPECT_FALSE(ReachesTask(eTask::base5));
}

TEST_F(PortTest, NewOrdersWaitForAPort) {
  Player::task = eTask::gold300;
  Player::AddGold(300);
  // The gold is there, but area 267 is no port, so the task must not move on.
  MoveFleetTo(267);
  EnterPort();
  EXPECT_FALSE(ReachesTask(eTask::nextMap));
  MoveFleetTo(101);
  EnterPort();
  ASSERT_TRUE(RunUntil([] { return ShipControl::GetShip(); }));
  // These frames let the reached goal be noted before the gold is spent.
  RunFrames(2);
  Player::SetGold(0);  // Spent on the shot that the same orders recommend.
  EXPECT_TRUE(ReachesTask(eTask::nextMap));
}

TEST_F(PortTest, ShipSentAwayLeavesItsBerthAndComesBackToIt) {
  Player::maxBaseArea = 0;
  MoveFleetTo(0);
  const ManifestPtr trader = Player::AddShip(403);
  EnterPort();
  const Vec3 berth = trader->ship->object->Position();
  Player::SendShipToIndependentMission(trader->ship, eIndependentMissionType::safeTrade);
  RunFrames(2);
  EXPECT_FALSE(trader->ship);

  Player::AddDays(1);
  Player::ReturnShipFromIndependentMission(trader->uid);
  // She is expected back at her berth only after this further day and the step that follows.
  Player::AddDays(1);
  Player::StepShipsOnIndependentMissions();
  ASSERT_TRUE(trader->ship);
  EXPECT_LT(Distance(trader->ship->object->Position(), berth), 5);
}

TEST_F(PortTest, ShipBookLeavesNoTraceInTheFleetOrTheSave) {
  EnterPort();
  Ship* own = ShipControl::GetShip();
  // Taken before the book opens and compared while its ships are on show, so they must stay out of
  // the save at that time too.
  const std::string save = Player::GetSaveString();
  Player::OnSetShipBookMode(true);
  for (const int typeID : {1281, 981}) {
    Player::CreateShipBookShip(typeID);
    RunFrames(4);
  }
  EXPECT_EQ(ShipControl::GetShip()->manifest->myName, "USS Constitution");
  EXPECT_EQ(Player::GetSaveString(), save);
  Player::OnSetShipBookMode(false);
  RunFrames(2);
  EXPECT_EQ(Player::manifest.size(), 1u);
  EXPECT_EQ(ShipControl::GetShip(), own);
}

TEST_F(PortTest, OldColourListGrowsWhenItsShipIsLaunched) {
  // Seven colours are fewer than a launched ship uses; the launch must lengthen the list to one of
  // the sizes accepted below.
  Player::manifest[0]->customColors = std::vector<Color>(7, kWhite);
  EnterPort();
  const std::vector<Color>& colors = *Player::manifest[0]->customColors;
  EXPECT_TRUE(colors.size() == 8 || colors.size() == 11);
}

TEST_F(PortTest, GridShowsHeldGoodsWithTheirPricesAndCallsBack) {
  EnterPort();
  CargoHold& hold = *Player::manifest[0]->hold;
  hold.Add(eCargo::rum, 3);
  Player::cheapCargo = eCargo::rum;
  Object* caller = Build(R"(<Object name="Shop"><MUI_click_CallFunction_Int/></Object>)");
  Object* grid = hold.Show(kZero, caller, "MUI_SetParam", true);
  const Text& price = grid->Find("rum/Price")->Require<Text>();
  EXPECT_EQ(grid->Find("rum/Text")->Require<Text>().text, "3");
  // Cheap rum sells at 6 in green. After ResetShopButtons the same label shows the ordinary 11, so
  // it is updated in place.
  EXPECT_EQ(std::tuple(price.text, price.color), std::tuple("6", Rgb(0, 1, 0)));
  EXPECT_EQ(grid->Find("sugar"), nullptr);
  hold.ResetShopButtons();
  EXPECT_EQ(price.text, "11");

  for (Object* place : grid->Children()) place->Send("Click");
  RunFrames(2);
  EXPECT_EQ(caller->Require<MUI_click_CallFunction_Int>().param, int(eCargo::rum));
}

TEST_F(PortTest, ChallengeMetPaysOneRubyAndSaves) {
  // The challenge bears the current date, since one of another day would be skipped.
  Prefs::SetString("ChallangeOfTheDay", fmt::format("5;{};4,1", DateTime::Now().ToString()));
  EnterPort();
  IngameUI::Show();
  // The second find comes after the goal is met and must not earn another ruby.
  for (int find = 0; find < 2; ++find) {
    ChallangeOfTheDay::instance->OnTreasureFound();
    RunFrames(5);
  }
  // Nothing here calls Save, so the ruby survives only if paying it also stored the game.
  Restart();
  EXPECT_EQ(Player::GetRubyCount(), 1);
}

}  // namespace
