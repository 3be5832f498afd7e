#pragma once

#include "engine/Engine.h"
#include "minigames/dice/PokerHand.h"

class Dice;

/// Poker dice against the computer at a tavern table: a stake, three rounds of throws, and the better hand takes the
/// gold. Every coin that changes hands is saved at once, so that quitting takes nothing back.
class DicePoker : public Component {
public:
  static constexpr int kLowestStake = 5;

  /// The pattern of all ten.
  Ref<Dice> dice;
  /// The player's five faces, then the computer's.
  std::vector<Ref<Renderer>> button;
  Ref<Text> text, goldText, pGoldText;
  Ref<Object> buttonThrow, buttonRaise, buttonWait, buttonBet, buttonClose, buttonOK;

  void Bet(int stake);
  void Raise();
  /// Only the player's own slots, and only between rounds.
  void HoldDice(int slot);
  /// One round: the player's free dice, then the computer's.
  Task Throw();
  /// Clears the table for another game.
  void GetMoney() { ResetGame(); }
  /// Back to the port.
  void Close();

private:
  /// A value belongs to its slot, not to a die: the values are sorted after every throw.
  struct Side {
    std::array<Ref<Dice>, kPokerDice> dice;
    std::array<Ref<Renderer>, kPokerDice> buttons;
    PokerHand result{};
    PokerHolds hold{};
  };

  void Start() override;
  void MakeDice();
  void ResetGame();
  void Stake();
  void PrintGold();

  Task Roll(Side* side);
  void ThrowActiveDices(Side& side);
  static void CountDices(Side& side);
  static void Hold(Side& side, const PokerHolds& holds);
  Task ShakeWhileRolling();

  void OfferRound();
  void CountResult();
  void Say(const std::string& message);
  bool CanAffordBet() const;

  Side player, computer;
  int bet = kLowestStake;
  /// On the table.
  int gold = 0;
  /// The round, 1 to 3; 4 once the game is decided.
  int stage = 1;
  /// From the player's throw to the end of the computer's.
  bool roundUnderWay = false;
  /// The dice in the tray have been looked at, and had not settled.
  bool roll = false;
};
