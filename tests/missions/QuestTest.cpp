/*
 * Plays quests from the giver's words to their reward or failure by clicking the interface and
 * running the game. A test usually calls ComeTo, Open and Answer, or Take for all three, and then
 * sails, fights or lets PlayActiveQuest do so. QuestLineTest takes whole stories through that path
 * in order. Progress, project and player are static, so the fixture sets the player up before each
 * test and has the project read again after it.
 */
#include "MissionTest.h"
#include "engine/services/Settings.h"
#include "harness/LoopbackServer.h"
#include "missions/quests/QuestProperties.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/project/Project.h"
#include "sea/controller/Mission_UI.h"
#include "sea/forts/Fort.h"
#include "ships/ShipsManager.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/Manifest.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/openworld/OpenWorldGenerator.h"
#include "world/treasure/TreasureIsland.h"

namespace {

using Quests = SideQuestsManager;
using Kind = eQuestMissionType;

/// The game's own quests, with the whole chart bought.
class QuestTest : public MissionTest {
protected:
  QuestTest() {
    Player::maxMap = 12;
    Player::gold = 1000;
    Player::day = 1;  // Conquered towns revolt on round days.
    Player::UncoverTown(Map::areaPuertoMalditos);
  }
  /// Some tests alter the project.
  ~QuestTest() override { Quests::initialized = Quests::testFromWWW = Quests::testSettings = false; }

  // The result is not checked for null, so the uid has to be in the project that is loaded at the
  // moment.
  static Quests::Quest& Quest(int uid) { return *Quests::project.FindItemByUID(uid); }

  // The place among the present offers is also the number of the Giver button that Open clicks; -1
  // means that the quest is not on offer.
  static int SlotOf(int uid) {
    const auto offers = Quests::GetEnabledQuests();
    const auto found = std::ranges::find(offers, &Quest(uid));
    return found == offers.end() ? -1 : int(found - offers.begin());
  }

  /// Solves all before the quest, long ago, and goes where it is given.
  void ComeTo(int uid) {
    // Marking the direct predecessor is enough to bring a quest up. The first of a line has index
    // 0 and nothing before it to mark.
    const auto& line = *Quest(uid).parent;
    if (const int index = line.Find(&Quest(uid)); index > 0)
      Quests::SetSolvedQuest(line.uid, line.childs[index - 1]->uid, -10);
    // A negative giver town names no particular port, so the usual one serves.
    const int town = Quest(uid).IntValue(id_GiverTown);
    Arrive(town < 0 ? kTown : town);
  }

  // The slot is looked up at every click, because offers move up or down as others come and go.
  static void Open(int uid) { Part(fmt::format("Giver{}", SlotOf(uid))).SendRequired("Click"); }

  /// Reads to the end and presses the button; false when it does not show then.
  static bool Answer(std::string_view button) {
    while (Shows("QuestWindow/Next")) Part("QuestWindow/Next").Send("Click");
    return Part(fmt::format("QuestWindow/{}", button)).Send("Click");
  }

  /// On the last page.
  static bool Reads(std::string_view words) {
    while (Shows("QuestWindow/Next")) Part("QuestWindow/Next").Send("Click");
    return Says(words);
  }

  // A failed ASSERT leaves only this helper, not the test that called it. "Carry" shows for some
  // quests only, so its result is ignored.
  void Take(int uid) {
    ComeTo(uid);
    Open(uid);
    ASSERT_TRUE(Answer("Yes"));
    Answer("Carry");
  }

  // Escorted ships and allies are strangers too; the filter by party keeps WinFight from sinking
  // them.
  static std::vector<Ship*> Enemies() {
    std::vector<Ship*> ships = Strangers();
    std::erase_if(ships, [](const Ship* ship) { return ship->party != Quests::ActiveQuestJob_GetMissionEnemyParty(); });
    return ships;
  }

  // The ambush has an area of its own, which comes from the generated mission and not from the
  // job. The destination is set before that mission is made.
  void MeetEscortAmbush() {
    Player::nextLocation = Map::GetLocation(Player::job.area);
    Arrive(Player::GenerateSideQuestEscortMission()->area);
    ASSERT_TRUE(Acknowledge("tMeetPirates"));
  }

  // The kind is read before the loop, while there is still a quest to ask. Enemies are dealt with
  // again at every poll, so ships of a later wave are caught as well, and "Done" closes any words
  // that come up in between.
  void WinFight() {
    const bool capture = Quests::ActiveQuestJob_IsMissionCapture();
    EXPECT_FALSE(Enemies().empty());
    RunUntil(
        [&] {
          if (!Quests::activeQuest) return true;
          Answer("Done");
          for (Ship* enemy : Enemies()) capture ? enemy->HoistWhiteFlag() : enemy->Sink();
          return false;
        },
        20);
  }

