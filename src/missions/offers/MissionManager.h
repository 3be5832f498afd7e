#pragma once

#include "engine/Engine.h"

/// The tavern's rumours: up to three are for sale each day, and each puts a mission on the chart.
class MissionManager : public Component {
public:
  static constexpr int kButtons = 3;

  /// The price labels; the parent of each is its button.
  std::array<Ref<Text>, kButtons> buttons;
  std::array<Ref<Text>, kButtons> bText;
  /// The list and the result.
  std::array<Ref<Object>, 2> window;
  Ref<Text> text;
  Ref<Text> result;
  /// The note that a mission has been marked on the chart.
  Ref<Object> newMissionText;

  /// Buys the rumour on button `b`.
  void Rummors(int b);

private:
  void OnEnabled() override;
  void DrawPrices();
  void FillButtons(bool forSale);
  void ShowResultPage(bool on);
  std::string Buy(int rumour);

  std::array<int, kButtons> type{};  ///< The rumour on each button.
};
