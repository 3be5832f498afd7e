/*
 * Claims the items that the login reply listed and gives them to the player in port.
 * `CheckAddItemsFromCloud` has `ClaimItems` ask the server to strike the list, and the effect
 * registered with the `Outbox` notes the confirmed items in the preferences under the account's
 * key. Only from that note does `GrantItems` hand them out, after which it is deleted. Items thus
 * survive an interruption between the server's answer and the grant.
 */
#include "cloud/account/GrantedItems.h"

#include <utility>

#include "cloud/account/CareerOwner.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_Controller.h"
#include "engine/services/Prefs.h"
#include "net/web/MultiplayerWWW.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/hints/IngameUI.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

namespace {

constexpr float kArrivalSeconds = 3;
constexpr float kHudRetrySeconds = 1;

/// Removes the prefix, in any case, if the entry has it.
bool TakePrefix(std::string& entry, std::string_view prefix) {
  if (!Str::EqualsIgnoreCase(std::string_view(entry).substr(0, prefix.size()), prefix)) return false;
  entry.erase(0, prefix.size());
  return true;
}

GameIAPShop* Shop() { return ShipControl::Instance() ? ShipControl::Instance()->iapShopScript : nullptr; }

// Each of these returns its line of the message.

std::string GrantPlans(const std::string& idAndPercent) {
  // For "304-50" the reader yields type 304 and 50 percent. Everything is checked before the
  // player gets anything, so an unknown type or trailing text grants nothing and adds no line.
  FieldReader reader(idAndPercent, '-');
  const ShipDataElement* type = ShipData::Find(ShipData::AsPlanned(reader.Int()));
  const int percent = reader.Int();
  if (!type || !reader.Ok() || !reader.AtEnd()) return {};
  Player::RestoreShipPlans(type->id, percent);
  // Line breaks in the translated text become spaces, for each entry takes one line of the
  // message.
  return Str::Replace(Trl::GetFormat("tShipBlueprintsFor", percent, ShipData::GetTypeName(type->id),
                                     type->GetTotalGunsCount(true, true)),
                      "\n", " ");
}

std::string GrantAmount(const std::string& number, void (*add)(int), std::string_view labelKey) {
  const std::optional<int> amount = Str::ParseInt(number);
  if (!amount) return {};
  add(*amount);
  return fmt::format("{} {}", Trl::Get(labelKey), *amount);
}

std::string Grant(std::string entry, bool isPrize) {
  if (entry == "*") {
    if (Shop()) Shop()->AddFreeBonusItemFromOtherSource();
    return Trl::Get("tCloudAnyPremiumItemName");
  }
  if (TakePrefix(entry, "plans=")) return GrantPlans(entry);
  if (TakePrefix(entry, "rubins=")) return GrantAmount(entry, Player::RestoreRubies, "tRubiesLabel");
  if (TakePrefix(entry, "gold=")) return GrantAmount(entry, Player::AddGold, "tGiftGiverReceivedGold");
  // Whatever has none of the prefixes counts as a product id. If it is not granted, the text from
  // `WhyWithheld` takes the place of the product's name.
  const bool granted =
      Shop() && Shop()->gameCallbacks->AddSkuFromOtherSource(entry, isPrize ? "PRIZE" : "ADMIN_RESTORE");
  return granted ? GameIAPShop::GetProductName(Str::ToLower(entry)) : GameIAPShop_Callbacks::WhyWithheld(entry);
}

/// What the server has handed over to this device, and nobody has been given yet.
std::string DeliveryKey(const std::string& account) { return "Delivery_" + account; }

const bool kEffectSet = Outbox::SetEffect("ResetAddSkuItems", [](const Errand& errand, const std::string& reply) {
  // Without "<OK>" nothing is noted, and so nothing is granted.
  if (!Str::Contains(reply, "<OK>") || errand.fields.empty()) return;
  const std::string key = DeliveryKey(errand.account);
  // Appends, as an earlier delivery may still be waiting: "gold=500;" becomes
  // "gold=500;rubins=2;". The key comes from the errand's account, so the items stay with whoever
  // asked, even if somebody else is logged in by now.
  Prefs::SetString(key, Prefs::GetString(key) + errand.fields.front().second + ';');
});

/// Ends once the items are here, or another device has taken them.
Task ClaimItems(std::string items, std::string key) {
  // Shared with the callback, which may still be called after this task has ended because the key
  // appeared.
  const auto refused = std::make_shared<bool>(false);
  MultiplayerWWW::ResetAddSkuItems(items, [refused](bool taken) { *refused = !taken; }, {});
  // Without an answer the server is asked again.
  while (!*refused && !Prefs::HasKey(key)) co_await NextFrame();
}

}  // namespace

