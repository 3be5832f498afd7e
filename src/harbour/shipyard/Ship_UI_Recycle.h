#pragma once

#include "engine/Engine.h"

class Manifest;
using ManifestPtr = std::shared_ptr<Manifest>;

/// Breaks the selected ship up in a base: her timber, canvas and guns go to the warehouse, and a better shipyard saves
/// more of them. The button that opens it must keep the player from losing his last ship.
class Ship_UI_Recycle : public Component {
public:
  Ref<Text> textName;
  Ref<Text> valueWood, valueSailcloth, valueGuns;
  /// Shown when the goods fit the warehouse, and when they do not.
  Ref<Text> shipyardInfo, labelWarehouseInfo;
  Ref<Object> buttonRecycle, buttonClose;

  void SetManifest(ManifestPtr mi);
  void OnRecycle() { OnMakeRecycle(false); }

private:
  void OnEnabled() override;
  bool FitsWarehouse() const;
  void OnMakeRecycle(bool confirm);
  void ConfirmRecycleCallback(bool ret);

  ManifestPtr m;
  ManifestPtr mw;  ///< The warehouse.
  int wood = 0, sailcloth = 0, guns = 0;
};
