/*
 * Makes the shop's rows by copying a template, and fills in the figures of a ship for its
 * description panel. The records name the parts that content can set. A copied row starts with the
 * template's references, which are then replaced by the parts of the copy.
 */
#include "store/shop/ShopWidgets.h"

#include "engine/render/Text.h"
#include "harbour/fleet/FleetLimit.h"
#include "harbour/fleet/Ship_Info.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "store/ListRows.h"
#include "ui/UI.h"

// The fields shopItem and descriptionText are not listed, because AddRows and UpdateItem fill
// them.
RECORD(IAPItemObject, FIELDS(group, button, descriptionButton, buttondisabled, itemIcon, name, price, priceDisabled,
                             priceGold, priceGoldDisabled, iconGold, iconGoldDisabled, nextPos));
RECORD(IAPItemDescription, FIELDS(group, button, buttonDisabled, icon, name, descr, price));
RECORD(IAPItemDescriptionShip, BASE(IAPItemDescription),
       FIELDS(sails, hull, cargo, crew, cannons, speed, sideSpeed, deadAngle, broadsideRatio, fleet));

IAPItemObject IAPItemObject::CopyAsRow(Object* parent, int index) const {
  IAPItemObject row = *this;
  row.group = ListRows::Add(*group, *nextPos, parent, index);
  // Until this call the row still refers to the template's parts. A part that is missing here
  // would make each row write into the template. The nextPos of the template is kept, since it
  // only serves to place rows.
  ListRows::FindPartsIn(*row.group, row.button, row.descriptionButton, row.buttondisabled, row.itemIcon, row.name,
                        row.price, row.priceDisabled, row.priceGold, row.priceGoldDisabled, row.iconGold,
                        row.iconGoldDisabled);
  return row;
}

void IAPItemDescriptionShip::ShowFigures(const IAPShopItem& ship) const {
  const ShipDataElement* type = ShipData::Find(ship.customValInt1);
  if (!type) return Log::Error("IAP: Not found ship {} description {}", ship.customValInt1, ship.sku);
  // The figures are computed from a ship, so a new one of this type is made just to be measured.
  const ManifestPtr item = Manifest::NewShip(type->id);
  UI::SetText(fleet, Player::IsInBaseOrTown() ? FleetLimit::ForBuyer() : "");
  UI::SetText(sails, Ship_Info::SailTextNum(*item));
  UI::SetText(hull, Ship_Info::HullTextNum(*item));
  UI::SetText(cargo, Ship_Info::CargoTextNum(*item, false));
  UI::SetText(crew, Ship_Info::CrewTextNum(*item));
  UI::SetText(cannons, Ship_Info::GunsTextNum(*item));
  UI::SetText(broadsideRatio, Ship_Info::BroadsideRatioTextNum(*item));
  UI::SetText(speed, Str::FromFloat(type->speed.x) + " kn");
  UI::SetText(sideSpeed, Str::FromFloat(type->speed.y));
  // Ships with steam show their steam speed here. Others show the whole dead angle, twice the
  // stored one: 35 is shown as 70°.
  UI::SetText(deadAngle, type->steamSpeed > 0 ? Str::FromFloat(type->steamSpeed) + " kn"
                                              : Str::FromFloat(2 * type->deadAngle) + "°");
}
