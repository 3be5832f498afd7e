#pragma once

#include "engine/Engine.h"

/// The way from a town to its dice table. It shows `entry` to a captain who has learnt the game, in the builds whose
/// stores allow gambling.
class DicePokerButton : public Component {
public:
  /// Gone at sea, with the rest of the port menu.
  Ref<Object> entry;

  static bool IsAllowed();
  void SitDown();

private:
  void OnEnabled() override { StartTask(Watch()); }
  Task Watch();
};
