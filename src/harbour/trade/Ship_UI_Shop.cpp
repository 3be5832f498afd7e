/*
 * Trades between the player's hold m1 and the shop's stock m2. Showing the screen starts Open,
 * which waits a frame or more, chooses the hold and draws both sides; a click on a good leads
 * through StartDeal to the picker, and ProceedBuy or ProceedSell then limits the amount again,
 * moves the gold and lets SettleDeal shift the goods. In the guild mode a click on the player's
 * goods flips a mark instead of opening a deal. OnDisabled hands the trade's outcome to Player and
 * drops m1, so the next showing chooses its hold anew.
 */
#include "harbour/trade/Ship_UI_Shop.h"

#include "engine/render/Text.h"
#include "harbour/fleet/GiftGiverOffer.h"
#include "harbour/trade/HoldView.h"
#include "harbour/trade/Window_HelperNumpad.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/daily/ChallangeOfTheDay.h"
#include "state/fleet/ShipData.h"
#include "state/story/TaskManager.h"
#include "ui/UI.h"
#include "ui/conditions/GameConditionResult.h"

COMPONENT(Ship_UI_Shop,
          FIELDS(helper, helperNumPad, sliderText, nextButton, cargoButton, shipName, weightText, ramka, matShip,
                 matWarehouse, cargo1, cargo2, noSpaceWondow, noShopText, sliderWeightText, goldText, description,
                 button, multiCrewCount, multiCrewAddText),
          MESSAGES(BuyCargo, SellCargo, ProceedBuy, ProceedSell, ShowHelperNumpad, ClosePicker, NextManifest,
                   PrevManifest, OnAddCrew1, OnAddCrew10, OnAddCrew100, OnCloseInMultiplayer,
                   OnShowNoGiftGiverInfoWindow),
          MESSAGES(OnSwitchToConfigAutoMerchant, OnSwitchBackFromConfigAutoMerchant,
                   GameCondition_CanShowSwitchToConfigAutoMerchant,
                   GameCondition_CanShowSwitchBackFromConfigAutoMerchant));

namespace {

constexpr std::array<int, 3> kHireSteps{1, 10, 100};

// ownGuns caps the count, and goods other than cannon give 0, so Proceeds and ProceedSell can call
// it for any good.
int OwnGunsAmong(eCargo good, int count) {
  return good == eCargo::cannon ? std::min(count, Player::special.GetVal(eSpecial::ownGuns)) : 0;
}

/// Guns off his own ships fetch no more while guns are scarce, for the yard has new ones at the old price.
int Proceeds(eCargo good, int count) {
  // For 10 cannon with 4 in ownGuns, a SellPrice of 30 and a priceS entry of 20, this gives 6 * 30
  // + 4 * 20 = 260.
  const int ownGuns = OwnGunsAmong(good, count);
  return (count - ownGuns) * Cargo::SellPrice(good) + ownGuns * Cargo::priceS[size_t(good)];
}

}  // namespace

// Opening and closing.

void Ship_UI_Shop::OnEnabled() {
  configAutoMerchantMode = false;
  madeTransaction = false;
  const bool canSwitch = !Player::IsInMultiplayerMode() && Player::GetNumberOfManifestsForShop() > 1;
  for (Object* arrow : nextButton) SetActive(arrow, canSwitch);
  helper->SetActive(false);
  noSpaceWondow->SetActive(false);
  StartTask(Open());
}

Task Ship_UI_Shop::Open() {
  // The wait lets a caller show the screen first and ask for the warehouse afterwards; the request
  // is read further down.
  co_await NextFrame();
  // A captain who wakes in port without a ship is given one only as the loading ends.
  while (!Player::IsInMultiplayerMode() && Player::GetNumberOfManifestsForShop() == 0) co_await NextFrame();
  transactionValue = 0;
  const bool canExchange = !Player::IsInMultiplayerMode() && Player::GetNumberOfManifestsInThisArea() > 1;
  for (Object* link : cargoButton) SetActive(link, canExchange);

  const ManifestPtr warehouse = openWarehouseConfigAutoMerchant ? Player::GetWarehouseManifestInThisBase() : nullptr;
  // Cleared at once, even when no hold is found, so that the request counts for one showing only.
  openWarehouseConfigAutoMerchant = false;
  m1 = warehouse ? warehouse : HoldView::FirstHold();
  if (!m1) {
    UI::SetText(shipName, "");
    co_return;
  }

  isShop = Player::IsInTown(false) || (Player::IsInBase(false) && Player::IsShopInThisBase());
  noShopText->SetActive(!isShop);
  if (isShop) ShowStock();
  ShowHold();
  // Comes after m1 and m2 are set, since CanConfigAutoMerchant tests both; without a guild in this
  // base it changes nothing.
  if (warehouse) OnSwitchToConfigAutoMerchant();
  ShowCrew();
}

