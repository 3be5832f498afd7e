/*
 * Offers three ships in a town and hands the chosen one to the player. Offers are drawn when the
 * window opens in an area other than the last, and stay in the slots until sold; a sold slot is
 * null, and the display and the purchase both skip it. A sale pays, passes the manifest on,
 * empties the slot and closes the window. A small separate component decides whether the button to
 * the dealer may stay.
 */
#include "harbour/shipyard/Ship_UI_BuyShip.h"

#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/fleet/FleetLimit.h"
#include "harbour/shipyard/ShipFigures.h"
#include "models/ships/ShipProfile.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(Ship_UI_BuyShip,
          FIELDS(shipSlot, picture, buttonBuy, textName, textType, textHull, textSails, textCrew, textCargo, textSpeed,
                 textSpeed2, textDeadAngle, textCannons, textBroadside, textPrice, textFleet, buttonClose,
                 buttonOpenWindow),
          MESSAGES(OnBuyShip));
COMPONENT(BuyShipButton);

namespace {

constexpr int kWarshipOffer = 2;
constexpr int kMostRedraws = 5;
constexpr int kPriceShareForReputation = 3;
constexpr float kSecondsToDecide = 0.2f;

int DrawType(int offer, int previousType) {
  const bool warship = offer == kWarshipOffer;
  int type = warship ? ShipData::GetMilitaryShipForShop(Player::maxMap, Player::area, offer)
                     : ShipData::GetCivilShipForShop(Player::maxMap, Player::area, offer);
  // An offer equal to the one before it is drawn again, up to five times, from the general choice,
  // which knows neither town nor slot. If all five match, the double stays. The first offer is
  // compared with -1.
  for (int redraw = 0; redraw < kMostRedraws && type == previousType; ++redraw) {
    type = warship ? ShipData::GetMilitaryShip(Player::maxMap) : ShipData::GetCivilShip(Player::maxMap);
  }
  return type;
}

}  // namespace

void Ship_UI_BuyShip::OnEnabled() {
  // Reopening in the same area keeps the offers, so ships already sold do not come back.
  if (lastArea != Player::area) GenerateShips();
  UpdateDescriptions();
}

void Ship_UI_BuyShip::GenerateShips() {
  lastArea = Player::area;
  int type = -1;
  for (size_t k = 0; k < kOffers; ++k) {
    type = DrawType(int(k), type);
    m[k] = Manifest::NewShip(type);
    // The ship is sold with an empty hold.
    m[k]->hold->Clear();
  }
}

void Ship_UI_BuyShip::UpdateDescriptions() {
  UI::SetText(textFleet, FleetLimit::ForBuyer());
  for (size_t k = 0; k < kOffers; ++k) {
    shipSlot[k]->SetActive(m[k] != nullptr);
    if (!m[k]) continue;
    const ShipFigures figures(*m[k]);
    ShipProfile::Show(picture[k].get(), m[k]->typeID);
    UI::SetText(textName[k], m[k]->myName);
    UI::SetText(textType[k], ShipData::GetTypeName(m[k]->typeID));
    UI::SetText(textHull[k], figures.hull);
    UI::SetText(textSails[k], figures.sails);
    UI::SetText(textCrew[k], figures.crew);
    UI::SetText(textCargo[k], figures.cargo);
    UI::SetText(textCannons[k], figures.cannons);
    UI::SetText(textBroadside[k], figures.broadside);
    UI::SetText(textSpeed[k], figures.speed);
    UI::SetText(textSpeed2[k], figures.sideSpeed);
    UI::SetText(textDeadAngle[k], figures.deadAngle);
    UI::SetText(textPrice[k], std::to_string(m[k]->GetBuyPrice()));
    // Decided when the window is drawn, so OnBuyShip looks at the gold again.
    UI::SetEnabled(buttonBuy[k], Player::GetGold() >= m[k]->GetBuyPrice());
  }
}

void Ship_UI_BuyShip::OnBuyShip(int idx) {
  // A negative index turns into a huge one here and fails the range test below.
  const auto k = size_t(idx);
  if (k >= kOffers || !m[k]) return;
  const int price = m[k]->GetBuyPrice();
  if (Player::GetGold() < price) return;

  // A price of 1000 passes on 333, as the division drops the remainder.
  Player::AddReputationFromShopTransaction(price / kPriceShareForReputation);
  Player::AddGold(-price);
  Player::CreateBoughtShip(m[k]);
  Player::RaiseChangesCounter();
  // Emptied after the player has the manifest, as this gives up the dealer's hold on it.
  m[k] = nullptr;
  shipSlot[k]->SetActive(false);

  // A null pointer negates to true, so this holds when all three slots are empty.
  const bool soldOut = std::all_of(m.begin(), m.end(), std::logical_not());
  if (soldOut && buttonOpenWindow) buttonOpenWindow->Destroy();
  PressButton(buttonClose);
}

void BuyShipButton::OnCreated() { time = Time::Now() + kSecondsToDecide; }

void BuyShipButton::Update() {
  // Waits 0.2 seconds after creation before it judges where the player is.
  if (Time::Now() < time) return;
  const Location* place = Map::GetLocation(Player::area);
  const bool smallTown = place && place->type == eLoc::town && place->size == eLocSize::small;
  // Destroys the whole button. An unknown location does not count as a small town, so then being
  // in a town is enough to keep it.
  if (!Player::IsInTown() || smallTown) return object->Destroy();
  // The button may stay; removing just this component ends the check.
  DestroyComponent();
}
