#pragma once

#include "harbour/fleet/ShipList.h"

class MUI_ClippedScroll;
class Ship_UI_ShipLine;

/// The fleet list. In port it says which ships sail and in what order; in the multiplayer menu it chooses the one ship
/// for a match, and remembers the last choice for each tier.
class Ship_UI_Ships : public ShipList {
public:
  Ref<MUI_ClippedScroll> scrollerObject;

  /// A negative minimum admits every tier.
  void SetMultiplayerMatchingTiers(int lowest, int highest);
  void RebuildList() { StartTask(BuildList(false)); }
  void EnsureVisible(const ManifestPtr& m);
  std::vector<Ship_UI_ShipLine*> Lines() const;
  /// Leaves the list of the multiplayer menu.
  void OnBack();

private:
  void OnEnabled() override;
  Task BuildList(bool fromEnable);
  void ListShipsInPort();
  void ListShipsForMatch();
  bool IsTierAllowed(int tier) const { return minTier < 0 || (tier >= minTier && tier <= maxTier); }
  void SaveMultiSelectedShip() const;
  void SelectLastMultiShip() const;

  int minTier = -1;
  int maxTier = -1;
  size_t prevCnt = 0;
};
