/*
 * Sells map sections one at a time. Refusal gives the reason against a sale, CanBuy adds the
 * question of gold, and both the display and the purchase go by them.
 */
#include "harbour/shipyard/Ship_UI_BuyMap.h"

#include "engine/render/Text.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_BuyMap, FIELDS(status, price, button), MESSAGES(BuyMap));

// A reference into the player's business record, so setting it changes that record.
int& Ship_UI_BuyMap::lastPort = Player::career.business.chartArea;

namespace {

constexpr int kLastSection = 7;
constexpr int kFirstPrice = 200;

/// The key of his reason not to sell; null when he will.
const char* Refusal() {
  if (Player::area == Ship_UI_BuyMap::lastPort) return "tCantBuyMapInThisPort";
  return Player::maxMap >= kLastSection ? "tCantBuyMapNoMore" : nullptr;
}

bool CanBuy() { return !Refusal() && Player::GetGold() >= Ship_UI_BuyMap::MapPrice(); }

}  // namespace

// Rises with the square of the sections held: 200 at 0, 400 at 1, 1000 at 2.
int Ship_UI_BuyMap::MapPrice() { return (Player::maxMap * Player::maxMap + 1) * kFirstPrice; }

void Ship_UI_BuyMap::UpdateButtons() {
  const char* refusal = Refusal();
  UI::SetKey(status, refusal ? refusal : "tBuyMap");
  UI::SetText(price, refusal ? "" : fmt::format("{} {} {}", Trl::Get("tPrice"), MapPrice(), Trl::Get("tcoins")));
  button->SetActive(CanBuy());
}

void Ship_UI_BuyMap::BuyMap() {
  if (!CanBuy()) return;
  // Must come before the section is added, which raises the price.
  Player::AddGold(-MapPrice());
  ++Player::maxMap;
  lastPort = Player::area;
  Player::RaiseChangesCounter();
  UpdateButtons();
}
