/*
 * Checks what the port's screens do to the player's gold, crew, standing and buildings. Each scene
 * test enters a port through Arrive, adjusts the shared Player state, calls the handler behind a
 * button and reads that state or the screen's text again. Arrive hands out 1000 gold, from which
 * many of the expected sums follow. Screens that refresh when switched on are hidden between steps
 * and opened again.
 */
#include "PortTest.h"
#include "engine/services/Prefs.h"
#include "harbour/base/Ship_UI_Building.h"
#include "harbour/crew/Ship_UI_Payment.h"
#include "harbour/crew/Window_Crew.h"
#include "harbour/fleet/MerchantsReport.h"
#include "harbour/fleet/Ship_Info.h"
#include "harbour/fleet/Ship_UI_AI_Control.h"
#include "harbour/fleet/Ship_UI_Rename.h"
#include "harbour/port/ChooseParty.h"
#include "harbour/port/Ship_UI_SkipDay.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ai/ShipAI.h"
#include "state/fleet/ShipData.h"
#include "ui/buttons/MUI_click_Effect.h"
#include "ui/conditions/ShowGameCondition.h"

using PortScreensTest = PortTest;

TEST(PortWording, NamesAndFigures) {
  // The three separators become spaces, and sixteen characters remain, with ñ counted as one and
  // no space at the end.
  EXPECT_EQ(Ship_UI_Rename::CutOffName("Señora;del|Mar\\y del Sol"), "Señora del Mar y");
  // One decimal at most, and none when it rounds to zero.
  EXPECT_EQ(Ship_Info::KnotsTextNum(12.04f), "12");
  EXPECT_EQ(Ship_Info::KnotsTextNum(12.06f), "12.1");
  EXPECT_STREQ(Ship_UI_Payment::CoinsKey(22), "tcoins24");
  // 22 takes the form for numbers ending in 2 to 4, but 112 ends in 12, and the teens do not.
  EXPECT_STREQ(Ship_UI_Payment::CoinsKey(112), "tcoins");
}

TEST_F(PortScreensTest, CaptionedFigures) {
  const ManifestPtr ship = Manifest::NewShip(kKetch);
  ship->crew = 20;
  EXPECT_EQ(Ship_Info::CrewText(*ship), "Crew 20 / 24");
  EXPECT_EQ(Ship_Info::HullText(*ship), "Hull 44 + 44");
  EXPECT_EQ(Ship_Info::SpeedText(*ship, false), "Speed 10.5 / 7 kn");
}

TEST_F(PortScreensTest, HiringStopsWhenTheGoldDoes) {
  const ManifestPtr frigate = Arrive(kMaracaibo, {kFrigate});
  const int needed = ShipData::GetMinCrew(kFrigate);
  frigate->crew = needed;
  Player::reputationCaptain = 0;
  Player::SetGold(52);
  Open<Window_Crew>().AddCrew(100);
  // A hand costs 5 here, so 52 gold buys ten of the hundred asked for and leaves 2.
  EXPECT_EQ(frigate->crew, needed + 10);
  EXPECT_EQ(Player::GetGold(), 2);
}

TEST_F(PortScreensTest, LargeTownsOfferAtLeastAsManySailorsAsSmallOnes) {
  constexpr int kRiohacha = 107;
  Arrive(kMaracaibo, {kKetch});
  Player::reputationCaptain = 0;
  const auto offer = [](int town) {
    Player::area = town;
    // No town has area -1, so UpdateCrew takes each call for a new arrival and makes a fresh
    // offer.
    Window_Crew::area = -1;
    Window_Crew::UpdateCrew();
    return Window_Crew::crew;
  };
  // Offers may differ from visit to visit, hence the hundred pairs.
  for (int visit = 0; visit < 100; ++visit) ASSERT_GE(offer(kMaracaibo), offer(kRiohacha));
}

TEST_F(PortScreensTest, NobodyIsStrandedForWantOfHands) {
  const ManifestPtr frigate = Arrive(kMaracaibo, {kFrigate});
  const int needed = ShipData::GetMinCrew(kFrigate);
  // Neither purse pays for a full watch at 5 a hand, yet the ship must reach her minimum. Five
  // clicks check that the help stops there.
  for (const int gold : {0, needed + 3}) {
    frigate->crew = 0;
    Player::SetGold(gold);
    auto& window = Open<Window_Crew>();
    for (int click = 0; click < 5; ++click) window.AddCrew(100);
    EXPECT_EQ(frigate->crew, needed);
    window.object->SetActive(false);
  }
}

