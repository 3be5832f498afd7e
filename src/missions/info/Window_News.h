#pragma once

#include "engine/Engine.h"

/// The day's newspaper: the latest turn of history, and the goods that are scarce this month.
class Window_News : public Component {
public:
  Ref<Text> text;

  /// Moves the calendar, to proof-read the news. No player's button calls it.
  void AddDay(int i);

private:
  void OnEnabled() override { Print(); }
  void Print();
};
