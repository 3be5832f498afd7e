/*
 * Plays a purchase through from checkout to confirmation, with its state in two preference lists.
 * `OnCheckout` records an order, `Deliver` hands it to the listener, and `ConfirmPendingPurchase`
 * strikes it off and notes a non-consumable as owned. What is still on the lists at the next start
 * is delivered again by `Connect`.
 */
#include "engine/services/sandbox/SandboxStore.h"

#include "engine/services/Prefs.h"
#include "engine/services/sandbox/SandboxServices.h"
#include "engine/services/sandbox/ServiceScreen.h"

namespace {

// Preferences, each a list of product ids.
constexpr const char* kOrders = "SandboxStore_Orders";
// Confirmed non-consumables, each listed once.
constexpr const char* kOwned = "SandboxStore_Owned";

constexpr float kPaymentSeconds = 1;

std::vector<std::string> ReadIds(const char* key) { return Str::Words(Prefs::GetString(key)); }

void WriteIds(const char* key, const std::vector<std::string>& ids) {
  // Ids are separated by spaces, so an id must not contain one.
  Prefs::SetString(key, Str::Join(ids, " "));
  Prefs::Save();
}

void AddId(const char* key, const std::string& id) {
  std::vector<std::string> ids = ReadIds(key);
  ids.push_back(id);
  WriteIds(key, ids);
}

bool HasId(const char* key, const std::string& id) { return std::ranges::count(ReadIds(key), id) > 0; }

}  // namespace

SandboxStore::SandboxStore(std::vector<Product> catalogue, Listener& listener)
    : products(std::move(catalogue)), listener(listener) {
  // Put off, so that the listener is not called from within the constructor. With "store-silent"
  // it hears nothing at all.
  if (!SandboxServices::Fails("store-silent")) Later([this] { Connect(); });
}

// Drops the reply if the store is gone by then, which is what lets the replies capture `this`.
void SandboxStore::Later(std::function<void()> reply, float realSeconds) {
  const auto ifStillOpen = [self = Ref<SandboxStore>(this), reply] {
    if (self) reply();
  };
  SandboxServices::Later(ifStillOpen, realSeconds);
}

void SandboxStore::Connect() {
  if (SandboxServices::Fails("store")) return listener.OnInitializeFailed("PurchasingUnavailable");
  listener.OnInitialized();
  // Must come before the orders: one confirmed in the loop below joins the owned products and
  // would otherwise be delivered twice.
  DeliverOwned();
  // By now a deferred payment has gone through too.
  for (const std::string& id : ReadIds(kOrders)) Deliver(id, PurchaseState::purchased);
}

bool SandboxStore::IsOwned(const std::string& id) { return HasId(kOwned, id); }

const SandboxStore::Product* SandboxStore::Find(std::string_view id) const {
  const auto found = std::ranges::find(products, id, &Product::id);
  return found == products.end() ? nullptr : &*found;
}

void SandboxStore::InitiatePurchase(const std::string& id) {
  const Product* product = Find(id);
  if (!product) return Later([this, id] { listener.OnPurchaseFailed(id, "ProductUnavailable"); });
  const ServiceScreen& checkout =
      ServiceScreen::Open("Checkout", [self = Ref<SandboxStore>(this), id](const std::string& answer) {
        if (self) self->OnCheckout(id, answer);
      });
  checkout.SetText("Product", product->title);
  checkout.SetText("Price", product->price);
}

void SandboxStore::OnCheckout(const std::string& id, const std::string& answer) {
  if (answer == "cancel") return listener.OnPurchaseFailed(id, "UserCancelled");
  if (SandboxServices::Fails("payment")) return listener.OnPurchaseFailed(id, "PaymentDeclined");
  // Recorded before the payment delay, so that an order cut off by quitting is delivered at the
  // next start.
  AddId(kOrders, id);
  const PurchaseState state = answer == "defer" ? PurchaseState::deferred : PurchaseState::purchased;
  Later([this, id, state] { Deliver(id, state); }, kPaymentSeconds);
}

void SandboxStore::Deliver(const std::string& id, PurchaseState state) {
  // What the game stores of the product, and that the order is done.
  const Prefs::OneWrite together;
  // An owned product delivered again normally has no order left, and confirming it then changes
  // nothing.
  if (listener.ProcessPurchase(id, state) == Processing::complete) ConfirmPendingPurchase(id);
}

void SandboxStore::DeliverOwned() {
  for (const std::string& id : ReadIds(kOwned)) Deliver(id, PurchaseState::purchased);
}

void SandboxStore::ConfirmPendingPurchase(const std::string& id) {
  std::vector<std::string> orders = ReadIds(kOrders);
  const auto order = std::ranges::find(orders, id);
  if (order == orders.end()) return;
  // Owned is written before the order is removed. If the game stops between the two saves, the
  // order remains, and confirming it again does not add the id twice.
  if (const Product* product = Find(id); product && !product->consumable && !HasId(kOwned, id)) AddId(kOwned, id);
  // Removes one entry only: of two orders for the same id, the second still waits.
  orders.erase(order);
  WriteIds(kOrders, orders);
}

void SandboxStore::RestorePurchases(std::function<void()> finished) {
  Later([this, finished] {
    DeliverOwned();
    finished();
  });
}
