/*
 * Breaks up the selected ship and puts her wood, sailcloth and guns into the warehouse of this
 * base. SetManifest works out the yield, shows it and keeps the amounts; FitsWarehouse weighs
 * those amounts, both for the buttons and again before the deed. OnMakeRecycle does the work, and
 * for a premium ship it first sends the player through a question that calls it back.
 */
#include "harbour/shipyard/Ship_UI_Recycle.h"

#include "engine/render/Text.h"
#include "frame/platform/Platform.h"
#include "harbour/ScreenHelpers.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_Recycle,
          FIELDS(textName, valueWood, valueSailcloth, valueGuns, shipyardInfo, labelWarehouseInfo, buttonRecycle,
                 buttonClose),
          MESSAGES(OnRecycle));

namespace {

/// Returns the yield with the shipyard's bonus. In a month when timber is scarce, a great ship from a store that takes
/// gold would fetch more than her price with it.
int ShowYield(Text* label, eCargo good, int plain, const Manifest& ship) {
  const bool boughtForGold = Platform::inappsForGold && !ship.inAppPurchaseInfo.empty();
  const ManifestPtr shipyard = boughtForGold ? nullptr : Player::GetShipyardManifestInThisBase();
  const int total = shipyard ? BData::GetShipyardRecycleCargoCount(*shipyard, good, plain) : plain;
  // The bonus is shown apart: 40 plain and 50 in all reads "40+10". The caller keeps the 50, which
  // is what enters the warehouse.
  UI::SetText(label, total > plain ? fmt::format("{}+{}", plain, total - plain) : std::to_string(plain));
  return total;
}

}  // namespace

void Ship_UI_Recycle::OnEnabled() { SetManifest(SelectedManifest()); }

void Ship_UI_Recycle::SetManifest(ManifestPtr mi) {
  m = std::move(mi);
  UI::SetText(textName, m ? fmt::format("{}  {}", ShipData::GetTypeName(m->typeID), m->myName) : "");
  mw = Player::GetWarehouseManifestInThisBase();
  // Cleared first, so that no amounts of a ship shown earlier remain when there is none to break
  // up now.
  wood = sailcloth = guns = 0;
  if (Ship* ship = m ? m->ship.get() : nullptr) {
    ShipControl::SelectShip(ship);
    wood = ShowYield(valueWood, eCargo::wood, ship->GetWoodsCountForRecycle(), *m);
    sailcloth = ShowYield(valueSailcloth, eCargo::sailCloth, ship->GetSailClothCountForRecycle(), *m);
    // Guns get no shipyard bonus, unlike wood and sailcloth.
    guns = ship->GetGunsCountForRecycle();
    UI::SetText(valueGuns, std::to_string(guns));
  }
  UI::SetEnabled(buttonRecycle, FitsWarehouse());
  SetActive(shipyardInfo, FitsWarehouse());
  SetActive(labelWarehouseInfo, !FitsWarehouse());
}

bool Ship_UI_Recycle::FitsWarehouse() const {
  const int weight = Cargo::GetWeight(eCargo::wood, wood) + Cargo::GetWeight(eCargo::sailCloth, sailcloth) +
                     Cargo::GetWeight(eCargo::cannon, guns);
  // All three goods must fit together; a load that fills the space exactly is accepted. Without a
  // ship or a warehouse the answer is no.
  return m && mw && mw->hold->GetFreeSpace() >= weight;
}

void Ship_UI_Recycle::OnMakeRecycle(bool confirm) {
  if (!FitsWarehouse()) return;
  // The confirmed call comes back with true and skips the question, but passes the test of space
  // above once more, as the warehouse may have changed.
  if (!confirm && ShipData::IsPremium(*m, true)) {
    return AskOverScreen(Trl::Get("tDestroyPremiumShipWarning"),
                         CallbackTo(this, &Ship_UI_Recycle::ConfirmRecycleCallback));
  }
  mw->hold->Add(eCargo::wood, wood);
  mw->hold->Add(eCargo::sailCloth, sailcloth);
  mw->hold->Add(eCargo::cannon, guns);
  // The manifest is given away here, so the goods are stored before it and nothing after it may
  // use m.
  Player::RemoveShip(std::move(m));
  Player::RaiseChangesCounter();
  PressButton(buttonClose);
}

void Ship_UI_Recycle::ConfirmRecycleCallback(bool ret) {
  if (ret) OnMakeRecycle(true);
}
