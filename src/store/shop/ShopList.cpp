// The shop's rows, its recommendations and its description panels.
#include <utility>

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "net/session/MultiplayerConfig.h"
#include "state/Player.h"
#include "store/ListRows.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

namespace {

using Catalogue = GameIAPShop_Callbacks;

bool WasBought(const std::string& sku) { return Player::CountPurchasedInApps(sku) > 0; }

/// Another ship in place of one that the player has bought, if any is left.
std::string ReplaceBoughtShip(const std::string& sku, const std::vector<IAPShopItem>& chosen) {
  if (!Str::ToLower(sku).starts_with(Catalogue::prefix_ship) || !WasBought(sku)) return sku;
  // The first ship in the config's order wins. Ships already chosen are passed over: if A and B
  // are bought and the list is C D, with C on sale, A becomes C and B becomes D.
  for (const std::string& other : Str::Words(GameConfig::GetConfigValue("RecommendedIAP_Ships"))) {
    if (std::ranges::find(chosen, other, &IAPShopItem::sku) == chosen.end() && !WasBought(other)) return other;
  }
  // With no ship left to offer, the bought one is recommended after all.
  return sku;
}

/// `kind` is "tName_" or "tDescription_".
std::string ProductText(const char* kind, const IAPShopItem& item) {
  const std::string key = kind + GameIAPShop::GetSkuForTrl(item.sku);
  // The text for the video has a place for the gold that it earns, hence a key of its own that
  // ends in _video.
  if (item.type != IAPItemType::FreeWatchRewardVideoAd) return Trl::Get(key);
  return Trl::GetFormat(key + "_video", GameIAPShop::GetWatchRewardVideoAdGold());
}

// The cases are tried from top to bottom and the first that fits decides; a product with no
// special case gets its plain text from ProductText.
std::string DescriptionOf(const IAPShopItem& item) {
  const auto is = [&](const char* name) { return item.sku == Catalogue::prefix + name; };
  const std::string key = "tDescription_" + GameIAPShop::GetSkuForTrl(item.sku);
  if (item.sku.starts_with(Catalogue::prefix_big_pack) && !Player::special.HasPremiumTowns()) {
    return Trl::Get(key) + "\n" + Trl::Get("tDescription_sku_brivane_big_pack_towns_info");
  }
  if (is("premium_houses") && Trl::Has(key + "_new_info")) return Trl::Get(key + "_new_info");
  if (is("clan_leader")) return Trl::GetFormat(key, MultiplayerConfig::freeCreateClanExpLevel);
  if (is("premium_customization")) return Trl::Get(key) + "\n" + Trl::Get(key + "_info");
  if (is("governor_pack") && (Platform::iOS || (Platform::macOsStandalone && !Platform::steam)))
    return Trl::Get(key + "_ios");
  return ProductText("tDescription_", item);
}

// Gives the button the sku that its click will pass on, through the SetParam message of a
// component such as MUI_click_CallFunction_String.
void NameProduct(Object* button, const std::string& sku) { button->Send("SetParam", std::string(sku)); }

}  // namespace

// Only the sought sku is lowered, so the skus in shopItems must be in lower case. The pointer
// leads into shopItems and is void after the next FillShopItems.
const IAPShopItem* GameIAPShop::FindSkuShopItem(std::string_view sku) const {
  const auto found = std::ranges::find(shopItems, Str::ToLower(sku), &IAPShopItem::sku);
  return found == shopItems.end() ? nullptr : &*found;
}

// Rows are searched in the order they were added. A product that is also recommended is therefore
// found in the main list first. The pointer holds only until the rows are removed.
const IAPItemObject* GameIAPShop::FindSkuItem(std::string_view sku) const {
  for (const IAPItemObject& row : itemsObjects) {
    if (Str::EqualsIgnoreCase(row.shopItem->sku, sku)) return &row;
  }
  return nullptr;
}

