#pragma once

#include "engine/Engine.h"

enum class eShipType;

/// The icon of a ship class, with its name and how many of them the player owns.
class ShipTypeIcon : public Component {
public:
  eShipType type{};
  std::shared_ptr<Material> materialOK;  ///< Its look when the player owns one.
  Ref<Text> text;

private:
  void OnCreated() override;
  void OnEnabled() override;

  Ref<Renderer> r;
  std::shared_ptr<Material> materialNO;
};
