#pragma once

#include "engine/services/sandbox/SandboxStore.h"

class GameIAPShop;

/// The one object that talks to the purchase store. It registers the catalogue, starts purchases, and reports what the
/// store delivers to a shop. A paid order is left with the store until it has been granted, so none is ever lost.
class IAPListener final : public SandboxStore::Listener {
public:
  /// Results go to this shop from now on.
  void InitShop(GameIAPShop* shop);
  void Init();
  /// Called every frame by the shops.
  void Update();

  /// The store has answered, one way or the other; there is no second attempt.
  bool IsInitialized() const { return initialized; }
  bool IsInitializedSuccess() const { return initializedSuccess; }

  /// Whether the store has sold a product that is sold once only. It answers before it is initialized too.
  static bool IsOwned(const std::string& sku) { return SandboxStore::IsOwned(sku); }
  /// Empty when the store has no price for the product.
  std::string GetRealPrice(const std::string& sku) const;
  void PurchaseSku(const std::string& sku);
  void RestorePurchases();
  /// Tells the store that a product reported as restored has been dealt with.
  void ConfirmPurchase(const std::string& sku);

  // From the store.
  void OnInitialized() override;
  void OnInitializeFailed(const std::string& reason) override;
  SandboxStore::Processing ProcessPurchase(const std::string& id, SandboxStore::PurchaseState state) override;
  void OnPurchaseFailed(const std::string& id, const std::string& reason) override;

private:
  Ref<GameIAPShop> iapShop;
  std::optional<SandboxStore> controller;
  /// Paid for while there was no shop to tell.
  std::vector<std::string> unreported;
  bool initialized = false;
  bool initializedSuccess = false;
  bool purchasingSku = false;
};
