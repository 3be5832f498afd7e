// The products, and when each is on offer.
#include "store/shop/GameIAPShop_Callbacks.h"

#include "engine/render/Material.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "missions/quests/SideQuestsManager.h"
#include "net/session/MultiplayerConfig.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/factions/Reputation.h"
#include "store/ads/AdsManager.h"

COMPONENT(GameIAPShop_Callbacks, FIELDS(iconGold, iconShip, iconMap, iconLetter, iconSkillPoint, iconRepair,
                                        iconBuildings, iconRemoveAds, iconGift, iconCustomization, iconGiftGiver,
                                        iconClanLeader, iconRuby, iconStarterPack, iconAdvancedPack, iconGovernorPack));

namespace {

using Catalogue = GameIAPShop_Callbacks;

// Prices in gold, the first being for map 1, so map 3 costs 1000. The length of the array sets how
// many maps are products.
constexpr std::array kMapPrices{300, 500, 1000, 1500, 2000, 3500, 5000, 7000, 9000, 12000, 15000, 20000};
constexpr const char* kPardonPrice = "2000";
constexpr int kLastLevelWithSmallPurse = 4;
constexpr int kMissingUnlocksForGovernorPack = 4;

// The type serves twice: it ends the product id, as in ship_281, and it is the number handed to
// the grant.
struct ShipOffer {
  int type;
  const char* price;
};

constexpr ShipOffer kShips[] = {
    {281, "0.99$"},        {481, "0.99$"},        {681, "1.49$/1.99$"},  {781, "1.49$/1.99$"},  {2181, "3.99$"},
    {1701, "0.99$"},       {2581, "1.49$/1.99$"}, {882, "1.99$"},        {1981, "1.99$"},       {982, "1.99$"},
    {981, "1.99$"},        {2481, "1.99$"},       {1081, "2.49$/2.99$"}, {1181, "2.49$/2.99$"}, {1182, "2.49$/2.99$"},
    {1183, "2.99$"},       {1281, "2.99$"},       {1282, "3.49$/3.99$"}, {1283, "3.49$/3.99$"}, {1285, "3.49$/3.99$"},
    {1286, "5.49$/5.99$"}, {2681, "1.99$"},       {2781, "4.49$/4.99$"}};

// Names without the common prefix. Each must also be made in MakeProducts, because
// FillAllIAPShopItems uses the product it finds without a null check. Maps, pardons and the
// rewarded video are absent, as they are not bought through the store.
constexpr const char* kRegistrationOrder =
    "gold_500 gold_1000 gold_2500 gold_4000 gold_20k skill_point_2 skill_point_5 skill_point_9 rubin_5 rubin_10 "
    "ship_281 ship_481 ship_681 ship_781 ship_1701 ship_2181 ship_2481 ship_2581 ship_882 ship_1981 ship_981 ship_982 "
    "ship_1081 ship_1181 ship_1182 ship_1183 ship_1281 ship_1282 ship_1283 ship_1285 ship_1286 ship_2681 ship_2781 "
    "repair_kit_3 repair_kit_6 repair_kit_9 big_pack_1 big_pack_2 all_maps premium_towns premium_houses base_fort "
    "premium_customization gift_giver clan_leader remove_ads starter_pack advanced_pack governor_pack";

// Builds the whole product table, whatever the player's state. FillShopItems keeps this order, so
// moving a line here moves the product among the offers.
std::vector<IAPShopItem> MakeProducts() {
  std::vector<IAPShopItem> items;
  // The number becomes both the end of the id and the item's value, which IsOnOffer later compares
  // with the player's progress.
  const auto forGold = [&](const std::string& group, int number, const std::string& price, IAPShopItem::Grant grant) {
    items.emplace_back(IAPItemType::GoldPrice, false, group + std::to_string(number), price, grant, number);
  };
  // Consumable products, which can be bought again. The value is the amount or kind that the grant
  // receives.
  const auto often = [&](const std::string& name, const char* price, IAPShopItem::Grant grant, int value = 0) {
    items.emplace_back(IAPItemType::InAppPurchase, true, Catalogue::prefix + name, price, grant, value);
  };
  // Products bought a single time. Unless another grant is named they share PurchaseNonConsumable.
  const auto once = [&](const char* name, const char* price,
                        IAPShopItem::Grant grant = Catalogue::PurchaseNonConsumable) {
    items.emplace_back(IAPItemType::InAppPurchase, false, Catalogue::prefix + name, price, grant);
  };

  items.emplace_back(IAPItemType::FreeWatchRewardVideoAd, false, Catalogue::sku_fake_reward, "100");
  for (int map = 1; const int price : kMapPrices)
    forGold(Catalogue::prefix_map, map++, std::to_string(price), Catalogue::PurchaseMap);
  // Relies on the nations from british to dominican having consecutive values. NeedsPardon gets
  // the same number back as an eParty.
  for (int nation = int(eParty::british); nation <= int(eParty::dominican); ++nation) {
    forGold(Catalogue::prefix_parole, nation, kPardonPrice, Catalogue::PurchaseParole);
  }
  often("rubin_5", "1.99$", Catalogue::PurchaseRubin, 5);
  often("rubin_10", "2.99$", Catalogue::PurchaseRubin, 10);
  often("big_pack_1", "3.99$", Catalogue::PurchaseGiftPack, 1);
  often("big_pack_2", "5.99$", Catalogue::PurchaseGiftPack, 2);
  once("remove_ads", "1.49$/1.99$");
  once("premium_towns", "0.99$");
  once("premium_houses", "1.49$/1.99$");
  once("base_fort", "1.49$/1.99$");
  once("premium_customization", "1.49$/1.99$");
  once("gift_giver", "1.99$");
  often("gold_500", "0.99$", Catalogue::PurchaseGold, 500);
  often("gold_1000", "1.49$/1.99$", Catalogue::PurchaseGold, 1000);
  often("gold_2500", "1.99$", Catalogue::PurchaseGold, 2500);
  often("gold_4000", "2.99$", Catalogue::PurchaseGold, 4000);
  // The name does not spell out the amount, which is why the value is passed separately.
  often("gold_20k", "7.99$", Catalogue::PurchaseGold, 20000);
  often("skill_point_2", "0.99$", Catalogue::PurchaseSkillPoint, 2);
  often("skill_point_5", "1.99$", Catalogue::PurchaseSkillPoint, 5);
  often("skill_point_9", "2.99$", Catalogue::PurchaseSkillPoint, 9);
  often("repair_kit_6", "1.49$/1.99$", Catalogue::PurchaseRepairKit, 6);
  often("repair_kit_9", "1.99$/2.99$", Catalogue::PurchaseRepairKit, 9);
  once("clan_leader", "1.99$");
  often("starter_pack", "6.99$", Catalogue::PurchaseStarterPack);
  once("governor_pack", "6.99$", Catalogue::PurchaseGovernorPack);
  often("advanced_pack", "9.99$", Catalogue::PurchaseAdvancedPack);
  for (const ShipOffer& ship : kShips)
    often("ship_" + std::to_string(ship.type), ship.price, Catalogue::PurchaseShip, ship.type);

  // The store knows these two, but they are not sold.
  often("repair_kit_3", "0.99$", nullptr);
  once("all_maps", "1.49$/1.99$", nullptr);
  return items;
}

// Asked both when registering gift_giver and when offering it, so that the two agree. On
// standalone macOS it takes the Steam build.
bool PlatformAllowsGifts() { return !Platform::iOS && (!Platform::macOsStandalone || Platform::steam); }

// Expects the name without its prefix. The setting takes out all_maps, base_fort and the premium_
// products together.
bool IsRegistered(std::string_view name) {
  if (name == "gift_giver") return PlatformAllowsGifts();
  const bool isPack = name == "all_maps" || name == "base_fort" || name.starts_with("premium_");
  return !isPack || !GameConfig::GetConfigValueAsBool("IAPDontUsePacks");
}

bool NeedsPardon(eParty nation) {
  // Nations from portugal onwards in the enum must be available first; those before it skip this
  // test.
  if (nation >= eParty::portugal && !Party::IsAvailable(nation)) return false;
  if (nation == eParty::portugal && SideQuestsManager::IsLockedPortugalParole()) return false;
  return Player::GetReputation(nation) < Reputation::sailor;
}

}  // namespace

