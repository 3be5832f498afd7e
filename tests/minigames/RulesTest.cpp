/*
 * Tests the rules of dice poker and of battleships as plain functions, without a scene. The poker
 * half checks how hands are valued and which dice the computer keeps. The fleet half checks
 * turning, spacing and the string in which a fleet is sent, where reading must undo writing or
 * fall back to the default fleet.
 */
#include <gtest/gtest.h>

#include "minigames/battleships/BattleshipsFleet.h"
#include "minigames/dice/PokerHand.h"

namespace {

using enum eBShipType;
using enum eBShipDir;

TEST(PokerRules, HandsRankByKindAndOneFace) {
  // Each kind has its own hundred, plus the deciding face less one: five threes are 700 + 2. A
  // full house counts its triple and two pairs the higher pair. A hand with nothing is worth its
  // sum, as 1 + 2 + 3 + 4 + 6 = 16.
  const std::pair<PokerHand, int> cases[] = {{{3, 3, 3, 3, 3}, 702}, {{1, 1, 6, 1, 1}, 600}, {{6, 6, 6, 2, 2}, 505},
                                             {{2, 2, 2, 6, 6}, 501}, {{2, 3, 4, 5, 6}, 401}, {{5, 4, 3, 2, 1}, 400},
                                             {{4, 4, 4, 1, 6}, 303}, {{6, 6, 5, 5, 1}, 205}, {{6, 6, 2, 2, 3}, 205},
                                             {{1, 1, 4, 5, 6}, 100}, {{1, 2, 3, 4, 6}, 16},  {{1, 3, 4, 5, 6}, 19}};
  for (const auto& [hand, value] : cases) EXPECT_EQ(HandValue(hand), value);
}

TEST(PokerRules, ComputerKeepsWhatCanStillWin) {
  // These are the lowest and the highest hand there are. In the last round the computer stands on
  // any hand that wins or draws, while against five sixes it gives up even a straight.
  constexpr PokerHand kWeak{1, 2, 3, 4, 6}, kBest{6, 6, 6, 6, 6};
  const struct {
    PokerHand own, players;
    bool lastRound;
    std::string holds;
  } cases[] = {{{2, 2, 2, 4, 5}, kWeak, false, "xxx.."},
               {{2, 2, 2, 4, 5}, kWeak, true, "xxxxx"},
               {{1, 1, 3, 5, 5}, kBest, true, "...xx"},
               {{1, 2, 3, 4, 5}, kWeak, false, "xxxxx"},
               {{1, 2, 3, 4, 5}, kBest, false, "....."},
               {{1, 1, 1, 1, 1}, kBest, false, "....."},
               {{2, 2, 4, 4, 4}, kWeak, false, "xxxxx"},
               {{2, 2, 4, 4, 4}, kBest, false, "..xxx"},
               {{1, 4, 4, 4, 4}, kWeak, false, ".xxxx"},
               {kWeak, kWeak, false, "....."},
               {kWeak, kWeak, true, "xxxxx"}};
  for (const auto& [own, players, lastRound, holds] : cases) {
    std::string chosen;
    for (const bool held : ComputerHolds(own, players, lastRound)) chosen += held ? 'x' : '.';
    EXPECT_EQ(chosen, holds) << HandValue(own) << " against " << HandValue(players);
  }
}

TEST(FleetRules, ShipsTurnAboutTheTappedCellAndStayOnTheBoard) {
  BShipInfo ship{mast4, {0, 0}, right};
  // Turning about the third cell would start the ship at {2, -2}, so it is pushed back to the edge
  // of the board.
  ship.TurnAbout({2, 0});
  EXPECT_EQ(ship, (BShipInfo{mast4, {2, 0}, down}));

  ship = {mast3, {5, 5}, down};
  for (const BShipInfo& turned : {BShipInfo{mast3, {7, 7}, left}, {mast3, {5, 9}, up}, {mast3, {3, 7}, right}}) {
    ship.TurnAbout({5, 7});
    EXPECT_EQ(ship, turned);
  }
}

TEST(FleetRules, ShipsMayNotTouchEvenAtACorner) {
  // The first ship ends at {0, 1}, which meets {1, 2} at a corner. One row further down there is a
  // free cell between them.
  EXPECT_FALSE(IsValidShipPosition({{mast2, {0, 0}, down}, {mast1, {1, 2}}}, 0));
  EXPECT_TRUE(IsValidShipPosition({{mast2, {0, 0}, down}, {mast1, {1, 3}}}, 0));
}

TEST(FleetRules, RandomFleetsAreLegalAndSurviveTheWire) {
  for (int seed = 0; seed < 200; ++seed) {
    Random::Seed(seed);
    const BattleshipsFleet fleet = RandomFleet();
    for (size_t ship = 0; ship < fleet.size(); ++ship) ASSERT_TRUE(IsValidShipPosition(fleet, ship));
    const std::string sent = Scramble(GetShipsAsString(fleet), "Ключ7");
    // Scrambling twice with one key must restore the text, so this makes sure that the first pass
    // changed it.
    ASSERT_NE(sent, GetShipsAsString(fleet));
    ASSERT_EQ(Str::Encode(Str::Decode(sent)), sent);
    ASSERT_EQ(ReadShipsFromString(Scramble(sent, "Ключ7")), fleet);
  }
}

TEST(FleetRules, ABadBoardStringLeavesTheDefaultFleet) {
  const std::string rest = ";2;0;2;2;4;2;4;0;2;4;3;2;4;6;2;6;0;2;6;2;2;6;4;2;6;6;2";
  EXPECT_EQ(GetShipsAsString(DefaultFleet()), "0;0;2" + rest);
  EXPECT_NE(ReadShipsFromString("9;0;2" + rest), DefaultFleet());
  // The field is cut short, overlong, not a number, out of range or off the board. The largest int
  // is there because adding a ship's length to it would overflow.
  for (const char* first :
       {"9;0", "9;0;2;1", "9;x;2", "9;0;4", "10;0;2", "-1;0;3", "9;7;2", "2;9;1", "9;2147483647;2"}) {
    EXPECT_EQ(ReadShipsFromString(first + rest), DefaultFleet()) << first;
  }
}

}  // namespace
