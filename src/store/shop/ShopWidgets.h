// The parts of the shop's rows and description panels.
#pragma once

#include "store/shop/IAPShopItem.h"

/// One row. The parts of the template row have names of their own, by which those of a copy are found.
struct IAPItemObject {
  Ref<Object> group, button, descriptionButton;
  Ref<Object> buttondisabled;  ///< In place of the button, when the gold does not suffice.
  Ref<Renderer> itemIcon;
  Ref<Text> name, price, priceDisabled, priceGold, priceGoldDisabled;
  Ref<Object> iconGold, iconGoldDisabled;
  Ref<Object> nextPos;  ///< Beside the template, where a second row would be.

  std::optional<IAPShopItem> shopItem;
  std::string descriptionText;

  /// A shown copy of this template, as the row of that number under `parent`.
  IAPItemObject CopyAsRow(Object* parent, int index) const;
};

struct IAPItemDescription {
  Ref<Object> group, button, buttonDisabled;
  Ref<Renderer> icon;
  Ref<Text> name, descr, price;
};

struct IAPItemDescriptionShip : IAPItemDescription {
  Ref<Text> sails, hull, cargo, crew, cannons, speed, sideSpeed, deadAngle, broadsideRatio, fleet;

  void ShowFigures(const IAPShopItem& ship) const;
};
