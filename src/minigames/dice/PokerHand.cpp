/*
 * Ranks a hand by its largest set of equal faces and by whether a pair is left beside it. The face
 * adds 0 to 5 to a base value, too little to reach the next kind of hand. `ComputerHolds` compares
 * both hands by the same values.
 */
#include "minigames/dice/PokerHand.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr int kPair = 100;
constexpr int kTwoPairs = 200;
constexpr int kThreeOfAKind = 300;
constexpr int kSmallStraight = 400;
constexpr int kBigStraight = 401;
constexpr int kFullHouse = 500;
constexpr int kFourOfAKind = 600;
constexpr int kFiveOfAKind = 700;

/// The face that shows most often; of two such, the higher.
struct Set {
  int face = 0;
  int count = 0;
};

Set LargestSet(const PokerHand& hand, int butFace = 0) {
  Set largest;
  for (int face = 1; face <= 6; ++face) {
    const int count = int(std::ranges::count(hand, face));
    if (face != butFace && count >= largest.count) largest = {face, count};
  }
  return largest;
}

}  // namespace

int HandValue(const PokerHand& hand) {
  // For 2 2 5 5 6 the fives win the tie, the twos are the pair left over, and the hand is worth
  // 200 + 4 = 204.
  const Set set = LargestSet(hand);
  const bool andAPair = LargestSet(hand, set.face).count == 2;
  const int rank = set.face - 1;
  switch (set.count) {
    case 5: return kFiveOfAKind + rank;
    case 4: return kFourOfAKind + rank;
    case 3: return (andAPair ? kFullHouse : kThreeOfAKind) + rank;
    case 2: return (andAPair ? kTwoPairs : kPair) + rank;
  }
  // Five different faces leave out one of the six, so a lowest 2 means 2 to 6 and a highest 5
  // means 1 to 5. Other hands sum to 16 to 19.
  if (std::ranges::min(hand) == 2) return kBigStraight;
  if (std::ranges::max(hand) == 5) return kSmallStraight;
  return std::accumulate(hand.begin(), hand.end(), 0);
}

PokerHolds ComputerHolds(const PokerHand& own, const PokerHand& players, bool lastRound) {
  const int value = HandValue(own);
  const bool usesAllFive = value >= kFiveOfAKind || (value >= kSmallStraight && value < kFourOfAKind);
  PokerHolds holds{};
  if (value >= HandValue(players) && (lastRound || usesAllFive)) {
    holds.fill(true);
  } else if (const Set set = LargestSet(own); set.count > 1 && set.count < kPokerDice) {
    std::ranges::transform(own, holds.begin(), [&set](int face) { return face == set.face; });
  }
  return holds;
}
