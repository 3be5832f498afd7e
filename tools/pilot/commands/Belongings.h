#pragma once

#include "../Captain.h"
#include "missions/quests/SideQuestsManager.h"
#include "state/cargo/eCargo.h"

enum class eJob;

/// What a captain would miss, as it is when this is made.
struct Belongings {
  int area, gold, bases;
  eCargo dear, cheap;
  std::vector<int> grantedBases, towns, hiddenTowns, solvedQuests;
  std::vector<int> ships;
  eJob job;
  int jobArea;
  const SideQuestsManager::Quest* quest;
  /// Each with its name.
  std::map<std::string_view, int> riches;
  /// Fights and storms take their toll of these, but no restart does.
  int hands = 0, planks = 0, canvas = 0, guns = 0;

  Belongings();

  /// What he has sold, spent and given up by his own hand since then is no loss.
  void Forgo();
  /// Throws PilotFailure if something has gone of which no window told him.
  void RequireKept(const Captain& captain) const;
  /// Throws PilotFailure unless he has it all, in the same port. Jobs and quests are not saved.
  void RequireRestored(const Captain& captain) const;

private:
  void RequireProperty(const Belongings& now, const Captain& captain) const;
};