  // Needs an active quest. A treasure is reported as found without a voyage; any other kind sails
  // to the job's area, and arrival alone has to settle those that have no fight there.
  void PlayActiveQuest() {
    const Quests::Quest& quest = *Quests::activeQuest;
    const Kind kind = Quests::GetQuestType(quest);
    if (kind == Kind::findTreasure) return Quests::ActiveQuestJob_FoundTreasureOnIsland();
    // The goods come aboard a ship added for them, in the kind and amount that the quest itself
    // names.
    if (kind == Kind::transportCargoToTown) {
      Player::AddShip(1701)->hold->Add(quest.EnumValue<eCargo>(id_CargoType), quest.IntValue(id_CargoAmount));
    }
    // Has to be set before the arrival, which starts the battle. The assignment also clears the
    // flag for the other kinds.
    Player::attackTown = kind == Kind::attackTown;
    Arrive(Player::job.area);
    if (kind == Kind::attackTown) {
      // Counted before anything is sunk, so it must match the first wave, number 0, exactly.
      EXPECT_EQ(Enemies().size(), Quests::ActiveQuestJob_GetMissionEnemyShips(0).size());
      // One hit worth all its HP takes the fort out, which leaves WinFight only the ships.
      Fort::instance->Hit(float(Fort::instance->HP));
      WinFight();
      EXPECT_TRUE(Player::attackTownVictory);
      Player::attackTown = false;
    } else if (Quests::IsQuestAtMission(kind)) {
      WinFight();
    }
  }
};

// The parameter is the uid of the item whose children are the quests of one story.
class QuestLineTest : public QuestTest, public testing::WithParamInterface<int> {};

}  // namespace

TEST_P(QuestLineTest, CanBePlayedToItsEnd) {
  // Stories 2 to 4 start with quest 16 marked as solved; story 1 has to manage without it.
  if (GetParam() != 1) Quests::SetSolvedQuest(&Quest(16));
  for (const auto& quest : Quest(GetParam()).childs) {
    SCOPED_TRACE(quest->name);
    ComeTo(quest->uid);
    ASSERT_GE(SlotOf(quest->uid), 0);
    Open(quest->uid);
    // Quests close their opening words with different buttons. The || stops at the first one that
    // shows, so no more than one is pressed.
    ASSERT_TRUE(Answer("Yes") || Answer("Choices/Choice2") || Answer("Done"));
    Answer("Carry");
    // Some quests are over with the talk itself and leave nothing to play.
    if (Quests::activeQuest) PlayActiveQuest();
    Answer("Done");
    ASSERT_TRUE(Quests::IsSolvedQuest(quest.get()));
    EXPECT_FALSE(Player::job.Has());
  }
  // A story may set these locks on its way but must have lifted them by its end.
  EXPECT_FALSE(Quests::lockedPortugalParole || Quests::lockedPortugalMarque || Quests::disabledBaseSiege);
}

// Range leaves out its upper bound, so the stories are 1, 2, 3 and 4.
INSTANTIATE_TEST_SUITE_P(Stories, QuestLineTest, testing::Range(1, 5));

// The steps lift one bar after another, so that each change in SlotOf has a single cause.
TEST_F(QuestTest, AnOfferWaitsForItsTaskItsDayItsQuestAndItsChart) {
  Player::task = eTask::towns;
  EXPECT_EQ(SlotOf(11), -1);
  Player::task = eTask::unavailable;
  Arrive(kTown);
  Player::task = eTask::towns;
  EXPECT_EQ(SlotOf(90), 0) << "the chart of Brazil stands in for the task";
  Player::task = eTask::unavailable;
  EXPECT_EQ(SlotOf(51), -1);
  Quests::SetSolvedQuest(&Quest(11));
  EXPECT_GE(SlotOf(51), 0);
  // Solved on day 1, quest 51 brings up quest 52 only once the day is 2.
  Quests::SetSolvedQuest(&Quest(51));
  EXPECT_EQ(SlotOf(52), -1);
  ++Player::day;
  EXPECT_GE(SlotOf(52), 0);
}

TEST_F(QuestTest, TheFeeIsTakenOnlyWithTheQuest) {
  Quests::SetSolvedQuest(&Quest(11));
  Arrive(kTown);
  Open(51);
  ASSERT_TRUE(Answer("Done"));
  // Away from the giver the talk only points to his town, 100, which the map then marks.
  EXPECT_EQ(Quests::GetShowGiverTownOnMap(), 100);
  ComeTo(51);
  Open(51);
  EXPECT_FALSE(Reads("of the 100 gold"));
  ASSERT_TRUE(Answer("No") && Answer("Done"));
  EXPECT_EQ(Player::gold, 1000);
  // One gold short of the fee of 100, the smallest shortage there is.
  Player::gold = 99;
  Open(51);
  EXPECT_TRUE(Reads("You have 99 of the 100 gold"));
  ASSERT_TRUE(Answer("No") && Answer("Done"));
  Player::gold = 1000;
  Open(51);
  ASSERT_TRUE(Answer("Yes"));
  EXPECT_EQ(Player::gold, 900);
  EXPECT_TRUE(Player::HaveTreasureMap());
}

