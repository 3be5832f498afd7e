/*
 * Checks the daily reward and the challenge of the day by moving the game's clock and writing
 * their stored texts by hand. IsRewardDueAt asks about the reward at a chosen time, while Publish
 * stores a list of challenges and builds the component that reads it. Rewards, progress and
 * payment are then followed across towns, restarts and midnight.
 */
#include "CareerTest.h"
#include "engine/services/Prefs.h"
#include "state/daily/ChallangeOfTheDay.h"
#include "state/daily/DailyReward.h"

namespace {

class DailyTest : public CareerTest {
protected:
  static bool IsRewardDueAt(DateTime now) {
    DateTime::SetClock(now);
    // Clearing the flag makes the reward code set itself up again for the new clock.
    DailyReward::dailyRewardInitialized = false;
    return DailyReward::HaveDailyReward();
  }

  ChallangeOfTheDay& Publish(const std::string& text) {
    // Clock and text must both be in place before the component starts, since it picks the
    // challenge by date.
    DateTime::SetClock({2026, 3, 18, 12});
    Prefs::SetString("ChallangeOfTheDay", text);
    Build(R"(<Object name="Challenge"><ChallangeOfTheDay/></Object>)");
    RunFrames(3);
    return *ChallangeOfTheDay::instance;
  }
};

TEST_F(DailyTest, RewardWaitsByHourAndWeekday) {
  // The first day of play gives no reward, however late the hour.
  EXPECT_FALSE(IsRewardDueAt({2026, 3, 16, 8}));
  EXPECT_FALSE(IsRewardDueAt({2026, 3, 16, 23}));
  // 18 March 2026 is a Wednesday.
  const std::pair<DateTime, DateTime> takenAndNext[] = {{{2026, 3, 18, 9, 30}, {2026, 3, 18, 20}},
                                                        {{2026, 3, 19, 12}, {2026, 3, 20, 7}},
                                                        {{2026, 3, 21, 14}, {2026, 3, 21, 23}},
                                                        {{2026, 3, 22, 9}, {2026, 3, 22, 16}}};
  // The rows share one stored state and run forward in time. A reward taken on Wednesday at 9:30
  // is followed by the next at 20:00, so 19:59 must refuse and 20:01 must grant it.
  for (const auto& [taken, next] : takenAndNext) {
    ASSERT_TRUE(IsRewardDueAt(taken));
    DailyReward::SetDailyRewardCurrent();
    EXPECT_FALSE(IsRewardDueAt(next.AddSeconds(-60))) << next.ToString();
    EXPECT_TRUE(IsRewardDueAt(next.AddSeconds(60))) << next.ToString();
  }
}

TEST_F(DailyTest, DamagedDatesCountAsMissing) {
  // Unreadable dates make 16 March count as a first day, without a reward, and 17 March brings one
  // as in a new game.
  Prefs::SetString("DailyReward_FirstTime", "soon");
  Prefs::SetString("DailyReward_Prev", "never");
  EXPECT_FALSE(IsRewardDueAt({2026, 3, 16, 8}));
  EXPECT_TRUE(IsRewardDueAt({2026, 3, 17, 8}));
}

TEST_F(DailyTest, ARewardTakenWhileTheClockRanFastBlocksNothing) {
  EXPECT_FALSE(IsRewardDueAt({2026, 3, 16, 8}));
  // This leaves a last-taken date ten years ahead. Once the clock is back in 2026 that date must
  // not hold up the next reward, yet the usual wait applies again after it is taken.
  ASSERT_TRUE(IsRewardDueAt({2036, 3, 16, 8}));
  DailyReward::SetDailyRewardCurrent();
  EXPECT_TRUE(IsRewardDueAt({2026, 3, 18, 8}));
  DailyReward::SetDailyRewardCurrent();
  EXPECT_FALSE(IsRewardDueAt({2026, 3, 18, 9}));
}

TEST_F(DailyTest, PrizesAddUpAndArePaidOnceAshore) {
  DailyReward::AddPrize(100, 0, 1);
  DailyReward::AddPrize(50, 1, 0);
  Player::Init();
  // The fleet is not in a town yet, so the prizes wait and the gold stays at 10. Ashore it becomes
  // 10 + 100 + 50 = 160, and the restart must not pay it a second time.
  EXPECT_EQ(Player::GetGold(), 10);
  MoveFleetTo(kSpanishTown);
  Player::Init();
  Restart();
  EXPECT_EQ(std::tuple(Player::GetGold(), Player::GetSkillPoints(), Player::special.GetRepairKitCount()),
            std::tuple(160, 1, 1));
}

TEST_F(DailyTest, FaultyChallengesAreSkipped) {
  // Each challenge takes three fields: number, date and task. The entries fail in turn by number,
  // date, cargo just past the last kind, a negative value, a letter for a figure and yesterday's
  // date, which leaves the last one.
  const ChallangeOfTheDay& challenge = Publish(
      fmt::format("x;2026-03-18;4,1;1;today;4,1;2;2026-03-18;1,100,{},101;3;2026-03-18;3,1,-1;4;2026-03-18;2,z;5;"
                  "2026-03-17;4,9;6;2026-03-18;2,3,2",
                  kCargoKinds));
  EXPECT_EQ(challenge.GetCurrentChallangeInfoText(), "Sink Spanish ships: 3.");
}

TEST_F(DailyTest, OnlyGoodsBroughtToTheTownCount) {
  ChallangeOfTheDay& challenge = Publish("5;2026-03-18;1,1000,9,101");
  Manifest& ship = *Player::manifest[0];
  ship.hold->Add(eCargo::rum, 12);
  // The copy records the 12 casks she brings. Of the 20 sold in town only these count, and 12 of
  // 35 is 34.28, shown as 34 %.
  ship.holdCopyAtStart = std::make_shared<CargoHold>(*ship.hold);
  challenge.OnSellCargoInShop(ship, eCargo::rum, 5);
  MoveFleetTo(kSpanishTown);
  challenge.OnSellCargoInShop(ship, eCargo::rum, 20);
  EXPECT_TRUE(Str::Contains(challenge.GetWindowChallangeInfo(), "34 %  (12 / 35)"));
  challenge.OnBuyCargoInShop(eCargo::rum, 7);
  challenge.OnSellCargoInShop(ship, eCargo::rum, 7);
  EXPECT_EQ(challenge.GetCurrentChallangeProgressCount(), 12) << "the same casks count once";

  Manifest& consort = *Player::AddShip(Player::defaultShipTypeID);
  consort.holdCopyAtStart = std::make_shared<CargoHold>(*consort.hold);
  challenge.OnSellCargoInShop(consort, eCargo::rum, 3);
  EXPECT_EQ(challenge.GetCurrentChallangeProgressCount(), 15) << "she sells what the other ship has brought";

  challenge.OnBuyCargoInShop(eCargo::rum, 9);
  // The purchase of 9 casks must outlive the restart, so selling 4 then leaves the count at 15.
  Player::Save();
  Restart();
  challenge.OnSellCargoInShop(*Player::manifest[0], eCargo::rum, 4);
  EXPECT_EQ(challenge.GetCurrentChallangeProgressCount(), 15);
  SailTo(kBritishTown);
  SailTo(kSpanishTown);
  challenge.OnSellCargoInShop(*Player::manifest[0], eCargo::rum, 4);
  EXPECT_EQ(challenge.GetCurrentChallangeProgressCount(), 19) << "what he bought on an earlier stay is forgotten";
}

TEST_F(DailyTest, ChallengeMetAtSeaWaitsForPortAndLapsesAtMidnight) {
  ChallangeOfTheDay& challenge = Publish("5;2026-03-18;4,1;6;2026-03-19;4,4");
  challenge.OnTreasureFound();
  RunFrames(2);
  EXPECT_EQ(challenge.GetCurrentChallangeProgressPercent(), 100);
  EXPECT_EQ(Player::GetRubyCount(), 0);

  DateTime::SetClock({2026, 3, 19, 0, 1});
  // The new day's task asks for four finds, so one gives 25 % and yesterday's is not carried over.
  challenge.OnTreasureFound();
  EXPECT_EQ(challenge.GetCurrentChallangeProgressPercent(), 25);
}

TEST_F(DailyTest, AtMidnightInPortTheEarnedRubyIsPaidAndTheNextChallengeBegins) {
  MoveFleetTo(kSpanishTown);
  ChallangeOfTheDay& challenge = Publish("5;2026-03-18;4,1;6;2026-03-19;4,4");
  // An inactive HUD stands for an open window, which holds back the payment.
  Object* hud = Build(R"(<Object name="Hud" active="false"><IngameUI/></Object>)");
  challenge.OnTreasureFound();
  RunFrames(2);
  ASSERT_EQ(Player::GetRubyCount(), 0) << "a window is open";
  DateTime::SetClock({2026, 3, 19, 0, 1});
  RunFrames(2);
  // The new challenge is already running while the ruby for the old one is still owed.
  EXPECT_EQ(challenge.GetCurrentChallangeTotalCount(), 4);
  hud->SetActive(true);
  RunFrames(2);
  EXPECT_EQ(Player::GetRubyCount(), 1);
}

}  // namespace
