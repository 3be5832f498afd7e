// The rules of dice poker: what a hand is worth, and how the computer plays its own.
#pragma once

#include <array>

inline constexpr int kPokerDice = 5;
/// Faces from 1 to 6, in any order.
using PokerHand = std::array<int, kPokerDice>;
using PokerHolds = std::array<bool, kPokerDice>;

/// The higher value wins. Only the face that names the hand counts: there are no kickers.
int HandValue(const PokerHand& hand);
/// The dice that the computer keeps, once it has seen the player's throw.
PokerHolds ComputerHolds(const PokerHand& own, const PokerHand& players, bool lastRound);
