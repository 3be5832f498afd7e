/*
 * Checks the arithmetic of a match: the random sequence, the race gate and what a player earns.
 * The reward tests open a room, write damage, deaths and the starting field straight into the
 * match, and then ask MatchReward for the pay or the match for what it would send. No fighting is
 * simulated, so each expected sum follows from the values set just above it.
 */
#include <fstream>

#include "MatchTest.h"
#include "match/rules/MatchReward.h"
#include "match/rules/RaceRules.h"
#include "match/rules/SharedRandom.h"
#include "state/Player.h"

namespace {

using RewardTest = MatchTest;

TEST(SharedRandom, IsTheSequenceThatPeersRun) {
  uint32_t state = 0;
  // Next moves on the state it is given, so two calls on one variable yield two different numbers.
  EXPECT_EQ(SharedRandom::Next(state), 38);
  EXPECT_EQ(SharedRandom::Next(state), 7719);
}

TEST(RaceRules, AGateCountsOnlyForwardsAndBetweenItsBuoys) {
  const Vec3 a{10, 0, 0}, b{-10, 0, 0};
  EXPECT_TRUE(RaceRules::PassesGate(a, b, {0, 0, -1}, {0, 0, 1}));
  // A step that begins exactly on the gate line still counts.
  EXPECT_TRUE(RaceRules::PassesGate(a, b, {0, 0, 0}, {0, 0, 1}));
  EXPECT_FALSE(RaceRules::PassesGate(a, b, {0, 0, 1}, {0, 0, -1}));
  // This path runs straight through the first buoy at x = 10, and touching the end of the gate is
  // not passing it.
  EXPECT_FALSE(RaceRules::PassesGate(a, b, {10, 0, -1}, {10, 0, 1}));
}

TEST_F(RewardTest, PaysByModeFieldAndOutcome) {
  OpenRoom(eMultiGameTypePvP, 2);
  // The first addend of the gold column comes from this damage, the second from the outcome. An
  // untouched crew doubles the PvP prize from 200 to 400.
  match->totalDealtDamage_hull = 100;
  const struct {
    eMultiGameType type;
    int field;
    float taken;
    MatchOutcome outcome;
    int gold, points;
  } cases[] = {
      {eMultiGameTypePvP, 4, 1, {true, 2, 2, 0}, 50 + 200, 1},
      {eMultiGameTypePvP, 4, 0, {true, 2, 2, 0}, 50 + 400, 1},
      {eMultiGameTypePvP, 4, 0, {false, 2, 2, 0}, 50, 0},
      {eMultiGameTypePvE, 2, 0, {true, 2, 2, 0}, 50 + 200, 1},
      {eMultiGameTypeRoyale, 5, 1, {true, 1, 4, 0}, 50 + 400, 1},
      {eMultiGameTypeRoyale, 6, 1, {true, 1, 5, 0}, 50 + 500, 2},
      {eMultiGameTypeRacing, 2, 0, {false, 0, 0, 1}, 50 + 150, 1},
      {eMultiGameTypeRacing, 4, 0, {false, 0, 0, 3}, 50 + 100, 0},
      {eMultiGameTypeRacing, 6, 0, {false, 0, 0, 6}, 50, 0},
      {eMultiGameTypePortAttack, 3, 0, {true, 3, 3, 0}, 60 + 1000, 1},
  };
  for (const auto& c : cases) {
    match->gameConfig.gameType = c.type;
    // Copies of the first player bring the field to the wanted size without a larger room: a field
    // of 4 is three copies and then the last player.
    match->allPlayersOnStart.assign(size_t(c.field), match->players.front());
    match->allPlayersOnStart.back() = match->players.back();
    match->totalReceivedDamage_crew = c.taken;
    const MatchReward reward = MatchReward::For(*match, c.outcome);
    EXPECT_EQ(reward.TotalGold(), c.gold) << EnumName(c.type) << c.field;
    EXPECT_EQ(reward.scorePoints, c.points) << EnumName(c.type) << c.field;
  }
}

TEST_F(RewardTest, RespawnsRaiseTheCapAndThePrize) {
  config.respawnCnt = 2;
  OpenRoom(eMultiGameTypeRoyale, 3);
  match->allPlayersOnStart = match->players;
  Captain(1).victory = true;
  for (const auto& player : match->players) player->deathsCount = 3;
  // A million is far beyond what is paid for, so damageGold shows the cap itself.
  match->totalDealtDamage_sail = 1e6f;
  const MatchReward reward = MatchReward::For(*match, {true, 1, 2, 0});
  EXPECT_EQ(reward.damageGold, 1600);
  EXPECT_EQ(reward.victoryGold, 400);
}

TEST_F(RewardTest, TakenPortBanksTheExperienceThatWasShown) {
  OpenRoom(eMultiGameTypePortAttack, 2);
  match->totalDealtDamage_hull = 400;
  match->levelLoaded = true;
  Captain(1).startingLevel = 1;
  Hear(1, eMsg_SetPlayerVictory, 1, 2, 2);
  const int shown = match->finishMissionExperiencePoints;
  // The victory must add something to the experience for 400 damage, and the bank must get that
  // same total.
  EXPECT_GT(shown, Player::CalcExperienceFromMultiplayerDamage(400));
  EXPECT_EQ(match->GetExperienceToBank(), shown);
}

TEST_F(RewardTest, LeavingEarlyCostsAPointUnlessAHostAsksForNewRivals) {
  // The temporary stream closes at the end of this statement, so the settings are on disk before
  // the room opens.
  std::ofstream(DataFolder() + "/dev_mode") << "MultiplayerNoLeaderboardPointsForRecentPlayerTimeMin = 5\n"
                                               "MultiplayerNoTournamentPointsForRecentPlayerTimeMin = 5";
  OpenRoom(eMultiGameTypePvP, 2);
  match->allPlayersOnStart = match->players;
  match->StartCheckPlayingWithRecentPlayersOrTheSameIP();
  match->SendScoreToServer();
  EXPECT_EQ(match->finishMissionScorePoints, -1);
  EXPECT_FALSE(match->HaveScorePointsToSend(true));

  // The same rivals meet again within the five minutes set above, so both kinds of points are
  // withheld. At 301 seconds, one past the limit, they count again.
  match->StartCheckPlayingWithRecentPlayersOrTheSameIP();
  EXPECT_TRUE(match->notSendMissionScorePoints && match->notSendMissionTournamentPoints);
  DateTime::SetClock(DateTime::UtcNow().AddSeconds(301));
  match->StartCheckPlayingWithRecentPlayersOrTheSameIP();
  EXPECT_FALSE(match->notSendMissionScorePoints);
}

}  // namespace
