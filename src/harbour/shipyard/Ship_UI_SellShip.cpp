/*
 * Shows the selected ship with her picture and price, and trades her for gold. Enabling the window
 * takes the selection into `m`, which both the display and the sale then use. A premium ship takes
 * a detour through a question box, whose yes comes back to the same sale with `confirm` set.
 */
#include "harbour/shipyard/Ship_UI_SellShip.h"

#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "models/ships/ShipProfile.h"
#include "sea/command/ShipControl.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_SellShip, FIELDS(textName, textPrice, picture, buttonClose), MESSAGES(OnSellShip));

void Ship_UI_SellShip::OnEnabled() { SetManifest(SelectedManifest()); }

void Ship_UI_SellShip::SetManifest(ManifestPtr mi) {
  m = std::move(mi);
  if (m) ShipControl::SelectShip(m->ship);
  if (m) ShipProfile::Show(picture.get(), m->typeID);
  UI::SetText(textName, m ? fmt::format("{}  {}", ShipData::GetTypeName(m->typeID), m->myName) : "");
  UI::SetText(textPrice, m ? fmt::format("{}: {}", Trl::Get("tPrice"), m->GetSellPrice()) : "");
}

void Ship_UI_SellShip::OnMakeSellShip(bool confirm) {
  if (!m) return PressButton(buttonClose);
  if (!confirm && ShipData::IsPremium(*m, true)) {
    return AskOverScreen(Trl::Get("tDestroyPremiumShipWarning"),
                         CallbackTo(this, &Ship_UI_SellShip::ConfirmSellCallback));
  }
  // Read once and first: reputation and gold then rest on the same figure, and `m` must not be
  // read after the move below.
  const int price = m->GetSellPrice();
  Player::AddReputationFromShopTransaction(price);
  Player::AddGold(price);
  Player::RemoveShip(std::move(m));
  Player::RaiseChangesCounter();
  PressButton(buttonClose);
}

void Ship_UI_SellShip::ConfirmSellCallback(bool ret) {
  if (ret) OnMakeSellShip(true);
}