void GameIAPShop::RefreshIfOpen() {
  if (object->IsActive()) FillShopItems();
}

// Rebuilds the product list and then all the rows from it. The list is filled even without a
// screen, because FindSkuShopItem searches it. Pointers and references into the old list or rows
// must not be used after this call.
void GameIAPShop::FillShopItems() {
  shopItems.clear();
  gameCallbacks->FillShopItems(shopItems);
  if (!shopScreen) return;

  SetActive(manualRestoreButton,
            IsManualRestore() && IsInitializationFinishedValid() && !restored && !Player::IsInMultiplayerMode());
  // Removed before the test below, so a hidden shop is left without rows and
  // ShowPendingDescription keeps its request for a later call.
  RemoveRows();
  // Rows that are hidden could not be told their products.
  if (!anchorItems->IsActive()) return;
  AddRows(shopItems, anchorItems);
  if (recommendedPos) AddRows(ChooseRecommendations(), recommendedPos);
  // A product's panel is closed, for its price and buttons were copied from a row that is now
  // gone. A message, such as the names of restored products, stays open.
  if (!descriptionIsMessage) HideDescription();
  // Must follow both the new rows, in which the product is looked up, and HideDescription, which
  // would close the panel again.
  ShowPendingDescription();
  FillBonusItemPromoInfo();
}

void GameIAPShop::RemoveRows() { ListRows::RemoveAll(itemsObjects); }

void GameIAPShop::AddRows(const std::vector<IAPShopItem>& items, Object* parent) {
  for (int index = 0; const IAPShopItem& item : items) {
    IAPItemObject& row = itemsObjects.emplace_back(itemPrefab.CopyAsRow(parent, index++));
    row.group->name = item.sku;
    // Set before UpdateItem, which reads the product from the row, as FindSkuItem does later.
    row.shopItem = item;
    UpdateItem(row);
  }
}

// Goes through the configured skus in order until recommendedCount is reached. A sku that the shop
// does not offer is skipped and takes no place, as is a starter or advanced pack that was bought
// before.
std::vector<IAPShopItem> GameIAPShop::ChooseRecommendations() const {
  std::vector<IAPShopItem> chosen;
  for (const std::string& listed : Str::Words(GameConfig::GetConfigValue("RecommendedIAP"))) {
    const std::string sku = ReplaceBoughtShip(listed, chosen);
    const bool isOneOffPack = sku == Catalogue::prefix + "starter_pack" || sku == Catalogue::prefix + "advanced_pack";
    const IAPShopItem* item = FindSkuShopItem(sku);
    if (item && !(isOneOffPack && WasBought(sku))) chosen.push_back(*item);
    if (std::ssize(chosen) >= recommendedCount) break;
  }
  return chosen;
}

// The order matters. A waiting credit makes GoldPriceOf return nothing for a store product, so
// that product is labelled as the next free one even where products are sold for gold. The price
// in the item itself is the last resort, when the store has given none.
std::string GameIAPShop::PriceLabel(const IAPShopItem& item) {
  if (const std::optional<int> gold = GoldPriceOf(item)) return fmt::format("{} {}", *gold, Trl::Get("tCoins"));
  if (item.type == IAPItemType::FreeWatchRewardVideoAd) return Trl::Get("tIAPPriceSpecialFree");
  if (Player::addNextFreeBonusItemsCnt > 0) return Trl::Get("tIAPNextFreeItemLabel");
  const std::string real = GetRealPriceInfo(item.sku);
  return real.empty() ? item.price : real;
}

