#pragma once

#include "store/shop/IAPShopItem.h"

/// The shop's catalogue: which products there are, which of them are on offer now, and what each one grants. Product
/// ids are compared ignoring case.
class GameIAPShop_Callbacks : public Component {
public:
  static inline const std::string prefix = "sku_brivane_";
  static inline const std::string prefix_gold = prefix + "gold_";
  static inline const std::string prefix_skill = prefix + "skill_point_";
  static inline const std::string prefix_rubin = prefix + "rubin_";
  static inline const std::string prefix_ship = prefix + "ship_";
  static inline const std::string prefix_repair_kit = prefix + "repair_kit_";
  static inline const std::string prefix_big_pack = prefix + "big_pack_";
  static inline const std::string prefix_map = prefix + "map_";
  static inline const std::string prefix_parole = prefix + "parole_";
  static inline const std::string sku_brivane_premium_customization = prefix + "premium_customization";
  static inline const std::string sku_fake_reward = "sku_fake_reward";  ///< The video.

  /// Gold to the dollar, in builds that sell everything for gold.
  static constexpr int inappForGoldRatio = 1500;

  std::shared_ptr<Material> iconGold, iconShip, iconMap, iconLetter, iconSkillPoint, iconRepair, iconBuildings,
      iconRemoveAds, iconGift, iconCustomization, iconGiftGiver, iconClanLeader, iconRuby, iconStarterPack,
      iconAdvancedPack, iconGovernorPack;

  // Lists.
  /// Appends what is registered with the purchase store.
  static void FillAllIAPShopItems(std::vector<IAPShopItem>& items);
  /// Appends what is on offer now, in the order of display.
  void FillShopItems(std::vector<IAPShopItem>& items) const;
  /// Among the products on offer now.
  std::optional<IAPShopItem> FindIAPShopItemFromSku(std::string_view sku) const;
  /// On offer or not.
  static const std::vector<IAPShopItem>& AllProducts();
  /// Among all products.
  static const IAPShopItem* FindProduct(std::string_view sku);
  /// Whether the product is an unlock that the player has, or a pack of such.
  static bool IsOwned(std::string_view sku);
  std::shared_ptr<Material> GetIconForSku(std::string_view sku) const;

  // Granting. `purchaseInfo` is the word by which the purchase log names the source, such as "BUY".
  /// Grants, records and saves; false when there was nothing to grant.
  static bool OnPurchasedItem(const IAPShopItem& item, const std::string& purchaseInfo, bool addToPurchaseLog);
  /// Pardons and charts come only while they are on offer, for otherwise they do harm: this tells the player why one
  /// does not, and is empty for what he gets.
  static std::string WhyWithheld(std::string_view sku);
  static bool AddSkuFromOtherSource(const std::string& sku, const std::string& purchaseInfo);
  /// The unlocks that the player has paid for are his in every career.
  static void GrantOwnedProducts();
  /// Whether the purchase store has sold the player an unlock or a pack of such.
  static bool IsPaidFor(const std::string& sku);
  static void OnAddGoldReward(int val);

  // The products' grants.
  static bool PurchaseGold(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseSkillPoint(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseRubin(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseRepairKit(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseMap(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseParole(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseShip(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseGiftPack(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseStarterPack(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseAdvancedPack(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseGovernorPack(const IAPShopItem& item, const std::string& entry);
  static bool PurchaseNonConsumable(const IAPShopItem& item, const std::string& entry);

  // For stores that are particular about product data.
  /// Rounded to whole cents.
  static float GetPriceMi(float priceUSD);
  static std::string ReplaceHuaweiString(std::string_view str);
  static std::string ReplaceAll(std::string_view text, std::string_view characters, std::string_view replacement);

private:
  static bool IsOnOffer(const IAPShopItem& item);
  static int CountMissingUnlocks();
};
