/*
 * Plays the daily dice and dice poker in their real scenes, sending the messages and calls that
 * the buttons would. Most tests fix the outcome: they throw, turn the dice in the tray to chosen
 * faces with Lay, and run frames until the next button or text appears. Two others leave the dice
 * to chance and test how evenly the faces fall. Gold and prizes live in static state, so a test
 * sets them before it plays.
 */
#include "minigames/dice/Dice.h"

#include "engine/physics/Physics.h"
#include "engine/render/Text.h"
#include "frame/platform/Platform.h"
#include "minigames/dice/DiceGame.h"
#include "minigames/dice/DicePoker.h"
#include "minigames/dice/DicePokerButton.h"
#include "state/Player.h"
#include "state/daily/DailyReward.h"
#include "support/EngineTest.h"
#include "ui/settings/MUI_data.h"

namespace {

class DiceTest : public EngineTest {
protected:
  template <class Game>
  Game& Open(std::string_view scene) {
    Scene::Load(scene);
    RunFrames(3);
    return *Scene::FindComponent<Game>();
  }

  // The purse is filled before the scene loads, so the table opens for a player who already has
  // his money.
  DicePoker& SitDownWith(int gold) {
    MUI_data::Init();
    Player::Init();
    Player::SetGold(gold);
    return Open<DicePoker>("DicePoker");
  }

  /// Puts the dice that are in the tray down on these faces, the last of them over and over.
  static void Lay(const std::vector<int>& faces) {
    // Entry n - 1 is the rotation that turns face n up.
    const Vec3 kAngles[] = {{0, 0, 0}, {0, 0, -90}, {-90, 0, 0}, {90, 0, 0}, {0, 0, 90}, {180, 0, 0}};
    for (size_t i = 0; Dice * die : Scene::FindComponents<Dice>()) {
      // The index stops at the last face given, so {5} makes every die a five, while {5, 6} gives
      // the first die a five and the rest sixes.
      die->object->SetEulerAngles(kAngles[faces[std::min(i, faces.size() - 1)] - 1]);
      // Five dice stand in a row from x = -1.4 to 1.4, each half its own height above the floor.
      // With the speeds cleared below they come to rest as laid.
      die->object->SetPosition({float(i++) * 0.7f - 1.4f, die->object->Require<BoxCollider>().Size().y / 2, 0});
      Body& body = die->object->Require<Body>();
      body.velocity = body.angularVelocity = kZero;
    }
  }

  static bool TrayIsEmpty() { return !Scene::FindComponent<Dice>(); }

