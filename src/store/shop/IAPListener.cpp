/*
 * Stands between the purchase store and the shop. Init hands the catalogue to the store, whose
 * answers come back through the On... methods and ProcessPurchase. An answer to a purchase begun
 * here goes straight to the shop; other paid orders wait in a list that Update empties once there
 * is a shop.
 */
#include "store/shop/IAPListener.h"

#include <utility>

#include "frame/platform/Platform.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"

namespace {

void AddSku(std::vector<SandboxStore::Product>& products, const IAPShopItem& item) {
  // Moves the sign to the front: "0.99$" becomes "$0.99".
  const std::string dollars = "$" + Str::Replace(item.price, "$", "");
  products.push_back({item.sku, item.consumable, GameIAPShop::GetProductName(item.sku), dollars});
}

}  // namespace

void IAPListener::InitShop(GameIAPShop* shop) { iapShop = shop; }

void IAPListener::Init() {
  std::vector<IAPShopItem> items;
  GameIAPShop_Callbacks::FillAllIAPShopItems(items);
  std::vector<SandboxStore::Product> products;
  for (const IAPShopItem& item : items) AddSku(products, item);
  controller.emplace(std::move(products), *this);
}

void IAPListener::Update() {
  if (!iapShop) return;
  // The list is emptied before the shop is called, so an id queued during a call waits for the
  // next Update instead of disturbing this loop.
  for (const std::string& sku : std::exchange(unreported, {})) iapShop->OnIAPRestored(sku);
}

void IAPListener::OnInitialized() { initialized = initializedSuccess = true; }

void IAPListener::OnInitializeFailed(const std::string& reason) {
  Log::Warning("IAP: Listener OnInitializeFailed {}", reason);
  initialized = true;
}

std::string IAPListener::GetRealPrice(const std::string& sku) const {
  const SandboxStore::Product* product = initializedSuccess ? controller->Find(sku) : nullptr;
  return product ? product->price : "";
}

void IAPListener::PurchaseSku(const std::string& sku) {
  if (!initializedSuccess) return;
  purchasingSku = true;
  controller->InitiatePurchase(sku);
}

SandboxStore::Processing IAPListener::ProcessPurchase(const std::string& id, SandboxStore::PurchaseState state) {
  // Those two stores know no purchase states.
  const bool bought = state == SandboxStore::PurchaseState::purchased || Platform::amazon || Platform::udp;
  const bool awaited = std::exchange(purchasingSku, false);
  // Only an order that the shop accepts is completed at once. Any other stays pending, and if paid
  // it reaches the shop as restored, to be closed through ConfirmPurchase.
  if (awaited && iapShop && iapShop->OnIAPPurchaseResult(id, bought)) return SandboxStore::Processing::complete;
  if (bought) unreported.push_back(id);
  Update();
  return SandboxStore::Processing::pending;
}

void IAPListener::OnPurchaseFailed(const std::string& id, const std::string& reason) {
  Log::Info("IAP: Listener OnPurchaseFailed {} {}", id, reason);
  if (std::exchange(purchasingSku, false) && iapShop) iapShop->OnIAPPurchaseResult(id, false);
}

void IAPListener::RestorePurchases() {
  if (!initializedSuccess) return;
  controller->RestorePurchases([this] {
    if (iapShop) iapShop->OnIAPRestoreFinished();
  });
}

void IAPListener::ConfirmPurchase(const std::string& sku) {
  if (initializedSuccess) controller->ConfirmPendingPurchase(sku);
}
