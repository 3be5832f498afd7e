/*
 * Grants stored promo products and announces the offer wall's promotion, each in a task that waits
 * until the interface is visible. Products are kept as lists split by semicolons, under a bare key
 * or one that ends in the account's key. CheckAddItemsFromPromoSku grants from both and deletes
 * them, while LeaveItemsToNextAccount moves an account's list to the bare key, where the next
 * account finds it.
 */
#include "store/offers/PortOffers.h"

#include "cloud/account/CareerOwner.h"
#include "cloud/save/CloudSave_Controller.h"
#include "engine/services/Prefs.h"
#include "lobby/gifts/GiftShelf.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "store/ads/AdsManager.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/hints/IngameUI.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

namespace {

constexpr const char* kPromoSkus = "PromoSku";
constexpr float kPromoDelaySeconds = 0.5f;
constexpr float kPromotionDelaySeconds = 3;
constexpr float kRetrySeconds = 1;

std::string OwnersPromoKey() { return fmt::format("{}_{}", kPromoSkus, CareerOwner::AccountKey()); }

/// Of this career's account, and those of old, which name none.
std::vector<std::string> PromoKeys() {
  std::vector<std::string> keys{kPromoSkus, OwnersPromoKey()};
  std::erase_if(keys, [](const std::string& key) { return !Prefs::HasKey(key); });
  return keys;
}

void GrantPromoSkus(GameIAPShop& shop) {
  const Prefs::OneWrite together;
  std::vector<std::string> refusals;
  for (const std::string& key : PromoKeys()) {
    // Each product saves the career.
    Player::LogDelivery(fmt::format("{} {}", Prefs::GetString(key), DateTime::UtcNow().ToString()));
    for (const std::string& padded : Str::Split(Prefs::GetString(key), ';')) {
      const std::string sku = Str::Trim(padded);
      if (sku == FreeBonus::kAnyProduct) {
        shop.AddFreeBonusItemFromOtherSource();
      } else if (const std::string refusal = GameIAPShop_Callbacks::WhyWithheld(sku); !refusal.empty()) {
        refusals.push_back(refusal);
      } else {
        shop.gameCallbacks->AddSkuFromOtherSource(sku, "PROMO");
      }
    }
    // The key goes whatever became of its products, so a withheld one is reported once and not
    // tried again.
    Prefs::DeleteKey(key);
  }
  Prefs::Save();
  if (!refusals.empty()) Mission_UI::MessageBoxNoTranslate(Str::Join(refusals, "\n"));
}

void AskToOpenOfferWall() {
  Mission_UI::MessageBoxNoTranslate(Trl::Get("tDoubleOfferWallPromotionInfo"), true, [](bool yes) {
    if (ShipControl::Instance()) ShipControl::Instance()->ShowOfferWallPromotionResultCallback(yes);
  });
  SoundManager::Play(eSoundFX::check_out);
}

}  // namespace

Task CheckAddItemsFromPromoSku() {
  if (PromoKeys().empty() || !Player::IsInBaseOrTown() || Player::task < eTask::equipYourShip) co_return;
  co_await Seconds(kPromoDelaySeconds);
  while (!IngameUI::IsVisible() || CloudSave_Controller::AwaitsNews()) co_await Seconds(kRetrySeconds);
  // Leaving here keeps the keys, so a later arrival can grant them.
  if (CareerOwner::HasRival()) co_return;
  GrantPromoSkus(*ShipControl::Instance()->iapShopScript);
}

// Must run while AccountKey still names the account that is leaving, since the keys to be moved
// are built from it.
void LeaveItemsToNextAccount() {
  for (const std::string name : {kPromoSkus, GiftShelf::kUnanswered}) {
    const std::string key = fmt::format("{}_{}", name, CareerOwner::AccountKey());
    if (!Prefs::HasKey(key)) continue;
    const std::string ownerless = Prefs::GetString(name);
    // With "a" under the bare key and "b" under the account's, the result is "a;b"; an empty bare
    // list gives just "b", with no stray separator.
    Prefs::SetString(name, ownerless + (ownerless.empty() ? "" : ";") + Prefs::GetString(key));
    Prefs::DeleteKey(key);
  }
  Prefs::Save();
}

Task ShowOfferWallPromotion() {
  if (!GameIAPShop::IsShowOfferWallDoublePromotionInfo() || ShipControl::displayedOfferWallPromotion) co_return;
  co_await Seconds(kPromotionDelaySeconds);
  while (!AdsManager::IsAdNetworkOfferWallAvailable()) co_await Seconds(kRetrySeconds);
  while (!IngameUI::IsVisible()) co_await Seconds(kRetrySeconds);
  // Set only when the message is about to open, so an arrival that did not get this far does not
  // use it up.
  ShipControl::displayedOfferWallPromotion = true;
  AskToOpenOfferWall();
}
