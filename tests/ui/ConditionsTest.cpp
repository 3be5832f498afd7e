/*
 * Checks the components that show or hide objects by place, rules, preferences, task and pause,
 * and the line of news that Message fills. Oracle plays the game code that a condition asks by
 * method name, and a test changes its truth to turn the answer round. Player, Map, Prefs and Time
 * are shared by the whole process, so a test sets what it needs before it builds its objects.
 */
#include "UiTest.h"
#include "engine/physics/Collider.h"
#include "engine/services/Prefs.h"
#include "sea/camera/CameraMovement.h"
#include "state/Player.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

class Oracle : public Component {
public:
  std::string truth;

  // With truth still empty, the question "windy" gets a no, so the predicate fails at first.
  void GameCondition_Is(GameConditionResult& question) const { question.result = question.param == truth; }
};
COMPONENT(Oracle, MESSAGES(GameCondition_Is));

class Conditions : public UiTest {
protected:
  /// What the line of news says; empty while it is off.
  std::string Line() {
    // This frame lets the line catch up, and also uses up a sixtieth of a second of the messages'
    // time.
    RunFrames();
    return Named("Message/Text")->IsActive() ? TextOf("Message/Text") : "";
  }
};

TEST_F(Conditions, TheWrongPlaceDestroysAndAFailingPredicateOnlyHides) {
  Player::area = 200;
  Show(R"(<Object name="Oracle"><Oracle/></Object>
          <Object name="InPort"><ShowGameCondition showInBase="true" showInTown="true"/></Object>
          <Use template="ui/Button" name="Asks">
            <ShowGameCondition showInMission="true" showOnlyIfCallbackObject="~Oracle"
                               showOnlyIfCallbackFunction="GameCondition_Is" showOnlyIfCallbackParam="windy"/>
            <Use template="ui/Label" name="Own"><ShowGameCondition showInMission="true"/></Use>
          </Use>)");
  // The wrong place removes the object for good. A failing predicate keeps it and switches off its
  // collider and text, so that it can return.
  EXPECT_FALSE(Named("InPort"));
  EXPECT_FALSE(Named("Asks")->Require<BoxCollider>().IsEnabled());
  EXPECT_FALSE(Named("Asks/Label")->Require<Text>().IsEnabled());
  // Own has a condition of its own, so the one on its parent leaves it alone.
  EXPECT_TRUE(Named("Own")->Require<Text>().IsEnabled());

  Named("Oracle")->Require<Oracle>().truth = "windy";
  // The predicate is asked again and again, and a quarter of a second is enough for the next time.
  RunSeconds(0.25f);
  EXPECT_TRUE(Named("Asks")->Require<BoxCollider>().IsEnabled());
  EXPECT_TRUE(Named("Asks/Label")->Require<Text>().IsEnabled());

  // At scale 0 game time stands still, so the asking has to go by real time.
  Time::SetScale(0);
  Named("Oracle")->Require<Oracle>().truth = "calm";
  RunSeconds(0.25f);
  EXPECT_FALSE(Named("Asks")->Require<BoxCollider>().IsEnabled()) << "in a pause";
}

TEST_F(Conditions, ANewStatusReplacesTheOldOneAndItsTime) {
  Message::Show("nobody listens");
  Show(R"(<Use template="ui/MessageLine"/><Object name="HUD"><IngameUI/></Object>)");
  Message::Show("x", 1);
  RunSeconds(0.5f);
  Message::Show("y", 2);
  // The time is now 2.3 seconds. x would have ended at 1, while y began at 0.5 and lasts until
  // 2.5. The next 0.2 seconds and the frames that Line runs carry it just past that.
  RunSeconds(1.8f);
  EXPECT_EQ(Line(), "y");
  RunSeconds(0.2f);
  EXPECT_EQ(Line(), "");
  // Without a time, a status stays until Hide.
  Message::Show("until hidden");
  RunSeconds(30);
  EXPECT_EQ(Line(), "until hidden");
  Message::Hide();
  EXPECT_EQ(Line(), "");
}

