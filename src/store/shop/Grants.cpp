// What each product gives the player, and how a purchase is recorded.
#include "engine/core/Encoding.h"
#include "frame/dev/DevConsole.h"
#include "frame/platform/Platform.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "store/shop/IAPListener.h"
#include "ui/text/Trl.h"

namespace {

struct Unlock {
  const char* name;
  eSpecial special;
  void (Special::*grant)();
};

// The name is the product id without its prefix. UnlockOf, CountMissingUnlocks and the governor
// pack all run over this table, so a new row also joins that pack: whoever lacks the new unlock no
// longer counts as owning the pack.
constexpr Unlock kUnlocks[] = {
    {"premium_towns", eSpecial::premiumTowns, &Special::SetPremiumTowns},
    {"premium_houses", eSpecial::premiumHouses, &Special::SetPremiumHouses},
    {"base_fort", eSpecial::baseFort, &Special::SetBaseFort},
    {"remove_ads", eSpecial::removedAds, &Special::SetRemovedAds},
    {"premium_customization", eSpecial::premiumCustomization, &Special::SetPremiumCustomization},
    {"clan_leader", eSpecial::premiumClanLeader, &Special::SetPremiumClanLeader},
    {"gift_giver", eSpecial::premiumGiftGiver, &Special::SetPremiumGiftGiver}};

struct Pack {
  int ship = 0;
  int skillPoints = 0, gold = 0, repairKits = 0, rubies = 0;
};

// Amounts that are not named here stay 0, so the gift packs hold neither ship nor rubies.
constexpr Pack kSmallGiftPack{.skillPoints = 3, .gold = 1000, .repairKits = 8};
constexpr Pack kLargeGiftPack{.skillPoints = 6, .gold = 3000, .repairKits = 15};
constexpr Pack kStarterPack{.ship = 1282, .skillPoints = 5, .gold = 2500, .repairKits = 10};
constexpr Pack kAdvancedPack{.ship = 1286, .skillPoints = 10, .gold = 5000, .repairKits = 20, .rubies = 5};

// Ship 0 stands for no ship and must be skipped. The other amounts are simply added, even when
// they are 0, as the rubies of the starter pack are.
void Unpack(const Pack& pack, const std::string& entry) {
  if (pack.ship != 0) Player::CreateBoughtShip(pack.ship, entry);
  Player::AddSkillPoints(pack.skillPoints);
  Player::AddGold(pack.gold);
  Player::special.AddRepairKit(pack.repairKits);
  Player::PurchaseRubies(pack.rubies);
}

/// Null for a product that is no unlock.
const Unlock* UnlockOf(std::string_view sku) {
  for (const Unlock& unlock : kUnlocks) {
    if (Str::EqualsIgnoreCase(sku, GameIAPShop_Callbacks::prefix + unlock.name)) return &unlock;
  }
  return nullptr;
}

/// Saves hold these words, so every other build keeps the first store's.
const char* StoreWord() { return Platform::amazon ? "AMAZON" : Platform::udp ? "UDP" : "GOOGLE"; }

// The text before encoding is id, store and source, such as
// "sku_brivane_premium_towns|GOOGLE|BUY". The same entry goes to the grant and to the purchase
// log, so a bought ship carries the very string that the log holds.
std::string LogEntry(const IAPShopItem& item, const std::string& purchaseInfo) {
  return Encoding::ToBase64(fmt::format("{}|{}|{}", item.sku, StoreWord(), purchaseInfo));
}

}  // namespace

int GameIAPShop_Callbacks::CountMissingUnlocks() {
  return int(
      std::ranges::count_if(kUnlocks, [](const Unlock& unlock) { return !Player::special.Has(unlock.special); }));
}

bool GameIAPShop_Callbacks::IsOwned(std::string_view sku) {
  // The pack has no flag of its own: it counts as owned once no unlock is missing, however the
  // player came by them.
  if (Str::EqualsIgnoreCase(sku, prefix + "governor_pack")) return CountMissingUnlocks() == 0;
  const Unlock* unlock = UnlockOf(sku);
  return unlock && Player::special.Has(unlock->special);
}

// Can be called repeatedly: once an unlock is granted, IsOwned holds and the product is skipped. A
// governor pack that was paid for is granted again as long as one of its unlocks is missing.
void GameIAPShop_Callbacks::GrantOwnedProducts() {
  for (const IAPShopItem& product : AllProducts()) {
    if (IsOwned(product.sku) || !IsPaidFor(product.sku) || !product.purchaseItemCallback) continue;
    const std::string entry = LogEntry(product, "RESTORE");
    if (product.purchaseItemCallback(product, entry)) Player::AddInAppPurchaseLog(entry);
  }
}

bool GameIAPShop_Callbacks::IsPaidFor(const std::string& sku) {
  // Builds that sell for gold never ask the store, so there GrantOwnedProducts grants nothing.
  return !Platform::inappsForGold && IAPListener::IsOwned(sku);
}