void GameIAPShop::UpdateItem(IAPItemObject& row) {
  const IAPShopItem& item = *row.shopItem;
  const std::optional<int> goldPrice = GoldPriceOf(item);
  const bool inGold = goldPrice.has_value();
  // Without a gold price the comparison is with 0, so the product is not held back for lack of
  // gold.
  const bool affordable = Player::GetGold() >= goldPrice.value_or(0);
  // Named before one of the two is hidden, as messages do not reach a hidden object.
  for (Object* button : {row.button, row.buttondisabled, row.descriptionButton}) NameProduct(button, item.sku);
  row.button->SetActive(affordable);
  row.buttondisabled->SetActive(!affordable);

  // The bare number suffices here, because the coin icon is switched on with it. PriceLabel adds
  // the word for coins, for use where there is no icon.
  const std::string label = inGold ? std::to_string(*goldPrice) : PriceLabel(item);
  for (Text* price : {row.price, row.priceDisabled, row.priceGold, row.priceGoldDisabled}) {
    UI::SetText(price, label);
    // Shows either the gold pair or the plain pair. In gold, priceGold gives true == true and is
    // shown, while price gives true == false and is hidden.
    SetActive(price, inGold == (price == row.priceGold || price == row.priceGoldDisabled));
  }
  row.iconGold->SetActive(inGold);
  row.iconGoldDisabled->SetActive(inGold);

  UI::SetText(row.name, ProductText("tName_", item));
  row.descriptionText = DescriptionOf(item);
  if (item.iconMaterial) row.itemIcon->SetMaterial(item.iconMaterial);
}

// Opens the product's panel at once if there are rows; otherwise the sku waits until FillShopItems
// has made them.
void GameIAPShop::SetPurchaseAfterOpenShop(const std::string& sku) {
  purchaseSkuAfterShopOpen = sku;
  ShowPendingDescription();
}

void GameIAPShop::ShowPendingDescription() {
  if (purchaseSkuAfterShopOpen.empty() || itemsObjects.empty()) return;
  // The request is emptied as it is taken, so the next refill does not open the panel again.
  ShowDescription(std::exchange(purchaseSkuAfterShopOpen, {}), true);
}

void GameIAPShop::ShowDescription(const std::string& sku, bool showPrice) {
  HideDescription();
  const IAPItemObject* row = FindSkuItem(sku);
  if (!row) return;
  const IAPShopItem& item = *row->shopItem;
  // A ship is recognised by its purchase callback, not by its sku, and gets the larger panel with
  // its figures.
  const bool isShip = item.purchaseItemCallback == Catalogue::PurchaseShip;
  const bool isVideo = item.type == IAPItemType::FreeWatchRewardVideoAd;
  const IAPItemDescription& panel = isShip ? descriptionShip : description;

  panel.group->SetActive(true);
  UI::SetText(panel.name, ProductText("tName_", item));
  UI::SetText(panel.descr, row->descriptionText);
  UI::SetText(panel.price, showPrice && !isVideo ? PriceLabel(item) : "");
  panel.icon->SetMaterial(item.iconMaterial);

  // The panel takes over what UpdateItem decided about the gold. IsActiveSelf reads the button's
  // own switch, whatever the state of its parents.
  panel.button->SetActive(row->button->IsActiveSelf());
  panel.buttonDisabled->SetActive(row->buttondisabled->IsActiveSelf());
  NameProduct(panel.button, item.sku);
  for (Object* button : {panel.button, panel.buttonDisabled}) UI::SetKey(button, isVideo ? "tIAPGet" : "tIAPBuy");
  if (isShip) descriptionShip.ShowFigures(item);
}

void GameIAPShop::ShowMessageOnDescription(const std::string& msg) {
  HideDescription();
  description.group->SetActive(true);
  UI::SetText(description.name, "");
  UI::SetText(description.price, "");
  UI::SetText(description.descr, msg);
  description.icon->SetMaterial(gameCallbacks->iconLetter);
  description.button->SetActive(false);
  description.buttonDisabled->SetActive(false);
  // Set last, since HideDescription above clears it. It keeps FillShopItems from closing the
  // message.
  descriptionIsMessage = true;
}

void GameIAPShop::HideDescription() {
  SetActive(description.group, false);
  SetActive(descriptionShip.group, false);
  descriptionIsMessage = false;
}