TEST_F(PortScreensTest, TheLastShipThatCanSailKeepsTheHandsSheNeeds) {
  const ManifestPtr frigate = Arrive(kMaracaibo, {kFrigate, kKetch});
  const ManifestPtr ketch = Player::GetShipsManifestsInArea(kMaracaibo).back();
  ShipControl::SelectShip(frigate->ship);
  auto& window = Open<Window_Crew>();
  window.AddCrew(-1000);
  // The ketch lies in the same port and can sail, so the frigate may be stripped bare.
  EXPECT_EQ(frigate->crew, 0);
  window.object->SetActive(false);
  ShipControl::SelectShip(ketch->ship);
  // A ship in another area does not count as a way out, so the ketch must now keep her minimum.
  const ManifestPtr outOfReach = Player::AddShip(kKetch);
  outOfReach->area = kMaracaibo + 1;
  Open<Window_Crew>().AddCrew(-1000);
  EXPECT_EQ(ketch->crew, ShipData::GetMinCrew(kKetch));
  Player::RemoveManifest(outOfReach);

  EXPECT_FALSE(frigate->activeShip);
  window.object->SetActive(false);
  ShipControl::SelectShip(frigate->ship);
  Open<Window_Crew>().AddCrew(1000);
  // A ship left idle for want of hands sails with him again once she has them.
  EXPECT_TRUE(frigate->activeShip);
  frigate->Order(false);
  // Losing and regaining the crew must not override an order to stay, unlike the idleness before.
  for (const int hands : {-1000, 1000}) window.AddCrew(hands);
  EXPECT_FALSE(frigate->activeShip) << "She was told to stay.";
}

TEST_F(PortScreensTest, WagesAreOwedForWholeWeeks) {
  const ManifestPtr ketch = Arrive(kMaracaibo, {kKetch});
  Player::day = 20;
  Player::lastPaymentDay = 3;
  auto& wages = *Scene::FindComponent<Ship_UI_Payment>();
  wages.UpdatePaymentText();
  wages.PaymentPay();
  // Day 3 to day 20 is 17 days, so two whole weeks are paid at one gold a hand. The paid-up day
  // moves by 14 to 17, and the three odd days stay owed.
  EXPECT_EQ(Player::GetGold(), 1000 - 2 * ketch->crew);
  EXPECT_EQ(Player::lastPaymentDay, 17);
  wages.PaymentWait();
  // On day 20 that makes six days owed, one short of a week.
  EXPECT_EQ(Player::lastPaymentDay, 14);

  ketch->crew = 40;
  Player::upgrade.Add(eSkill::boss);
  // 40 hands would cost 40 a week; with the skill it is 28.
  EXPECT_EQ(Player::GetCrewPayment(), 28);
}

TEST_F(PortScreensTest, PayDayNamesTheShipsThatRot) {
  Arrive(kMaracaibo, {kKetch, kFrigate});
  Manifest& frigate = *Player::GetShipsManifestsInArea(kMaracaibo).back();
  frigate.crew = 0;
  const int hull = frigate.hull;
  auto& wages = *Scene::FindComponent<Ship_UI_Payment>();
  wages.PaymentWait();
  // With no hands aboard, the frigate loses hull when pay day is put off, and the text must say
  // which ship it was.
  EXPECT_LT(frigate.hull, hull);
  EXPECT_TRUE(Str::Contains(wages.textInfo->text, frigate.myName)) << wages.textInfo->text;
}

TEST_F(PortScreensTest, ALetterOfMarqueNeedsStandingAndGold) {
  Arrive(kMaracaibo, {kKetch});
  int& standing = Player::reputation[size_t(eParty::spain)];
  // This standing suffices for the purchase below, so here it is the 1000 gold that falls short.
  standing = 50;
  auto& politics = Open<ChooseParty>();
  EXPECT_FALSE(politics.buttonBuy->Require<MUI_click_Effect>().IsEnabled());
  politics.BuyLetter();
  EXPECT_EQ(Player::homeParty, eParty::freelancer);

  standing = 19;
  EXPECT_FALSE(politics.IsBuyActive());
  standing = 50;
  Player::SetGold(3001);
  politics.BuyLetter();
  EXPECT_EQ(Player::homeParty, eParty::spain);
  // The letter costs 3000.
  EXPECT_EQ(Player::GetGold(), 1);

  const auto mission = std::make_shared<Mission>();
  mission->type = eMission::killPirates;
  Player::AddMission(mission);
  // Hiding and showing the screen makes it write its text again, now with the mission in force.
  politics.object->SetActive(false);
  politics.object->SetActive(true);
  EXPECT_TRUE(Str::Contains(politics.text->text, "from a governor"));
}

