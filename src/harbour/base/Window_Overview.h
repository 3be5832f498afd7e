#pragma once

#include "engine/Engine.h"

/// The ledger of the player's bases. Each column is one text, and a row is the same line in all of them.
class Window_Overview : public Component {
public:
  static constexpr size_t kProductionKinds = 6;

  Ref<Text> text;   ///< Names, and the lines under the table.
  Ref<Text> text2;  ///< The heading over the production columns.
  Ref<Text> text3;  ///< Ships.
  Ref<Text> text4;  ///< Buildings.
  std::array<Ref<Text>, kProductionKinds> prod;

private:
  void OnEnabled() override { PrintOverview(); }
  void PrintOverview();
};
