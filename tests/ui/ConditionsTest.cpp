#include "UiTest.h"
#include "engine/physics/Collider.h"
#include "state/Player.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/hints/Message.h"

class Oracle : public Component {
public:
  std::string truth;

  void GameCondition_Is(GameConditionResult& question) const { question.result = question.param == truth; }
};
COMPONENT(Oracle, MESSAGES(GameCondition_Is));

using Conditions = UiTest;

TEST_F(Conditions, TheWrongPlaceDestroysAndAFailingPredicateOnlyHides) {
  Player::area = 200;
  Show(R"(<Object name="Oracle"><Oracle/></Object>
          <Object name="InPort"><ShowGameCondition showInBase="true" showInTown="true"/></Object>
          <Use template="ui/Button" name="Asks">
            <ShowGameCondition showInMission="true" showOnlyIfCallbackObject="~Oracle"
                               showOnlyIfCallbackFunction="GameCondition_Is" showOnlyIfCallbackParam="windy"/>
            <Use template="ui/Label" name="Own"><ShowGameCondition showInMission="true"/></Use>
          </Use>)");
  EXPECT_FALSE(Named("InPort"));
  EXPECT_FALSE(Named("Asks")->Require<BoxCollider>().IsEnabled());
  EXPECT_FALSE(Named("Asks/Label")->Require<Text>().IsEnabled());
  EXPECT_TRUE(Named("Own")->Require<Text>().IsEnabled());

  Named("Oracle")->Require<Oracle>().truth = "windy";
  RunSeconds(0.25f);
  EXPECT_TRUE(Named("Asks")->Require<BoxCollider>().IsEnabled());
  EXPECT_TRUE(Named("Asks/Label")->Require<Text>().IsEnabled());
}

TEST_F(Conditions, ANewMessageReplacesTheOldOneAndItsTime) {
  Message::Show("nobody listens");
  Show(R"(<Use template="ui/MessageLine"/>)");
  Message::Show("x", 1);
  RunSeconds(0.5f);
  Message::Show("y", 2);
  RunSeconds(1.9f);
  EXPECT_TRUE(Named("Message/Text")->IsActive());
  EXPECT_EQ(TextOf("Message/Text"), "y");
  RunSeconds(0.2f);
  EXPECT_FALSE(Named("Message/Text")->IsActive());
}