TEST_F(PortScreensTest, AnImpatientSecondClickSkipsNoMoreDays) {
  Arrive(kMaracaibo, {kKetch});
  const int day = Player::day;
  auto& wait = Open<Ship_UI_SkipDay>();
  wait.Skip(3);
  wait.Skip(3);
  // Two clicks of three days each, and only the first counts.
  EXPECT_EQ(Player::day, day + 3);
}

TEST_F(PortScreensTest, FleetOrdersReachEveryShipThatCanObey) {
  const ManifestPtr ketch = Arrive(kMaracaibo, {kKetch, kFrigate});
  const ManifestPtr frigate = Player::GetShipsManifestsInArea(kMaracaibo).back();
  // Only the frigate carries chain shot, so the ketch has to keep her round shot when the order
  // goes out.
  frigate->hold->Add(eCargo::chainball, 100);
  auto& orders = Open<Ship_UI_AI_Control>();
  orders.SetAIType(int(eAI::follow));
  orders.SetAmmo(int(eCargo::chainball));
  EXPECT_EQ(frigate->ship->aiShip->type, eAI::follow);
  EXPECT_EQ(ketch->aiType, eAI::follow);
  EXPECT_EQ(frigate->ship->GetActiveBattery(batteryDirection::right)->GetAmmo(), eCargo::chainball);
  EXPECT_EQ(ketch->ship->GetActiveBattery(batteryDirection::right)->GetAmmo(), eCargo::ball);
}

TEST_F(PortScreensTest, BuildingsCostTheirOwnCurrencyUpToTheirHighestLevel) {
  Arrive(0, {kKetch}, {eBuilding::Warehouse});
  auto& window = *Scene::FindComponent<Ship_UI_Building>(true);
  // Returns the level after one click on the build button, or 0 if nothing stands there.
  const auto build = [&](eBuilding kind) {
    window.InitInt(kind, Player::GetBuildingManifestInThisBase(kind));
    window.OnBuild();
    const ManifestPtr built = Player::GetBuildingManifestInThisBase(kind);
    return built ? built->b_level : 0;
  };
  EXPECT_EQ(build(eBuilding::Tavern), 0) << "needs a rum maker";
  EXPECT_EQ(build(eBuilding::Lighthouse), 0) << "needs a ruby";
  Player::AddRubiesFromOtherSource(1);
  EXPECT_EQ(build(eBuilding::Lighthouse), 1);
  EXPECT_EQ(Player::GetRubyCount(), 0);
  // The fourth click finds the highest level and must neither raise it nor cost anything.
  for (const int level : {1, 2, 3, 3}) EXPECT_EQ(build(eBuilding::Shipyard), level);
  EXPECT_EQ(build(eBuilding::Casino), 0) << "must be unlocked";
  // Three sums for the three shipyard levels. The lighthouse took the ruby and no gold, and the
  // refused buildings took nothing.
  EXPECT_EQ(Player::GetGold(), 1000 - 150 - 100 - 180);
}

TEST_F(PortScreensTest, TheGuildsSalesAreForgottenEvenWhenNotReported) {
  Arrive(0, {kKetch});
  MUI_data::Set(eCheck::showMerchantsAutoInfo, false);
  for (int visit = 0; visit < 6; ++visit) {
    Player::infoMerchantsAutoGold = 300;
    Scene::FindComponent<Ship_UI_Payment>()->StartTask(CheckInfoAboutMerchantsAuto());
    EXPECT_EQ(Player::infoMerchantsAutoGold, 0);
  }
  // Six visits, but the count stops at five, while the sum is cleared each time.
  EXPECT_EQ(Prefs::GetInt("MerchantAutoSettingsInfo"), 5);
}

TEST_F(PortScreensTest, AButtonThatComesAndGoesMovesNoOther) {
  Arrive(kMaracaibo, {kKetch});
  const Object* captain = Scene::Find("CaptainMenu");
  const float place = captain->Position().x;
  Player::AddShip(kKetch);
  RunSeconds(1);
  // Without the extra button on show, the comparison below would prove nothing.
  ASSERT_TRUE(Scene::Find("ExchangeButton")->Require<ShowGameCondition>().IsShown());
  EXPECT_FLOAT_EQ(captain->Position().x, place);
}