TEST_F(Conditions, NewsOutlastsWhateverCoversIt) {
  Show(R"(<Use template="ui/MessageLine"/><Object name="HUD"><IngameUI/></Object>)");
  bool isTrue = true;
  Message::Remind("order", 30);
  EXPECT_EQ(Line(), "order");
  Message::Tell("first", {}, 2);
  Message::Tell("second", {}, 2);
  Message::Tell("newest", [&] { return isTrue; });
  // The line has room for two pieces of news, so "second" waits, and the reminder gives way to
  // both.
  EXPECT_EQ(Line(), "first\nnewest");
  Message::Show("status", 5);
  EXPECT_EQ(Line(), "status");
  RunSeconds(5);
  // The status hid the news for 5 seconds, yet "first" still has its 2 seconds to come.
  EXPECT_EQ(Line(), "first\nnewest");

  Time::SetScale(0);
  Message::Show("status", 5);
  EXPECT_EQ(Line(), Trl::Get("tTimePaused") + "\nstatus");
  // The status runs out during the pause, but the news does not: its time waits until the game
  // goes on.
  RunSeconds(10);
  EXPECT_EQ(Line(), Trl::Get("tTimePaused") + "\nfirst\nnewest");
  Time::SetScale(5);  // He reads no faster.
  // Counted in game time this would be 7.5 seconds and "first" would be long gone. In real time it
  // has half a second left.
  RunSeconds(1.5f);
  EXPECT_EQ(Line(), "first\nnewest");
  Time::SetScale(1);
  RunSeconds(0.5f);
  EXPECT_EQ(Line(), "newest\nsecond");
  isTrue = false;
  EXPECT_EQ(Line(), "second");
  RunSeconds(2);
  // About 19 seconds have passed, so the reminder's 30 are not over and it shows again.
  EXPECT_EQ(Line(), "order");
  Message::Remind("another");
  EXPECT_EQ(Line(), "another\norder");
  // A reminder without a time fades almost at once, so its sender has to keep repeating it.
  RunSeconds(0.2f);
  EXPECT_EQ(Line(), "order");
  IngameUI::Hide();
  EXPECT_EQ(Line(), "");
  IngameUI::Show();
  EXPECT_EQ(Line(), "") << "until it is repeated";
  // The spyglass lets reminders through even while the rest is hidden.
  CameraMovement::spyglass = true;
  IngameUI::Hide();
  Message::Remind("through the spyglass");
  EXPECT_EQ(Line(), "through the spyglass");
  CameraMovement::spyglass = false;
}

TEST_F(Conditions, EachPlaceKeepsItsOwnObjects) {
  // The names must stand in the order of the loop below, because the survivors are joined and
  // compared as one text.
  const struct {
    int area;
    const char* kept;
  } places[] = {{0, "HideOnMission HideNotInBase"},
                {420, "HideInBase HideOnMission HideNotInTown"},
                {200, "HideInBase HideInBaseOrTown HideWhenNoRepairKit"}};
  Player::maxBaseArea = 0;
  // Area 200 gets no location of its own and so counts as a mission.
  for (const auto& [area, kind] : {std::pair{0, eLoc::isBase}, {420, eLoc::town}}) {
    auto* place = Build(R"(<Object active="false"/>)")->Add<Location>();
    place->area = area;
    place->type = kind;
    Map::locations.emplace_back(place);
  }
  for (const auto& [area, kept] : places) {
    Player::area = area;
    std::vector<std::string> left;
    for (const char* condition :
         {"HideInBase", "HideInBaseOrTown", "HideOnMission", "HideWhenNoRepairKit", "HideNotInBase", "HideNotInTown"}) {
      const Ref<Object> subject = Build(fmt::format("<Object><{}/></Object>", condition));
      RunFrames(3);
      // A destroyed object and an inactive one both count as hidden.
      if (subject && subject->IsActive()) left.emplace_back(condition);
    }
    EXPECT_EQ(Str::Join(left, " "), kept) << area;
  }
}

TEST_F(Conditions, RulesPreferencesTasksAndThePauseHideThings) {
  Player::special.SetGameRulesVersion(1);
  Player::task = eTask::towns;
  Prefs::SetString("Seen", "yes");
  Show(R"(<Object name="OldRule"><DeleteWhenRulesBelow/></Object>
          <Object name="NewRule"><DeleteWhenRulesBelow rulesVersion="2"/></Object>
          <Object name="Seen"><MUI_HideWhenKeyPresent keyID="Seen"/></Object>
          <Object name="Unseen"><MUI_HideWhenKeyPresent keyID="Unseen"/></Object>
          <Object name="Marker"><Renderer mesh="quad"/><HideWhenCreated/></Object>
          <Object name="Lesson"><Renderer mesh="quad"/><HideWhenTasks task="towns"/></Object>
          <Object><HideInPauseMode objectToHide="Clock"/><Object name="Clock"/></Object>)");
  EXPECT_TRUE(Named("OldRule"));
  EXPECT_FALSE(Named("NewRule"));
  EXPECT_FALSE(Named("Seen")->IsActive());
  EXPECT_TRUE(Named("Unseen")->IsActive());
  // The object itself stays; just its renderer is off.
  EXPECT_FALSE(Named("Marker")->Require<Renderer>().IsEnabled());

  for (const eTask task : {eTask::towns, eTask::skill}) {
    Player::task = task;
    RunSeconds(0.6f);
    EXPECT_EQ(Named("Lesson")->Require<Renderer>().IsEnabled(), task != eTask::towns);
  }
  // Half speed is slow, but it is no pause.
  for (const float speed : {0.0f, 0.5f}) {
    Time::SetScale(speed);
    RunFrames();
    EXPECT_EQ(Named("Clock")->IsActive(), speed > 0);
  }
}
