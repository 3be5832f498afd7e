/*
 * Checks how a career advances: experience, gold, reputation, the calendar, pirate clans, home
 * nation and ship plans. Each test changes the static state of Player through its own calls and
 * then asks Player, Party or TownsParty what follows from it. Where a rule depends on the date,
 * SetDate has to run first.
 */
#include "CareerTest.h"
#include "state/factions/Party.h"
#include "state/factions/Reputation.h"
#include "state/factions/TownsParty.h"
#include "state/story/GameDate.h"

namespace {

class ProgressTest : public CareerTest {
protected:
  static void SetDate(int year, int month) {
    // Years have 360 days and months 30, and day 0 is 19 March 1768, which lies 78 days after 1
    // January. June 1776 gives 2880 + 150 - 78 = 2952. GameDate keeps its own copy, hence the
    // Init.
    Player::day = (year - 1768) * 360 + (month - 1) * 30 - 78;
    GameDate::Init();
  }
};

TEST_F(ProgressTest, LevelsNeedMoreThanTheirThreshold) {
  Player::AddExperience(160);
  EXPECT_EQ(Player::GetLevel(), 1);
  Player::AddExperience(840);
  EXPECT_EQ(std::tuple(Player::GetLevel(), Player::GetSkillPoints()), std::tuple(4, 4));
  Player::upgrade.Add(eSkill::quickExp);
  Player::AddExperience(5);
  EXPECT_EQ(Player::GetExperience(), 1006);
}

TEST_F(ProgressTest, GoldNeitherOverflowsNorBecomesADebt) {
  Player::AddGold(INT32_MAX);
  // The cap lies 1000000 below INT32_MAX. Adding INT32_MIN to it gives -1000001, which has to end
  // as 0.
  EXPECT_EQ(Player::GetGold(), 2146483647);
  Player::AddGold(INT32_MIN);
  EXPECT_EQ(Player::GetGold(), 0);
}

TEST_F(ProgressTest, OneDealAStayRaisesReputation) {
  EXPECT_EQ(Reputation::GetText(eParty::spain), "merchant");
  Player::AddReputation(-4, eParty::spain);
  MoveFleetTo(kSpanishTown);
  for (const int gold : {99, 700, 5000}) Player::AddReputationFromShopTransaction(gold);
  EXPECT_EQ(Player::GetReputation(eParty::spain), 0.75f);
  EXPECT_EQ(Reputation::GetText(eParty::spain), "sailor");
  Player::Save();
  Restart();
  Player::AddReputationFromShopTransaction(700);
  EXPECT_EQ(Player::GetReputation(eParty::spain), 0.75f) << "a restart is no new stay";
}

TEST_F(ProgressTest, NationsAndTownsFollowTheCalendar) {
  SetDate(1776, 6);
  // The same gain is given in June and in July, so the final 60 shows whether the June one
  // counted.
  Player::AddReputation(10, eParty::usa);
  for (int draw = 0; draw < 100; ++draw) ASSERT_LE(Party::GetRandomParty(), eParty::netherland);
  SetDate(1776, 7);
  Player::AddReputation(10, eParty::usa);
  EXPECT_EQ(Player::reputationUSA, 60);

  AddPlace(121, eLoc::town, eParty::denmark, kZero);
  Location& town = *Map::GetLocation(121);
  for (const auto& [year, month, owner] : {std::tuple(1778, 8, eParty::denmark),
                                           {1778, 9, eParty::french},
                                           {1794, 11, eParty::british},
                                           {1817, 1, eParty::french}}) {
    SetDate(year, month);
    TownsParty::UpdateParty(town);
    EXPECT_EQ(town.party, owner) << year;
  }
}

TEST_F(ProgressTest, BeatenClansAreNotMetAgain) {
  Player::maxBaseArea = 5;
  Player::pirateFlags.AddFlag(eParty::lastPirate);
  EXPECT_FALSE(Party::IsPirateAlive(eParty::pirate3));
  EXPECT_TRUE(Party::IsPirateAlive(eParty::pirate5));
  for (int draw = 0; draw < 200; ++draw) ASSERT_TRUE(Party::IsPirateAlive(Party::GetRandomPirateParty()));
}

TEST_F(ProgressTest, HomeNationIsAFriendUntilThePlayerLeavesIt) {
  Player::SetHomeParty(eParty::spain);
  Party::ResetFriends();
  EXPECT_EQ(Party::GetRadarColor(eParty::spain), eRadarColor::yellow);
  // ResetFriends is not called again, so the change of home party has to take effect by itself.
  Player::SetHomeParty(eParty::freelancer);
  EXPECT_EQ(Party::GetFriend(eParty::spain), eParty::spain);
  EXPECT_EQ(Party::GetRadarColor(eParty::spain), eRadarColor::red);
}

TEST_F(ProgressTest, PlansAreDevelopedUntilCompleteOrTheOfficeFalls) {
  Player::AddShipPlans(951, 90);
  // Restoring 40 must not lower the 90 already held: two days at 7 would then end at 54 instead of
  // the capped 100.
  Player::RestoreShipPlans(951, 40);
  Player::AddShipPlans(651, 10);
  Player::AddShipPlanDevelopment(951, 7);
  Player::AddShipPlanDevelopment(651, 5);
  Player::AddDays(2);
  EXPECT_EQ(Player::shipPlans, (std::vector{951, 100, 651, 20}));
  EXPECT_FALSE(Player::HaveShipPlanInDevelopment(951));
  EXPECT_EQ(Player::GetShipPlanInDevelopmentPercentPerDay(651), 5);
  Player::OnDemolishedBuilding(eBuilding::ConstructionOffice);
  EXPECT_FALSE(Player::HaveShipPlanInDevelopmentInCurrentArea());
}

}  // namespace
