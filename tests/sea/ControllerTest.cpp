/*
 * Checks the sea scene's dialogs and notices through Mission_UI: message boxes, result windows,
 * the map button, saving, rewards and multiplayer displays. The Controller fixture adds a recorder
 * for box answers and a reader for visible buttons to what SeaTest offers. Mission_UI is called
 * mostly through static functions, while its current instance belongs to the sea scene, so nearly
 * all tests put to sea first. Where a scene must be replaced, a Ref to the old instance turns
 * empty and tells the test so.
 */
#include "SeaTest.h"
#include "engine/services/Device.h"
#include "engine/services/Prefs.h"
#include "frame/platform/Platform.h"
#include "sea/hud/Ship_HP_bar.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/text/Trl.h"

namespace {

class Controller : public SeaTest {
protected:
  // The handlers made here all append to the same list, so a test can tell how many boxes were
  // answered and in what order. They hold a pointer to the fixture and must not be called after it
  // is gone.
  Mission_UI::Answer Record() {
    return [this](bool answer) { answers.push_back(answer); };
  }

  // Cuts the six letters of "Button" off the names, so ButtonYes3 becomes Yes3. The names come in
  // the order of the box's children, which the expected strings have to match.
  static std::string ShownButtons() {
    std::vector<std::string> names;
    for (const Object* part : Part("MessageBox").Children()) {
      if (part->IsActive() && part->name.starts_with("Button")) names.push_back(part->name.substr(6));
    }
    return Str::Join(names, " ");
  }