TEST_F(QuestTest, ATreasureHuntWithoutAnIslandIsNeitherTakenNorCharged) {
  ComeTo(14);
  // Gives the hunt a price, so that a charge made in spite of the failed start would show as 950
  // gold.
  Quest(14).properties.push_back({.id = "StartTakeGold", .type = TMGquest::PropertyType::typeInt, .value = "50"});
  Map::treasureIslands.clear();
  Open(14);
  ASSERT_TRUE(Answer("Yes"));
  EXPECT_FALSE(Quests::activeQuest || Player::job.Has() || Shows("QuestWindow"));
  EXPECT_EQ(Player::gold, 1000);
}

TEST_F(QuestTest, AVoyageFailsInTheWrongPortOrShortOfCargoAndCanBeGivenUp) {
  Take(12);
  // Three rum are too few for this quest, and they must still be aboard after the giver has turned
  // him away.
  Player::GetShipsManifestsInArea(Player::area).front()->hold->Add(eCargo::rum, 3);
  Arrive(103);
  EXPECT_TRUE(Says("Dry! Dry!"));
  EXPECT_EQ(Player::CountCargoInAllShips(eCargo::rum), 3);
  Take(12);
  Arrive(kTown);
  EXPECT_TRUE(Says("That is not what we agreed"));
  // Resigning leaves the quest neither active nor solved.
  Take(12);
  Open(12);
  ASSERT_TRUE(Answer("Resign"));
  EXPECT_FALSE(Quests::activeQuest || Player::job.Has() || Quests::IsSolvedQuest(12));
}

TEST_F(QuestTest, AnEscortFightEndsThoughTheEscortedShipLives) {
  Take(52);
  MeetEscortAmbush();
  for (Ship* enemy : Enemies()) enemy->Sink();
  EXPECT_TRUE(RunUntil(Mission_UI::IsMapAvailable, 3));
  // Enemies() leaves out the ward, so she alone is left while the map already opens. The quest
  // stays active, since winning the ambush does not complete it.
  ASSERT_EQ(Strangers().size(), 1u);
  EXPECT_EQ(Strangers()[0]->manifest->myName, "Errata");
  EXPECT_TRUE(Quests::activeQuest);
}

TEST_F(QuestTest, TheChartNamesTheFirstWaveOfAFightThatBeginsAnew) {
  Take(13);
  Arrive(Player::job.area);
  const std::string first = Player::startedMission->GetDescription();
  // Starting the second wave must not replace the words that were taken from the first.
  Player::StartMissionWave(1);
  EXPECT_EQ(Player::startedMission->GetDescription(), first);
}

TEST_F(QuestTest, NoPortLiesOnTheChartsWordsAboutAQuest) {
  Take(13);
  Player::maxBaseArea = 0;
  for (const int goal : {207, 260, 267}) {
    Player::job.area = goal;
    // Switching the map off and on makes it lay out its labels for the new goal.
    Part("Map").SetActive(false);
    Part("Map").SetActive(true);
    RunFrames(3);
    // Boxes at different depths would never meet, so z is flattened and only the overlap on the
    // chart counts.
    const auto flat = [](const Renderer& drawn) {
      const Bounds box = drawn.WorldBounds();
      return Bounds{WithZ(box.min, 0), WithZ(box.max, 0)};
    };
    const auto labels = Map::instance->object->GetAllInChildren<Text>();
    const auto words = std::ranges::find_if(labels, [](const Text* t) { return Str::Contains(t->text, "Settle"); });
    ASSERT_NE(words, labels.end());
    for (const Location* place : Map::locations) {
      // The goal's own mark may touch the words, and places that are not drawn cannot.
      if (place->In(goal) || !place->IsVisible() || !place->IsPresent()) continue;
      EXPECT_FALSE(flat(place->object->Require<Renderer>()).Intersects(flat(**words))) << goal << place->area;
    }
  }
}

TEST_F(QuestTest, AnEscortLostInTheOpenWorldFailsTheQuest) {
  Take(52);
  Player::StartOpenWorld();
  Arrive(Player::area);
  const auto charges = ShipsManager::GetAllShipsOfParty(eParty::netherland);
  ASSERT_FALSE(charges.empty());
  charges.front()->HitHull(10000, eParty::pirate1, false);
  ASSERT_TRUE(RunUntil([] { return !Quests::activeQuest; }, 3));
  EXPECT_TRUE(Says("Eleven clocks"));
}