void Ship_UI_Shop::OnDisabled() {
  // Reputation is granted in one go for the trade since the screen was shown, so the sum must be
  // used before it is cleared below.
  if (!Player::IsInMultiplayerMode()) {
    Player::AddReputationFromShopTransaction(transactionValue);
  } else if (madeTransaction) {
    Player::AfterTransationInMultiplayerShop();
  }
  transactionValue = 0;
  ClosePicker();
  HoldView::HideGrid(m1);
  HoldView::HideGrid(m2);
  m1 = nullptr;  // Else the guild's button would answer for this hold when the shop next opens.
}

void Ship_UI_Shop::OnCloseInMultiplayer() {
  object->SetActive(false);
  HoldView::BackToMultiplayerMenu();
}

void Ship_UI_Shop::OnShowNoGiftGiverInfoWindow() {
  object->SetActive(false);
  OfferGiftGiver();
}

// The two sides.

void Ship_UI_Shop::ShowStock() {
  Visit& visit = Player::career.business.visit;
  // A reference into the visit, so a stock made here is kept there and found again at the next
  // showing; a match has one apart from the port's.
  ManifestPtr& stock = Player::IsInMultiplayerMode() ? visit.matchShop : visit.shop;
  if (!stock) {
    stock = std::make_shared<Manifest>();
    stock->Init(eManifest::building, int(eBuilding::Warehouse));
  }
  m2 = stock;
  m2->hold->StartShop();
  m2->hold->Show(cargo2->Position(), object, "BuyCargo", true);
  m2->hold->ResetShopButtons();
}

void Ship_UI_Shop::ShowHold() {
  m1->hold->Show(cargo1->Position(), object, "SellCargo", true, configAutoMerchantMode);
  ShowCaption();
}

void Ship_UI_Shop::ShowCaption() {
  UI::SetText(shipName, m1->myName);
  ramka->SetMaterial(m1->IsShip() ? matShip : matWarehouse);
  UI::SetText(weightText, HoldView::LoadText(*m1));
}

void Ship_UI_Shop::NextManifest() { SwitchTo(Player::GetNextManifestInThisBase(m1, nullptr)); }

void Ship_UI_Shop::PrevManifest() { SwitchTo(Player::GetPrevManifestInThisBase(m1, nullptr)); }

void Ship_UI_Shop::SwitchTo(ManifestPtr item) {
  if (!item || Player::IsInMultiplayerMode()) return;
  ClosePicker();
  configAutoMerchantMode = false;
  HoldView::HideGrid(m1);
  m1 = std::move(item);
  HoldView::SelectShipOf(*m1);
  ShowHold();
}

// Deals.

void Ship_UI_Shop::BuyCargo(int type) {
  if (m1 && m2 && !configAutoMerchantMode) StartDeal(eCargo(type), false);
}

void Ship_UI_Shop::SellCargo(int type) {
  if (!m1 || !m2 || !isShop) return;
  const auto good = eCargo(type);
  if (!configAutoMerchantMode) return StartDeal(good, true);
  m1->hold->SetMerchantAuto(good, !m1->hold->GetMerchantAuto(good));
  Player::RaiseChangesCounter();
  ShowHold();
}

void Ship_UI_Shop::StartDeal(eCargo good, bool selling) {
  moveDown = selling;
  cargoType = good;
  const int room = (selling ? m2 : m1)->hold->GetFreeSpaceFor(good);
  if (room <= 0) return noSpaceWondow->SetActive(true);
  // Room for 40, 500 gold at a price of 20 and a stock of 30 give min(40, 25, 30) = 25. The price
  // must not be 0, as it divides.
  const int highest = selling ? m1->hold->GetCount(good)
                              : std::min({room, Player::GetGold() / Cargo::BuyPrice(good), m2->hold->GetCount(good)});
  if (highest <= 0) return;

  button[0]->SetActive(selling);
  button[1]->SetActive(!selling);
  button[2]->Require<Renderer>().SetMaterial(Cargo::GetIcon(good));
  UI::SetText(description, Cargo::GetDescription(good));
  // He sells all that he has, and buys shot for a battle. No slip of the hand spends all that he has on other goods.
  OpenPicker(highest, selling ? highest : Cargo::IsAmmunition(good) ? TaskManager::kShotForBattle : 1);
}

std::string Ship_UI_Shop::PickedName() const { return Cargo::GetName(cargoType); }

void Ship_UI_Shop::ShowPickedFigures() {
  // Uses the same sums as ProceedBuy and ProceedSell, so the gold shown is the gold that changes
  // hands, unless the amount is cut there.
  ShowFigure(goldText, moveDown ? Proceeds(cargoType, moveAmount) : Cargo::BuyPrice(cargoType) * moveAmount);
  ShowFigure(sliderWeightText, Cargo::GetWeight(cargoType, moveAmount));
}

