#pragma once

#include "engine/Engine.h"

/// Trades spare skill points for repair kits, gold or rubies. The first two rates vary with place and time, and fall
/// with every trade until the window is opened again. What gold has bought fetches no more than it cost.
class Window_UI_change_SP : public Component {
public:
  /// Points, kits and gold held; the rates for kits, gold and rubies; rubies held.
  std::array<Ref<Text>, 7> text;
  std::array<Ref<Object>, 3> trade;  ///< The buttons, for kits, gold and rubies.
  Ref<Object> groupRubinExchange;
  int rateSkills4Rubin = 5;  ///< Points for one ruby; 0 for no such trade.

  void ChangeForRK();
  void ChangeForGold();
  void ChangeForRubin();

private:
  void OnEnabled() override;
  void UpdateTexts();
  int KitsForPoint() const;
  int GoldForPoint() const;

  // What one point brings.
  int rateRK = 5;
  int rateGold = 1000;
};
