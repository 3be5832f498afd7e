#pragma once

#include "engine/Engine.h"

class Dice;
class MUI_Scroll;

/// The daily reward: the player throws two dice, may throw either once more, and claims what their sum is worth.
/// The prize is only put by here; the career pays it when it next starts.
class DiceGame : public Component {
public:
  /// For the sums 4 to 11.
  static constexpr std::array<int, 8> goldRewards{350, 200, 150, 100, 120, 180, 400, 800};

  std::vector<Ref<Dice>> dice;
  std::vector<Ref<Renderer>> button;  ///< One for each die.
  Ref<Text> text, rewardList;
  Ref<Object> buttonThrow, buttonThrow2, buttonClaim, buttonClose;
  Ref<MUI_Scroll> rewardInfoScroll;

  Task Throw();
  Task Throw2();
  void HoldDice(int i);
  void Claim();
  void Close();
  void OnShowHideRewardInfo();

private:
  void Start() override;
  void ResetGame();
  /// Ends when all lie still, with their faces on the buttons.
  Task RollFreeDice();
  void Shake();
  void OfferNextStep();

  /// The face of each held die; 0 for a free one.
  std::vector<int> result;
  bool roll = false;
  /// 1 while dice may be held and thrown again, then 2.
  int stage = 1;
};