bool GameIAPShop_Callbacks::OnPurchasedItem(const IAPShopItem& item, const std::string& purchaseInfo,
                                            bool addToPurchaseLog) {
  DevConsole::Log("IAP: callback OnPurchasedItem " + item.sku);
  const std::string entry = LogEntry(item, purchaseInfo);
  // Must be read before the grant, because the difference afterwards is what the purchase added: 4
  // points before and 9 after count as 5 bought.
  const int points = Player::GetSkillPoints();
  // The order matters: a withheld product or one without a callback stops here, before anything is
  // given.
  const bool granted =
      WhyWithheld(item.sku).empty() && item.purchaseItemCallback && item.purchaseItemCallback(item, entry);
  if (Platform::inappsForGold && purchaseInfo == "BUY")
    Player::special.Add(eSpecial::boughtSkillPoints, Player::GetSkillPoints() - points);
  if (granted && addToPurchaseLog) Player::AddInAppPurchaseLog(entry);
  // Saves even when nothing was granted; which save is used depends on the mode of play.
  Player::IsInMultiplayerMode() ? Player::AfterTransationInMultiplayerShop()
                                : Player::SaveImmediatelyAfterImportantChange();
  return granted;
}

std::string GameIAPShop_Callbacks::WhyWithheld(std::string_view sku) {
  const IAPShopItem* item = FindProduct(sku);
  // Only products with a fixed gold price can be withheld. An unknown id also yields the empty
  // string, so an empty answer does not prove that the product exists.
  if (!item || item->type != IAPItemType::GoldPrice || IsOnOffer(*item)) return "";
  const char* reason = item->sku.starts_with(prefix_map) ? "tChartWithheld" : "tPardonWithheld";
  return Trl::GetFormat(reason, GameIAPShop::GetProductName(item->sku));
}

// Searches the whole catalogue, so a product need not be on offer to be given, apart from what
// WhyWithheld holds back. Any source but "BUY" leaves the count of bought skill points alone.
bool GameIAPShop_Callbacks::AddSkuFromOtherSource(const std::string& sku, const std::string& purchaseInfo) {
  DevConsole::Log("IAP: AddSkuFromOtherSource " + sku);
  const IAPShopItem* item = FindProduct(sku);
  if (item && OnPurchasedItem(*item, purchaseInfo, true)) return true;
  DevConsole::Log("IAP: AddSkuFromOtherSource - not found " + sku);
  return false;
}

void GameIAPShop_Callbacks::OnAddGoldReward(int val) {
  DevConsole::Log(fmt::format("IAP: callback OnAddGoldReward {}", val));
  Player::AddGold(val);
  Player::SaveAfterReward();
}

bool GameIAPShop_Callbacks::PurchaseGold(const IAPShopItem& item, const std::string&) {
  Player::AddGold(item.customValInt1);
  return true;
}

bool GameIAPShop_Callbacks::PurchaseSkillPoint(const IAPShopItem& item, const std::string&) {
  Player::AddSkillPoints(item.customValInt1);
  return true;
}

bool GameIAPShop_Callbacks::PurchaseRubin(const IAPShopItem& item, const std::string&) {
  Player::PurchaseRubies(item.customValInt1);
  return true;
}

bool GameIAPShop_Callbacks::PurchaseRepairKit(const IAPShopItem& item, const std::string&) {
  Player::special.AddRepairKit(item.customValInt1);
  return true;
}

bool GameIAPShop_Callbacks::PurchaseMap(const IAPShopItem& item, const std::string&) {
  // Never lowers the limit: a player at map 3 gets nothing from map 2, and the false keeps the
  // purchase out of the log.
  if (Player::maxMap >= item.customValInt1) return false;
  Player::maxMap = item.customValInt1;
  return true;
}

bool GameIAPShop_Callbacks::PurchaseParole(const IAPShopItem& item, const std::string&) {
  Player::ClearReputation(eParty(item.customValInt1));
  return true;
}

bool GameIAPShop_Callbacks::PurchaseShip(const IAPShopItem& item, const std::string& entry) {
  // Checked before anything is created, so an unknown ship type changes nothing and is reported as
  // not granted.
  if (!ShipData::Find(item.customValInt1)) {
    const std::string problem = fmt::format("IAP: Not found ship {} bought as {}", item.customValInt1, item.sku);
    DevConsole::Log(problem);
    Log::Error("{}", problem);
    return false;
  }
  Player::CreateBoughtShip(item.customValInt1, entry);
  return true;
}

bool GameIAPShop_Callbacks::PurchaseGiftPack(const IAPShopItem& item, const std::string& entry) {
  // The value 1 picks the small pack and any other the large one. Both add the premium towns,
  // whether or not the player has them already.
  Unpack(item.customValInt1 == 1 ? kSmallGiftPack : kLargeGiftPack, entry);
  Player::special.SetPremiumTowns();
  return true;
}

bool GameIAPShop_Callbacks::PurchaseStarterPack(const IAPShopItem&, const std::string& entry) {
  Unpack(kStarterPack, entry);
  return true;
}

bool GameIAPShop_Callbacks::PurchaseAdvancedPack(const IAPShopItem&, const std::string& entry) {
  Unpack(kAdvancedPack, entry);
  return true;
}

bool GameIAPShop_Callbacks::PurchaseGovernorPack(const IAPShopItem&, const std::string&) {
  // Sets every unlock, held or not, after which IsOwned reports the pack as owned.
  for (const Unlock& unlock : kUnlocks) Player::special.SetVal(unlock.special, 1);
  return true;
}

bool GameIAPShop_Callbacks::PurchaseNonConsumable(const IAPShopItem& item, const std::string&) {
  const Unlock* unlock = UnlockOf(item.sku);
  // Refusing an unlock that the player already has keeps a second entry out of the purchase log.
  if (!unlock || Player::special.Has(unlock->special)) return false;
  (Player::special.*unlock->grant)();
  return true;
}
