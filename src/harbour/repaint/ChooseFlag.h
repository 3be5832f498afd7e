#pragma once

#include "engine/Engine.h"

/// The flag locker: the player's ships fly his own colours, or those of a pirate clan that he has beaten.
class ChooseFlag : public Component {
public:
  Ref<Renderer> flag;
  /// A button for each clan, in the order of eParty.
  std::vector<Ref<Object>> flags;

  /// 0 is his own flag, 1 the first clan's.
  void SetFlag(int i);
  /// After either of the two flag settings has changed. They exclude each other, and the pirate one wins.
  void UpdateFlags();

private:
  void OnEnabled() override;
  void ShowChosenFlag();
};
