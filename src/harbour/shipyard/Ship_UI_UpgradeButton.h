#pragma once

#include "engine/Engine.h"
#include "state/fleet/eUpgrade.h"

/// One node of the upgrade tree. Its look says whether the selected ship has it, could have it now, or not yet.
class Ship_UI_UpgradeButton : public Component {
public:
  eUpgrade id = eUpgrade::none;
  eUpgrade previous = eUpgrade::none;  ///< What must be fitted first.
  int price = 100;                     ///< Before the size of the ship is counted.
  std::shared_ptr<Material> materialReady, materialOK, materialDisabled;
  Ref<Text> title;
  Ref<Renderer> picture;

  /// For the selected ship.
  int Price() const;
  void Click();

private:
  void OnEnabled() override;
};

/// Hides a decoration of the tree when the selected ship can never have its upgrade.
class HideWhenBlockedUpgrade : public Component {
public:
  eUpgrade upgrade = eUpgrade::none;

private:
  void OnEnabled() override;
};