// Built at the first call and never changed afterwards, so pointers into it stay valid for as long
// as the program runs.
const std::vector<IAPShopItem>& GameIAPShop_Callbacks::AllProducts() {
  static const std::vector<IAPShopItem> products = MakeProducts();
  return products;
}

// Lowers the case of the argument only, so ids in the table must themselves be lower case to be
// found. Null for an unknown id.
const IAPShopItem* GameIAPShop_Callbacks::FindProduct(std::string_view sku) {
  const auto found = std::ranges::find(AllProducts(), Str::ToLower(sku), &IAPShopItem::sku);
  return found == AllProducts().end() ? nullptr : &*found;
}

// Lists what the store is to know, in kRegistrationOrder. Ownership and level play no part here.
// The entries carry neither grant nor value; FindProduct gives the complete product.
void GameIAPShop_Callbacks::FillAllIAPShopItems(std::vector<IAPShopItem>& items) {
  for (const std::string& name : Str::Words(kRegistrationOrder)) {
    const IAPShopItem& product = *FindProduct(prefix + name);
    if (IsRegistered(name)) items.emplace_back(product.type, product.consumable, product.sku, product.priceOrg);
  }
}

// The order of the tests matters. Owned products drop out first, then gold and clan_leader are
// decided before the multiplayer test, which makes them the only ones that can be offered in that
// mode. Each special case returns its own answer, and the rest fall through to the last line.
bool GameIAPShop_Callbacks::IsOnOffer(const IAPShopItem& item) {
  const auto is = [&](const char* name) { return item.sku == prefix + name; };
  if (IsOwned(item.sku)) return false;
  if (item.sku.starts_with(prefix_gold)) {
    // The small purse is still offered at level 4 and is gone from level 5.
    return !Platform::inappsForGold && (!is("gold_500") || Player::GetLevel() <= kLastLevelWithSmallPurse);
  }
  if (is("clan_leader")) return Player::GetLevel() < MultiplayerConfig::freeCreateClanExpLevel;
  if (Player::IsInMultiplayerMode()) return false;

  if (item.sku == sku_fake_reward) return AdsManager::CanShowRewardedVideo(eVideoRewardType::normal);
  // Maps sell one at a time: with maxMap at 3, only map 4 is offered. After map 12 no product
  // matches.
  if (item.sku.starts_with(prefix_map)) return item.customValInt1 == Player::maxMap + 1;
  if (item.sku.starts_with(prefix_parole)) return NeedsPardon(eParty(item.customValInt1));
  if (is("rubin_10")) return !GameConfig::GetConfigValueAsBool("IAP10rubinsOFF");
  if (is("remove_ads")) return !Platform::noAds && !Platform::inappsForGold;
  if (is("gift_giver")) return PlatformAllowsGifts();
  if (is("governor_pack")) return CountMissingUnlocks() >= kMissingUnlocksForGovernorPack;
  // A product made with a null grant, such as repair_kit_3, is held back here.
  return item.purchaseItemCallback != nullptr;
}

