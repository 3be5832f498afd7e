/*
 * Tests how missions are generated, saved and described. A saved mission is a row of numbers with
 * a comma after each; the fourth counts the ships that follow. Squadrons depend on calendar, place
 * and level, so those tests set Player first and then build missions with Made. The last tests
 * look at which missions the game itself puts on the chart.
 */
#include "MissionTest.h"
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "missions/offers/MissionManagerNew.h"
#include "ui/text/Trl.h"

namespace {

Mission Made(eMission kind, int area = 230) {
  Mission mission;
  mission.Generate(area, kind);
  return mission;
}

TEST(MissionSaveField, ReadsBackWhatItWrote) {
  for (const char* field : {"7,205,15,0,", "2,230,2,2,651,651,"}) {
    Mission mission;
    ASSERT_TRUE(mission.LoadFromString(field));
    EXPECT_EQ(mission.GetSaveString(), field);
  }
}

TEST(MissionSaveField, RefusesDamageAndChangesNothing) {
  // Among these are counts larger than the ships that follow, one of two thousand million, and
  // numbers outside their range. A refused field must leave the mission as it was constructed,
  // which saves as 0,-1,0,0.
  for (const char* field : {"", "2,230,2,", "2,230,2,2,651,", "2,230,2,2000000000,651,", "2,x,2,0,", "21,230,2,0,",
                            "-1,230,2,0,", "2,230,99,0,", "2,230,2,1,brig,"}) {
    Mission mission;
    EXPECT_FALSE(mission.LoadFromString(field)) << field;
    EXPECT_EQ(mission.GetSaveString(), "0,-1,0,0,") << field;
  }
}

TEST_F(MissionTest, SquadronsFollowTheCalendarAndThePlace) {
  Player::day = 7;
  Player::hour = 9;
  EXPECT_EQ(Made(eMission::meetPirates).ships.size(), 2u);
  EXPECT_EQ(Made(eMission::killPirates).ships.size(), 2u);
  EXPECT_EQ(Made(eMission::siege).ships.size(), 5u);
  EXPECT_EQ(Made(eMission::convoy).ships.size(), 2u);
  EXPECT_EQ(Made(eMission::attackTown, kTown).ships.size(), 3u);
  EXPECT_EQ(Made(eMission::attackTown, kTown).party, eParty::spain);
  // This reads as kind 4 in area 1 with three ships: 451, 252 and 253.
  EXPECT_EQ(Made(eMission::fightForBase, 1).GetSaveString(), "4,1,23,3,451,252,253,");
  EXPECT_TRUE(Made(eMission::fightForBase, 15).ships.empty());
  // The fourth ship joins between level 10 and 11, so both sides of the step are checked.
  Player::level = 10;
  EXPECT_EQ(Made(eMission::taxShip).ships.size(), 3u);
  Player::level = 11;
  EXPECT_EQ(Made(eMission::taxShip).ships.size(), 4u);
}

TEST_F(MissionTest, FrenchAndKoreanPutTheWordsInTheirOwnOrder) {
  std::string words = "tShip = ship\ntMissionInterceptStart_spain = S\n";
  // The wording has numbered variants. Giving them all the same letter makes the sentence show
  // just the order of its parts, whichever variant is chosen.
  for (int i = 0; i <= 10; ++i) {
    words +=
        fmt::format("tMissionInterceptWhos_{0} = W\ntMissionInterceptHeading_{0} = H\ntMissionLocation_{0} = L\n", i);
  }
  Mission mission = Made(eMission::intercept, kSpot);
  mission.party = eParty::spain;
  for (const auto& [code, sentence] : {std::pair("FR", "W S H L."), std::pair("KO", "S W L H.")}) {
    // The words must be stored before SetLanguage so that they are there when the language is
    // loaded.
    Prefs::SetString(GameConfig::languageFilePrefix + std::string(code), words);
    Trl::SetLanguage(code);
    EXPECT_TRUE(mission.GetDescription().starts_with(sentence)) << mission.GetDescription();
  }
  // The language is shared state and would otherwise stay Korean for later tests.
  Trl::SetLanguage("EN");
}

TEST_F(MissionTest, EveryOfferReadsAsSentencesAndAlwaysTheSame) {
  using enum eMission;
  Player::maxMap = 6;
  for (eMission kind :
       {intercept, fight, convoy, cargo, helpMerchant, taxShip, slaveShip, smuggler, killPirates, captureShip}) {
    for (int area = 200; area < 260; ++area) {
      Mission mission = Made(kind, area);
      const std::string text = mission.GetDescription();
      EXPECT_GT(text.size(), 30u);
      for (const char* leftover : {"tMission", "tJob", "{"}) EXPECT_FALSE(Str::Contains(text, leftover)) << text;
      EXPECT_EQ(mission.GetDescription(), text);
      // A save may hold fewer ships than the kind brings.
      mission.ships.resize(size_t(area % 2) * std::min<size_t>(mission.ships.size(), 1));
      // An even area leaves no ships and an odd one at most one. The text does not matter here;
      // the call must simply cope with the short list.
      mission.GetDescription();
    }
  }
}

TEST_F(MissionTest, PortAddsMissionsOnlyToAnEmptyChart) {
  // The constructor cleared the chart before it arrived, so these two were added by the port. A
  // second arrival finds them and adds none.
  EXPECT_EQ(Player::GetMissionsNum(), 2);
  Arrive(kTown);
  EXPECT_EQ(Player::GetMissionsNum(), 2);
}

TEST_F(MissionTest, FreelancersGetNoGovernorsMissions) {
  Player::level = 8;
  std::set<eMission> kinds;
  for (int i = 0; i < 200; ++i) {
    // Clearing first leaves room for AddMission on each of the 200 tries.
    Player::RemoveAllMissions();
    ASSERT_TRUE(MissionManagerNew::AddMission());
    for (const MissionPtr& mission : Player::mis) {
      if (mission) kinds.insert(mission->type);
    }
  }
  using enum eMission;
  // Equality works both ways: each of these kinds must turn up, and no other may.
  EXPECT_EQ(kinds, (std::set{cargo, intercept, fight, convoy, slaveShip}));
}

}  // namespace
