#pragma once

#include "engine/Engine.h"

/// A purchase store that takes no money but otherwise behaves like one. It remembers a paid order until the game
/// confirms it, and at every start delivers again the unconfirmed orders and the non-consumable products owned.
class SandboxStore : public Referable {
public:
  struct Product {
    std::string id;
    bool consumable = true;
    std::string title;
    std::string price;  ///< As it is shown.
  };

  enum class PurchaseState { purchased = 0, refunded = 2, deferred = 4 };
  enum class Processing { complete, pending };

  class Listener {
  public:
    virtual void OnInitialized() = 0;
    virtual void OnInitializeFailed(const std::string& reason) = 0;
    /// An order answered as pending stays with the store until `ConfirmPendingPurchase`.
    virtual Processing ProcessPurchase(const std::string& id, PurchaseState state) = 0;
    virtual void OnPurchaseFailed(const std::string& id, const std::string& reason) = 0;

  protected:
    ~Listener() = default;
  };

  /// The listener must outlive the store.
  SandboxStore(std::vector<Product> catalogue, Listener& listener);

  /// Whether a non-consumable product has been bought and delivered.
  static bool IsOwned(const std::string& id);
  /// Null for an id that was not registered; case matters.
  const Product* Find(std::string_view id) const;
  void InitiatePurchase(const std::string& id);
  void ConfirmPendingPurchase(const std::string& id);
  /// Delivers the non-consumable products owned once more, then calls `finished`.
  void RestorePurchases(std::function<void()> finished);

private:
  void Later(std::function<void()> reply, float realSeconds = 0);
  void Connect();
  void OnCheckout(const std::string& id, const std::string& answer);
  void Deliver(const std::string& id, PurchaseState state);
  void DeliverOwned();

  std::vector<Product> products;
  Listener& listener;
};