void GameIAPShop_Callbacks::FillShopItems(std::vector<IAPShopItem>& items) const {
  for (const IAPShopItem& product : AllProducts()) {
    // Going through the lookup again applies IsOnOffer and sets the icon, which the table entries
    // lack.
    if (auto offer = FindIAPShopItemFromSku(product.sku)) items.push_back(std::move(*offer));
  }
}

// Empty both for an unknown id and for a product not on offer now. The offer is a copy, so setting
// its icon leaves the shared table untouched.
std::optional<IAPShopItem> GameIAPShop_Callbacks::FindIAPShopItemFromSku(std::string_view sku) const {
  const IAPShopItem* product = FindProduct(sku);
  if (!product || !IsOnOffer(*product)) return std::nullopt;
  IAPShopItem offer = *product;
  // These two cases come before GetIconForSku, which would give gift_giver the general iconGift.
  offer.iconMaterial = offer.sku == prefix + "gift_giver" ? iconGiftGiver
                       : offer.sku == sku_fake_reward     ? iconGold
                                                          : GetIconForSku(sku);
  return offer;
}

// Product families are matched by prefix first, then single products by full name. An unknown id
// is logged and gets the gold icon, so the caller still has something to show.
std::shared_ptr<Material> GameIAPShop_Callbacks::GetIconForSku(std::string_view sku) const {
  const std::string id = Str::ToLower(sku);
  if (id == "*" || id.starts_with(prefix_gold)) return iconGold;
  if (id.starts_with(prefix_ship)) return iconShip;
  if (id.starts_with(prefix_repair_kit)) return iconRepair;
  if (id.starts_with(prefix_map)) return iconMap;
  if (id.starts_with(prefix_skill)) return iconSkillPoint;
  if (id.starts_with(prefix_rubin)) return iconRuby;
  if (id.starts_with(prefix_big_pack)) return iconGift;
  if (id.starts_with(prefix_parole)) return iconLetter;

  const auto is = [&](const char* name) { return id == prefix + name; };
  if (is("premium_customization")) return iconCustomization;
  if (is("gift_giver")) return iconGift;
  if (is("clan_leader")) return iconClanLeader;
  if (is("remove_ads")) return iconRemoveAds;
  if (is("all_maps") || is("premium_towns")) return iconMap;
  if (is("base_fort") || is("premium_houses")) return iconBuildings;
  if (is("starter_pack")) return iconStarterPack;
  if (is("advanced_pack")) return iconAdvancedPack;
  if (is("governor_pack")) return iconGovernorPack;
  Log::Error("GetIconForSku - unknown sku {}", sku);
  return iconGold;
}

// Rounds to whole cents: 1.494 becomes 149 and then 1.49.
float GameIAPShop_Callbacks::GetPriceMi(float priceUSD) { return float(RoundToInt(priceUSD * 100)) / 100; }

std::string GameIAPShop_Callbacks::ReplaceHuaweiString(std::string_view str) {
  // The second argument is a set of single characters, each of which is deleted.
  const std::string plain = ReplaceAll(str, "><'\"&$()%+\\/#*,^|:;", "");
  // The pair is replaced first so that a Windows line end gives one space. The outer call then
  // turns a lone carriage return or line feed into a space; by itself it would make two out of a
  // pair.
  return ReplaceAll(Str::Replace(plain, "\r\n", " "), "\r\n", " ");
}

// Replaces each character of the text that occurs in the set, unlike Str::Replace, which looks for
// the whole sequence. With the set "+-" and an empty replacement, "a+b-c" becomes "abc".
std::string GameIAPShop_Callbacks::ReplaceAll(std::string_view text, std::string_view characters,
                                              std::string_view replacement) {
  // Both strings are compared as whole code points, so a character of several bytes is never
  // matched or cut in part.
  const std::u32string unwanted = Str::Decode(characters);
  std::string result;
  for (const char32_t character : Str::Decode(text)) {
    result += unwanted.find(character) == unwanted.npos ? Str::Encode(character) : std::string(replacement);
  }
  return result;
}
