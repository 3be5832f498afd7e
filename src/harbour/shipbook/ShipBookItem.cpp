/*
 * Builds the pages of one list of the ship book from the table of ship types. Rows pass through a
 * filter by purpose, premium ones take their name from the translations, and the survivors are
 * inserted in display order, which is the table's order but for two classes.
 */
#include "harbour/shipbook/ShipBookItem.h"

#include "state/fleet/ShipData.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/text/Trl.h"

namespace {

constexpr int kWithdrawnType = 881;

eShipPurpose PurposeIn(eShipPurpose list, const ShipDataElement& row) {
  // The Dutch flute counts as premium unless the civil list is being filled, where her row's own
  // purpose decides. She can therefore stand in two lists.
  return row.id == ShipData::dutchFlute && list != eShipPurpose::civil ? eShipPurpose::premium : row.purpose;
}

/// Two classes with late numbers are shown among ships of their own size.
void InsertInOrder(std::vector<ShipBookItem>& ships, ShipBookItem item) {
  const eShipType before = item.type == eShipType::xebec   ? eShipType::snow
                           : item.type == eShipType::flute ? eShipType::galeon
                                                           : eShipType::num;
  // Ships of other classes look for a type that stands for none, so they go to the end. A xebec
  // goes before the first snow already listed, and a second xebec lands between the first and that
  // snow; without a snow she goes to the end too.
  const auto place = std::find_if(ships.begin(), ships.end(), [&](const auto& other) { return other.type == before; });
  ships.insert(place, std::move(item));
}

}  // namespace

std::string ShipBookItem::Sku() const { return GameIAPShop_Callbacks::prefix_ship + std::to_string(id); }

std::vector<ShipBookItem> ShipBookItem::FillShipsList(eShipPurpose list) {
  std::vector<ShipBookItem> ships;
  // The first row is the floating cargo.
  for (int index = 1; index < ShipData::GetShipsCount(); ++index) {
    const ShipDataElement& row = ShipData::Get(ShipData::GetIDByIndex(index));
    if (row.id == kWithdrawnType || PurposeIn(list, row) != list) continue;
    ShipBookItem item{row.id, row.type, list == eShipPurpose::premium, ShipData::GetClassName(row.type)};
    if (item.premium) {
      const std::string key = "tName_" + GameIAPShop::GetSkuForTrl(item.Sku());
      if (!Trl::Has(key)) continue;
      item.name = Trl::Get(key);
    }
    InsertInOrder(ships, std::move(item));
  }
  return ships;
}