void Ship_UI_Shop::ProceedBuy() {
  ClosePicker();
  // Stock, room and gold are tested again after the picker has closed, since closing may change
  // the amount; a purchase too dear is dropped whole, not reduced.
  moveAmount = std::min({moveAmount, m2->hold->GetCount(cargoType), m1->hold->GetFreeSpaceFor(cargoType)});
  const int cost = Cargo::BuyPrice(cargoType) * moveAmount;
  if (moveAmount <= 0 || Player::GetGold() < cost) return;
  Player::AddGold(-cost);
  SettleDeal(moveAmount, cost);
  if (ChallangeOfTheDay::instance) ChallangeOfTheDay::instance->OnBuyCargoInShop(cargoType, moveAmount);
}

void Ship_UI_Shop::ProceedSell() {
  if (Player::task == eTask::towns) TaskManager::SolveTownsTask();
  ClosePicker();
  moveAmount = std::min(moveAmount, m1->hold->GetCount(cargoType));
  const int value = Proceeds(cargoType, moveAmount);
  // Must follow the line that works out the value: Proceeds reads ownGuns, and with the guns
  // already taken off it would count too few of them at the old price.
  Player::special.Add(eSpecial::ownGuns, -OwnGunsAmong(cargoType, moveAmount));
  Player::AddGold(value);
  SettleDeal(-moveAmount, value);
  if (ChallangeOfTheDay::instance) ChallangeOfTheDay::instance->OnSellCargoInShop(*m1, cargoType, moveAmount);
}

void Ship_UI_Shop::SettleDeal(int unitsGained, int value) {
  // Both directions count as positive: buying for 300 and selling for 200 in a town makes 500.
  if (Player::IsInTown(false)) transactionValue += value;
  m1->hold->Add(cargoType, unitsGained);
  m2->hold->Add(cargoType, -unitsGained);
  m2->hold->ResetShopButtons();
  ShowHold();
  Player::RaiseChangesCounter();
  madeTransaction = true;
}

// The guild's marks.

bool Ship_UI_Shop::CanConfigAutoMerchant() const {
  // False while the mode is on, so the switch to it and the switch back are not offered together.
  // The player's side must be a hold that is no ship.
  return !configAutoMerchantMode && Player::IsInBase() && Player::GetMerchantGuildManifestInThisBase() && m1 &&
         !m1->IsShip() && m2;
}

void Ship_UI_Shop::OnSwitchToConfigAutoMerchant() {
  if (!CanConfigAutoMerchant()) return;
  configAutoMerchantMode = true;
  ShowHold();
}

void Ship_UI_Shop::OnSwitchBackFromConfigAutoMerchant() {
  configAutoMerchantMode = false;
  if (m1) ShowHold();
}

void Ship_UI_Shop::GameCondition_CanShowSwitchToConfigAutoMerchant(GameConditionResult& condition) {
  condition.result |= CanConfigAutoMerchant();
}

void Ship_UI_Shop::GameCondition_CanShowSwitchBackFromConfigAutoMerchant(GameConditionResult& condition) {
  condition.result |= configAutoMerchantMode;
}

// Sailors for a match.

int Ship_UI_Shop::CrewOffer(size_t step) const {
  return m1 ? std::min(kHireSteps[step], ShipData::GetCrew(*m1) - m1->crew) : 0;
}

void Ship_UI_Shop::ShowCrew() {
  if (!multiCrewCount) return;
  const int berths = ShipData::GetCrew(*m1);
  UI::SetText(multiCrewCount, m1->crew < berths ? fmt::format("{}/{}", m1->crew, berths) : std::to_string(m1->crew));
  for (size_t step = 0; step < kHireSteps.size(); ++step) {
    UI::SetText(multiCrewAddText[step], std::to_string(CrewOffer(step)));
    // With 7 berths free the offers are 1, 7 and 7, so the third button is hidden for being the
    // same as the second; with none free all three are hidden.
    multiCrewAddText[step]->object->Parent()->SetActive(CrewOffer(step) > (step == 0 ? 0 : CrewOffer(step - 1)));
  }
}

void Ship_UI_Shop::OnAddCrew(int i) {
  if (!m1) return;
  const int price = Player::HirePrice();
  // The least of the number asked for, the free berths and what the gold pays for: 10 asked, 7
  // berths and 95 gold at 20 each give 4.
  const int hired = std::min({i, ShipData::GetCrew(*m1) - m1->crew, Player::GetGold() / price});
  if (hired <= 0) return;
  m1->crew += hired;
  Player::AddGold(-hired * price);
  madeTransaction = true;
  ShowCrew();
}
