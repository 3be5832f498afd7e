#pragma once

#include "engine/Engine.h"

class Manifest;
using ManifestPtr = std::shared_ptr<Manifest>;

/// Sells the selected ship. The button that opens it must keep the player from selling his last.
class Ship_UI_SellShip : public Component {
public:
  Ref<Text> textName, textPrice;
  Ref<Renderer> picture;
  Ref<Object> buttonClose;

  void SetManifest(ManifestPtr mi);
  void OnSellShip() { OnMakeSellShip(false); }

private:
  void OnEnabled() override;
  void OnMakeSellShip(bool confirm);
  void ConfirmSellCallback(bool ret);

  ManifestPtr m;
};