  /// The player keeps what he has after the first round.
  void PlayRound(DicePoker& poker, const std::vector<int>& own, const std::vector<int>& computers) {
    poker.object->Send("Throw");
    Lay(own);
    // When the player holds all his dice, the throw brings none into the tray. The pointer is then
    // null and the wait below ends at once.
    const Dice* first = Scene::FindComponent<Dice>();
    // A failed ASSERT leaves only this helper, and the calling test runs on.
    ASSERT_TRUE(RunUntil([&] { return !first || !first->object->IsActive(); }));
    ASSERT_TRUE(RunUntil([&] {
      // The computer's dice appear at some later frame, so they are laid again at each poll until
      // the text announces the end of the round.
      Lay(computers);
      return poker.text->object->IsActive();
    }));
  }
};

TEST_F(DiceTest, ALockedFaceStaysAndACockedDieHasNone) {
  Dice& die = *Open<DiceGame>("DailyReward").dice[0];
  for (int face = 1; face <= 6; ++face) {
    Lay({face});
    EXPECT_EQ(die.Result(), face);
  }
  EXPECT_TRUE(die.IsReady(true));
  // Tilted by 20 degrees, the die is close to the pose of a one, yet it must go on reading six
  // because that face was locked while it lay flat.
  die.object->SetEulerAngles({20, 0, 0});
  EXPECT_EQ(die.Result(), 6);
  die.Shake();
  EXPECT_EQ(die.Result(), 0);
  EXPECT_FALSE(die.IsReady(true));
}

TEST_F(DiceTest, NoFaceIsFavouredAsADieLeavesTheHand) {
  Dice& die = *Open<DiceGame>("DailyReward").dice[0];
  // The index is the face itself. Slot 0 would collect dice without a face and is left out of the
  // comparison below.
  std::array<int, 7> seen{};
  for (int i = 0; i < 30'000; ++i) {
    die.Throw();
    ++seen.at(size_t(die.Result()));
  }
  const auto [fewest, most] = std::minmax_element(seen.begin() + 1, seen.end());
  // With 30,000 throws a face comes up about 5,000 times. If the rarest had 4,500, the commonest
  // would have to stay below 5,850.
  EXPECT_LT(*most, *fewest * 1.3f) << testing::PrintToString(seen);
}

TEST_F(DiceTest, FiveDiceAlwaysSettleInTheTrayAndFallFairly) {
  constexpr int kGames = 60;
  DicePoker& poker = SitDownWith(100'000);
  std::array<int, 6> seen{};
  for (int game = 0; game < kGames; ++game) {
    poker.GetMoney();
    poker.object->Send("Throw");
    ASSERT_TRUE(RunUntil([&] { return poker.buttonWait->IsActive(); }, 40)) << "game " << game;
    for (const Dice* die : Scene::FindComponents<Dice>(true)) {
      const Vec3 place = die->object->Position();
      ASSERT_LT(std::max(std::abs(place.x), std::abs(place.z)), 2);
      // A die without a face reads 0, and the index then wraps to a huge number that makes at()
      // throw, so a cocked die cannot slip through.
      ++seen.at(size_t(die->Result() - 1));
    }
  }
  // Ten dice in each of 60 games make 600 results, or 100 for each face.
  constexpr float kExpected = kGames * 10 / 6.0f;
  constexpr float kOneInAThousand = 20.5f;  // Chi squared, with five degrees of freedom.
  float deviation = 0;
  for (const int count : seen) deviation += Square(float(count) - kExpected) / kExpected;
  EXPECT_LT(deviation, kOneInAThousand) << testing::PrintToString(seen);
}

TEST_F(DiceTest, TheDailySumDecidesThePrize) {
  const struct {
    std::vector<int> faces;
    int gold, skillPoints, kits;
  } cases[] = {{{3, 4}, 100, 0, 0}, {{5, 6}, 800, 0, 0}, {{1, 1}, 0, 0, 2}, {{1, 2}, 0, 0, 1}, {{6, 6}, 0, 1, 0}};
  for (const auto& [faces, gold, skillPoints, kits] : cases) {
    // The prize is static and would otherwise carry over from the case before.
    DailyReward::Clear();
    DiceGame& game = Open<DiceGame>("DailyReward");
    game.object->Send("Throw");
    // The second die starts as a two and is then thrown again. For {3, 4} the prize must follow 3
    // + 4 = 7, not 3 + 2.
    Lay({faces[0], 2});
    ASSERT_TRUE(RunUntil([&] { return game.buttonThrow2->IsActive(); }));
    game.HoldDice(0);
    game.object->Send("Throw2");
    Lay({faces[1]});
    ASSERT_TRUE(RunUntil([&] { return game.buttonClaim->IsActive(); }));
    game.Claim();
    DailyReward::Load();
    EXPECT_EQ(DailyReward::rewardGold, gold);
    EXPECT_EQ(DailyReward::rewardSkillPoint, skillPoints);
    EXPECT_EQ(DailyReward::rewardRepairKit, kits);
  }
}

TEST_F(DiceTest, AClaimedPrizeEndsTheThrowingAndIsPaidInPort) {
  DiceGame& game = Open<DiceGame>("DailyReward");
  game.object->Send("Throw");
  Lay({5, 6});
  ASSERT_TRUE(RunUntil([&] { return game.buttonThrow2->IsActive(); }));
  game.HoldDice(0);
  game.HoldDice(1);
  game.Claim();
  // After the claim, letting go of a die must not offer the second throw again.
  game.HoldDice(0);
  EXPECT_FALSE(game.buttonThrow2->IsActive());

  Player::area = 101;
  Player::SetGold(0);
  Player::ClaimDailyReward();
  EXPECT_EQ(Player::GetGold(), 800);
}

TEST_F(DiceTest, PokerPaysTheTableToTheBetterHandAndSplitsATie) {
  const struct {
    int ownFace, gold;
    const char* message;
  } cases[] = {{6, 120, "You win 20 coins."}, {4, 100, "Even hands"}, {1, 80, "sweeps the table"}};
  DicePoker& poker = SitDownWith(100);
  for (const auto& [ownFace, gold, message] : cases) {
    Player::SetGold(100);
    poker.GetMoney();
    // He has 100 gold, so a bet of 250 must leave no mark. The bet of 10 and the raise cost each
    // side 20, which makes the 40 on the table: a win ends at 120, a tie at 100, a loss at 80.
    poker.Bet(250);
    poker.Bet(10);
    PlayRound(poker, {ownFace}, {4});
    poker.Raise();
    EXPECT_EQ(poker.goldText->text, "On the table: 40");
    PlayRound(poker, {ownFace}, {4});
    PlayRound(poker, {ownFace}, {4});
    EXPECT_EQ(Player::GetGold(), gold);
    EXPECT_TRUE(Str::Contains(Str::Replace(poker.text->text, "\n", " "), message)) << poker.text->text;
  }
}

TEST_F(DiceTest, ThePlayerCannotMeddleWithTheComputersTurn) {
  DicePoker& poker = SitDownWith(100);
  poker.Bet(5);
  PlayRound(poker, {1, 2, 3, 4, 6}, {5});
  // Slots 0 to 4 are the player's and 5 to 9 the computer's. Were one of these released, a die
  // would be thrown for it and the check below would see it.
  for (int slot = 5; slot < 10; ++slot) poker.HoldDice(slot);
  poker.object->Send("Throw");
  // The computer stands on five fives, so no die may appear.
  ASSERT_TRUE(RunUntil([&] {
    if (poker.buttonWait->IsActive()) return true;
    poker.HoldDice(0);
    poker.object->Send("Throw");
    // An EXPECT is needed here because an ASSERT cannot return from a lambda that yields a bool.
    EXPECT_TRUE(TrayIsEmpty());
    return false;
  }));
  EXPECT_FALSE(poker.buttonThrow->IsActive());
}

TEST_F(DiceTest, OnlyTownsSeatACaptainWhoKnowsTheGame) {
  MUI_data::Init();
  Player::Init();
  Player::area = 101;
  const Object& entry = *Open<DicePokerButton>("sea").entry;
  EXPECT_FALSE(entry.IsActiveSelf());
  Player::upgrade.Add(eSkill::dicePoker);
  // The entry is not expected to appear at once; it gets a little over a second to notice the new
  // skill.
  RunSeconds(1.1f);
  EXPECT_TRUE(entry.IsActiveSelf());
  Player::area = 1;
  EXPECT_FALSE(DicePokerButton::IsAllowed());
  Player::area = 101;
  // The place and the skill are both right again, so the refusal can come only from the platform.
  Platform::SetFlavour("ios");
  EXPECT_FALSE(DicePokerButton::IsAllowed());
}

}  // namespace