  std::vector<bool> answers;
};

// There is no PutToSea here on purpose: the calls must return quietly without a scene, and the box
// must not report an answer that nobody gave.
TEST_F(Controller, DoesNothingOutsideTheSeaScene) {
  Mission_UI::MessageBox("tOK", true, Record());
  Mission_UI::MessageInfo("news", 1, true);
  Mission_UI::SetVictoryText("spoils");
  Mission_UI::Victory();
  Mission_UI::Defeat();
  Mission_UI::Draw();
  Mission_UI::MultiplayerLostShips();
  Mission_UI::ShowTimeLimit(true, "1:00", true);
  Mission_UI::ShowRacingScore(true, "Lap", "1. Anne");
  Mission_UI::OnReceivedMultiplayerChat("ahoy", false);
  EXPECT_FALSE(Mission_UI::IsClosingGame());
  EXPECT_FALSE(Mission_UI::IsMapAvailable());
  EXPECT_TRUE(answers.empty());
}

TEST_F(Controller, MessageBoxShowsTheButtonsOfItsLayout) {
  struct Case {
    bool yesno, hide, replaced;
    const char* buttons;
  };
  PutToSea();
  Mission_UI& ui = *Mission_UI::inst;
  // The first flag picks Yes and No or a lone Close. A box that does not hide the HUD uses the
  // buttons ending in 2; the set ending in 3 needs both other flags and exists for Yes and No
  // alone, so the third row gets the ordinary Close.
  for (const Case& c : {Case{true, true, true, "Yes3 No3"},
                        {true, true, false, "Yes No"},
                        {false, true, true, "Close"},
                        {true, false, false, "Yes2 No2"},
                        {false, false, false, "Close2"}}) {
    ui.StartTask(ui.MessageBoxNoTranslate3("?", c.yesno, nullptr, false, c.hide, c.replaced, false, true));
    EXPECT_EQ(ShownButtons(), c.buttons);
  }
  Click("ButtonClose2");
  EXPECT_TRUE(Shows("HUD")) << "an earlier box hid it";
}

TEST_F(Controller, OnlyTheLastBoxIsAnsweredAndItsAnswerMayOpenAnother) {
  PutToSea();
  // This box is replaced before it is answered, so its recorder must stay silent. The next one
  // opens another box from within its own answer, and closing the first must not take the second
  // down with it.
  Mission_UI::MessageBoxNoTranslate("dropped", true, Record());
  Mission_UI::MessageBoxNoTranslate("first", true,
                                    [this](bool) { Mission_UI::MessageBoxNoTranslate("second", false, Record()); });
  Click("ButtonNo");
  EXPECT_EQ(TextOf("MessageBox/Text"), "second");
  EXPECT_FALSE(Shows("HUD"));

  // The back key answers the box with true. The direct No that follows finds no open box, so the
  // list must still hold a single entry.
  Press(Key::Escape);
  Mission_UI::inst->OnClickMessageBoxNo();
  EXPECT_EQ(answers, std::vector<bool>{true});
  EXPECT_TRUE(Shows("HUD"));
  EXPECT_FALSE(Shows("Menu")) << "the back key closed the box and did no more";
}

TEST_F(Controller, BoxOverAWindowLeavesTheHudToThatWindow) {
  PutToSea();
  Mission_UI::Victory();
  Mission_UI::MessageBoxNoTranslate("over it");
  // The last argument makes this box wait its turn instead of replacing the one on screen. It has
  // to stay back while the victory window is open, even after the box above that window has been
  // closed.
  Mission_UI::MessageBoxNoTranslate("patient", false, nullptr, true);
  RunSeconds(1);
  Click("ButtonClose");
  EXPECT_FALSE(Shows("HUD"));

  Click("VictoryWindow/Continue");
  RunSeconds(0.3f);
  EXPECT_TRUE(Shows("MessageBox"));
  EXPECT_EQ(TextOf("MessageBox/Text"), "patient");
}

TEST_F(Controller, InfoLineCoversTheWarningStripForAWhile) {
  PutToSea();
  Mission_UI::ShowMultiplayerWarningMessage("Turn back");
  // With false as the last argument a click on Skip does not dismiss the line. It runs its full
  // second, and the warning, hidden meanwhile but not lost, returns afterwards.
  Mission_UI::MessageInfo("news", 1, false);
  Click("InfoLine/Anchor Upper_Center/Skip");
  EXPECT_TRUE(Shows("InfoLine"));
  EXPECT_FALSE(Shows("MatchWarning"));
  RunSeconds(1.1f);
  EXPECT_FALSE(Shows("InfoLine"));
  EXPECT_TRUE(Shows("MatchWarning"));
}

TEST_F(Controller, VictoryLowersTheSpyglassAndOffersTheMap) {
  PutToSea();
  // The map is hidden first so that its return can be put down to the victory. Disabling it
  // afterwards must win over that.
  Mission_UI::HideMap();
  Press(Key::F);
  Mission_UI::Victory();
  EXPECT_TRUE(Shows("VictoryWindow"));
  EXPECT_FALSE(ShipControl::ZoomIsOn() || Shows("HUD"));
  EXPECT_TRUE(Mission_UI::IsMapAvailable());
  Mission_UI::DisableMap();
  EXPECT_FALSE(Mission_UI::IsMapAvailable());
}

TEST_F(Controller, WhyTheChartIsClosedStandsOnlyUntilItOpens) {
  PutToSea();
  Mission_UI::DisableMap();
  Click("MapButton/NoMap");
  RunFrames();
  // Looks at the text object's own switch, so the result does not depend on whether its parents
  // are shown.
  EXPECT_TRUE(Message::inst->text->object->IsActiveSelf());
  Mission_UI::EnableMap();
  RunFrames();
  EXPECT_FALSE(Message::inst->text->object->IsActiveSelf());
}

TEST_F(Controller, DefeatLeadsBackToTheSaveEvenFromAPause) {
  Player::AddShip(kKetch);
  Player::gold = 500;
  // The save holds 500 gold, and the 3 set after it stands for progress that defeat must undo.
  // Reading 500 at the end proves that the save was loaded.
  Player::StoreGameSave(Player::GetSaveString());
  PutToSea();
  Player::gold = 3;
  Time::SetScale(0);
  const Ref<Mission_UI> first = Mission_UI::inst;
  Mission_UI::Defeat();
  Click("DefeatWindow/BackToPort");

  // Leaving has already begun, so a new box must be refused. Time is stopped as well, which means
  // that the change of scene may not depend on running game time.
  Mission_UI::MessageBoxNoTranslate("too late");
  EXPECT_FALSE(Shows("MessageBox"));
  EXPECT_TRUE(RunUntil([&] { return !first; }, 2));
  EXPECT_EQ(Player::gold, 500);
  EXPECT_FALSE(Mission_UI::IsClosingGame());
}

// Two seconds with the HUD hidden must leave the old instance alive. Showing it again is the sole
// change before the reload is expected.
TEST_F(Controller, ReloadWaitsForTheHud) {
  PutToSea();
  const Ref<Mission_UI> first = Mission_UI::inst;
  IngameUI::Hide();
  first->ReloadGameLevelAFterDialogs();
  RunSeconds(2);
  ASSERT_TRUE(first);
  IngameUI::Show();
  EXPECT_TRUE(RunUntil([&] { return !first; }, 2));
}

TEST_F(Controller, SaveIsDeletedOnlyAfterTwoConfirmations) {
  Player::StoreGameSave(Player::GetSaveString());
  PutToSea();
  // The first pass refuses at the second question and the next pass agrees. The check at the top
  // of the loop is what proves, on the second pass, that the refusal kept the save.
  for (const char* second : {"ButtonNo3", "ButtonYes3"}) {
    EXPECT_TRUE(Player::HaveGameSave());
    Mission_UI::inst->OnDeleteSave();
    Click("ButtonYes");
    Click(second);
  }
  RunFrames();
  EXPECT_FALSE(Player::HaveGameSave());
  EXPECT_EQ(Scene::Name(), "mainmenu");
}

// Both rewards arrive before there is a sea scene, so they are added up in the preferences as 30 +
// 12 = 42. Three seconds at sea must not pay them out.
TEST_F(Controller, OfferWallGoldAddsUpUntilAPortPaysIt) {
  Mission_UI::AddRewardFromAdNetworkOfferWall(30);
  Mission_UI::AddRewardFromAdNetworkOfferWall(12);
  PutToSea();
  RunSeconds(3);
  // Reading the preferences afresh shows that the sum was really stored and would survive a
  // restart.
  Prefs::Reload();
  EXPECT_EQ(Prefs::GetInt("AdNetworkOfferWallValue"), 42);

  const int gold = Player::gold;
  EnterPort();
  PutToSea();
  RunSeconds(4);
  EXPECT_EQ(Player::gold, gold + 42);
  // The key must go along with the payment, or the same 42 would be paid again at the next port.
  EXPECT_FALSE(Prefs::HasKey("AdNetworkOfferWallValue"));
}

TEST_F(Controller, OpensOnlyWebAddressesAsThePrivacyPage) {
  PutToSea();
  std::vector<std::string> opened;
  // The opener is replaced by a recorder, so nothing leaves the test. Even an address with the
  // store's own scheme must be turned away here, and of four addresses one is opened.
  Device::storeScheme = "market";
  Device::urlOpener = [&](const std::string& url) { opened.push_back(url); };
  for (const char* url : {"file:///etc/passwd", "market://details", "; reboot", "https://example.org/privacy"}) {
    Mission_UI::inst->OnPrivacyURLReceived(url);
  }
  EXPECT_EQ(opened, std::vector<std::string>{"https://example.org/privacy"});
}

TEST_F(Controller, MatchResultShowsTheFiguresAndDimsAnUnearnedVictory) {
  PutToSea();
  MultiplayerGame& match = PretendMatch(eMultiGameType::eMultiGameTypePvE);
  // The fraction is cut off and not rounded, so 12.9 is shown as 12. A victory factor of 1 adds
  // nothing, so it is hidden and the victory line is drawn at half strength.
  match.totalDealtDamage_sail = 12.9f;
  match.totalReceivedDamage_crew = 7;
  match.finishMissionTotalRewardGold = 340;
  match.finishMissionVictoryMultiplication = 1;
  Mission_UI::Draw();

  EXPECT_FALSE(Shows("DefeatWindow"));
  EXPECT_EQ(TextOf("MatchResult/Title"), Trl::Get("tMultiplayerMissionDraw"));
  EXPECT_EQ(TextOf("MatchResult/Damage/Sails/Dealt"), "12");
  EXPECT_EQ(TextOf("MatchResult/Damage/Crew/Taken"), "7");
  EXPECT_EQ(TextOf("MatchResult/Rewards/Total/Value"), "340");
  EXPECT_FALSE(Shows("MatchResult/Rewards/Victory/Factor") || Shows("MatchResult/Rewards/Score/Value"));
  EXPECT_EQ(Part("MatchResult/Rewards/Victory/Value").Require<Text>().color.a, 0.5f);
  // Unequal means that exactly one of the two buttons is offered.
  EXPECT_NE(Shows("MatchResult/Leave"), Shows("MatchResult/Revenge"));
}

TEST_F(Controller, StandingsGrowToTheLeftAndFoldAway) {
  PutToSea();
  const Object& plate = Part("Standings/Plate");
  // The position is the plate's centre, so half its size leads to the top right corner. To keep
  // that corner still, a plate that grows by 2 in width must move its centre 1 to the left.
  const auto topRight = [&] { return Vec2(plate.LocalPosition() + plate.LocalScale() / 2.0f); };
  const Vec2 corner = topRight();
  const Vec3 folded = plate.LocalScale();
  Mission_UI::ShowRacingScore(true, "Standings", "1. A captain with a very long name indeed\n2. Anne\n3. Mary");
  const Vec3 open = plate.LocalScale();
  EXPECT_TRUE(open.x > folded.x && open.y > folded.y);
  EXPECT_LT(Distance(topRight(), corner), 0.001f);

  Click("Standings/Toggle");
  // Folding gives back the height alone; the width stays as the longest line made it.
  EXPECT_EQ(plate.LocalScale(), WithY(open, folded.y));
  EXPECT_FALSE(Shows("Standings/Text"));
}

TEST_F(Controller, ChatThatCannotBeSeenBlinksItsButtonAndLeavesItVisible) {
  PutToSea();
  Mission_UI::inst->SetShowChatOnScreen(false);
  Mission_UI::OnReceivedMultiplayerChat("ahoy", false);
  const auto& icon = Part("MatchResult/Chat/Icon").Require<Renderer>();
  // A flash counts once the icon has gone off and come on again. The loop ends when two seconds
  // pass without the next change, so it also catches a blinking that goes on too long.
  int flashes = 0;
  while (RunUntil([&] { return !icon.IsEnabled(); }, 2) && RunUntil([&] { return icon.IsEnabled(); }, 2)) ++flashes;
  EXPECT_EQ(flashes, 5);
  EXPECT_TRUE(icon.IsEnabled());
}

TEST_F(Controller, ShowConditionsFollowTheBuildAndTheView) {
  PutToSea();
  // The condition is sent by name to the object, which writes its result into the struct passed
  // along, so a wrong name cannot pass for a plain false.
  const auto holds = [](Object* judge, const std::string& name) {
    GameConditionResult condition;
    judge->SendRequired("GameCondition_" + name, condition);
    return condition.result;
  };
  Object* controller = Mission_UI::inst->object;
  for (const bool forGold : {true, false}) {
    Platform::inappsForGold = forGold;
    EXPECT_EQ(holds(controller, "IsInappsForGold"), forGold);
    EXPECT_NE(holds(controller, "IsInappsForMoney"), forGold);
  }
  EXPECT_FALSE(holds(controller, "CanShowPCAccelerometer"));
  EXPECT_TRUE(holds(Command().object, "IsTopViewOff"));
  EXPECT_FALSE(holds(Command().object, "IsTopViewDisabled"));

  auto& plate = Part("EnemyPlate").Require<Ship_HP_bar>();
  // A caption of two lines has no ping and one of three lines has. Both parameters are tried on
  // each, and just the one that matches the caption may hold.
  for (const auto& [caption, line] : {std::pair{"Ketch\nAnne", "0"}, {"Ketch\nAnne\nPing 300", "1"}}) {
    plate.text->text = caption;
    for (const std::string param : {"0", "1"}) {
      GameConditionResult condition;
      condition.param = param;
      plate.GameCondition_CanShowPlatePing(condition);
      EXPECT_EQ(condition.result, param == line) << caption;
    }
  }
}

}  // namespace