std::string GrantItems(const std::string& list) {
  std::string lines;
  bool anyPrize = false, anyPremium = false;
  for (const std::string& padded : Str::Split(list, ';')) {
    std::string entry = Str::Trim(padded);
    if (entry.empty()) continue;
    // Must come off first, or "(prize)rubins=2" would not be recognised as rubies.
    const bool isPrize = TakePrefix(entry, "(prize)");
    anyPrize |= isPrize;
    anyPremium |= entry == "*";
    if (const std::string line = Grant(entry, isPrize); !line.empty()) lines += "\n" + line;
  }
  if (lines.empty()) return {};
  if (anyPremium) lines += "\n" + Trl::Get("tCloudConsumeAnyPremiumItemMessage");
  // One prize is enough to give the whole message the tournament heading.
  return Trl::Get(anyPrize ? "tInfoTournamentPrizeFromCloud" : "tInfoRestoredSkuItemsFromCloud") + lines;
}

Task CheckAddItemsFromCloud() {
  // Taken before the first wait, so that claim and grant use one key throughout.
  const std::string key = DeliveryKey(CloudSave_UserSession::AccountKey());
  // The key alone also counts: it holds items that an earlier visit claimed but did not hand out.
  const bool anyWaiting = !CloudSave_UserSession::add_sku_items.empty() || Prefs::HasKey(key);
  if (!anyWaiting || !CareerOwner::IsLoggedIn()) co_return;
  if (!Player::IsInBaseOrTown() || Player::task < eTask::equipYourShip) co_return;
  co_await Seconds(kArrivalSeconds);
  while (CloudSave_Controller::AwaitsNews()) co_await NextFrame();
  if (CareerOwner::HasRival()) co_return;  // The upload on arrival may just have found one.
  // The exchange empties the session's list, so that a later arrival does not claim it again. If
  // an older delivery is already noted, `ClaimItems` ends at once, and items confirmed after the
  // grant wait under the key for the next arrival.
  if (!CloudSave_UserSession::add_sku_items.empty())
    co_await ClaimItems(std::exchange(CloudSave_UserSession::add_sku_items, {}), key);
  // The news would end a departure.
  while (!IngameUI::IsVisible()) co_await Seconds(kHudRetrySeconds);
  // Checked again after the waits: the claim may have been refused, or the player may have left
  // port. In the latter case the note stays for next time.
  if (!Prefs::HasKey(key) || !Player::IsInBaseOrTown()) co_return;
  std::string message;
  {
    // The grant, the deletion of the note and the saving of the career belong together. A note
    // that outlived the saved career would be granted twice, and a career saved without the grant
    // would lose the items once the note is gone.
    const Prefs::OneWrite together;
    message = GrantItems(Prefs::GetString(key));
    // Logs the raw list, so it has to run before the key is deleted.
    Player::LogDelivery(fmt::format("{} {}", Prefs::GetString(key), DateTime::UtcNow().ToString()));
    Prefs::DeleteKey(key);
    Player::SaveImmediatelyAfterImportantChange();
  }
  if (message.empty()) co_return;
  Mission_UI::MessageBoxNoTranslate(message);
  SoundManager::Play(eSoundFX::check_out);
}