TEST_F(QuestTest, AWriterCanPlayTheProjectOnHisOwnServer) {
  LoopbackServer server;
  server.Trust();
  // The text opens with a UTF-8 byte order mark, which the reader has to get past.
  server.Serve("/Quests.xml", "\xEF\xBB\xBF<project><item><uid>7</uid><name>Draft</name></item></project>");
  server.Serve("/locEN.txt", "tDraft = A draft\n");
  Settings::Set("test_quests_url", server.Url("/"));
  // Clearing this makes the manager read its project again on arrival, this time from the server.
  Quests::initialized = false;
  Quests::testFromWWW = true;
  Arrive(kTown);
  ASSERT_TRUE(RunUntil([] { return Trl::Has("tDraft"); }, 600));
  EXPECT_EQ(Quest(7).name, "Draft");
}

TEST_F(QuestTest, TheIslandOfAQuestsTreasureIsStillThereAfterTheDig) {
  const auto& story = Quest(1).childs;
  // The projection unwraps each pointer so that kinds are compared. The story has to contain a
  // hunt, as the result is used without a check.
  const auto hunt =
      std::ranges::find(story, Kind::findTreasure, [](const auto& quest) { return Quests::GetQuestType(*quest); });
  Take((*hunt)->uid);
  const int island = Player::job.GetArea2();
  // If both islands were the same, the last check would pass without proving anything.
  ASSERT_NE(island, Player::currTreasureIslandId);
  Scene::Load("TreasureIsland");
  RunFrames(3);
  TreasureIsland::instance->Dig(TreasureIsland::instance->Puzzle().end);
  EXPECT_EQ(OpenWorldGenerator::PrevTreasureIslandId(), island);
}

TEST_F(QuestTest, ALostWardOrASunkPrizeFailsTheQuestAndReturnsToTheSave) {
  for (const int uid : {15, 54}) {
    Take(uid);
    const int port = Player::area;
    // This save, made in port with the quest already taken, is where the failure has to lead back
    // to.
    Player::SaveAfterSolvedQuest();
    Arrive(Player::job.area);
    for (Ship* ship : Strangers()) ship->manifest->hull = 0;
    SinkStrangers();
    ASSERT_TRUE(RunUntil([] { return !Quests::activeQuest; }, 3));
    ASSERT_TRUE(Answer("Done"));
    EXPECT_TRUE(RunUntil([&] { return Player::area == port; }, 3));
    EXPECT_FALSE(Quests::IsSolvedQuest(uid));
    RunFrames(5);
  }
}

TEST_F(QuestTest, TheWordsAfterABattleEndWithTheShipsThatItCost) {
  Take(59);
  const ManifestPtr lost = Manifest::NewShip(1286);
  // A loss entered by hand; its name must come on the last page, after the quest's own words, and
  // the list is emptied once it has been shown.
  Player::lostShips = {{.papers = lost}};
  PlayActiveQuest();
  EXPECT_TRUE(Says("Help! Help!"));
  while (Shows("QuestWindow/Next")) Part("QuestWindow/Next").Send("Click");
  EXPECT_TRUE(Says(lost->myName));
  EXPECT_TRUE(Player::lostShips.empty());
}

TEST_F(QuestTest, ABaseWonAtSeaIsChosenInPortAndTheLineCanBeReplayedThrice) {
  Take(59);
  PlayActiveQuest();
  Arrive(kTown);
  EXPECT_TRUE(Shows("Map"));
  EXPECT_TRUE(Says("tMapChooseBase"));
  // The port where he lies is hidden, so it cannot be chosen.
  EXPECT_FALSE(Map::GetLocation(kTown)->IsVisible());
  RunSeconds(3.5f);
  const Location& offered = *Map::GetLocation(108);
  offered.object->SendRequired("Click");
  const std::string described = offered.description;
  // A second click on the same port must not add to its description again.
  offered.object->SendRequired("Click");
  EXPECT_EQ(offered.description, described);
  Part("TakeAsBase").SendRequired("Click");
  RunFrames(3);
  EXPECT_FALSE(Shows("Map"));
  EXPECT_TRUE(Player::IsExtraBaseReward(108));
  EXPECT_FALSE(Quests::IsSelectingExtraBaseAsReward());
  EXPECT_TRUE(Quests::IsEnabledQuestsGiverTown(136)) << "the other stories are on offer again";

  for (int replay = 1; replay <= 4; ++replay) {
    // The end of the line is marked as solved anew before each replay. The first three clear quest
    // 51; the fourth leaves it solved.
    Quests::SetSolvedQuest(&Quest(59));
    Quests::instance->OnReplaySideQuests1();
    EXPECT_EQ(Quests::IsSolvedQuest(51), replay == 4);
  }
}
