// What the shop gives away: the bonus after a purchase, and credits for a product of the player's choice.
#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

const FreeBonus& GameIAPShop::GetCurrentFreeBonusItem() const {
  static const FreeBonus none;
  if (Platform::inappsForGold) return none;
  if (!currentFreeBonusItem) {
    currentFreeBonusItem = FreeBonus::Choose(GameConfig::GetConfigValues("IAPNewFreeBonusItem"), DateTime::UtcNow());
  }
  return *currentFreeBonusItem;
}

// A bonus with a negative id has no record of use, so it can be had again and again. One with an
// id of 0 or more is refused once the player has used that id.
bool GameIAPShop::HaveFreeBonusItem() const {
  if (Player::IsInMultiplayerMode()) return false;
  const FreeBonus& bonus = GetCurrentFreeBonusItem();
  if (GameIAPShop_Callbacks::IsOwned(bonus.sku) || !GameIAPShop_Callbacks::WhyWithheld(bonus.sku).empty()) return false;
  return !bonus.sku.empty() && (bonus.id < 0 || !Player::HaveUsedFreeBonusItem(bonus.id));
}

// The end is kept in UTC and shown in local time. The two clocks are read one after the other, so
// their difference is rounded: two hours ahead of UTC, 7199.9999 seconds become 7200, and an end
// at 18:00 is shown as 20:00. A default DateTime means no end and is returned unshifted, since
// DescribeBonusTerms compares with it.
DateTime GameIAPShop::GetFreeBonusItemEndTime() const {
  const DateTime end = GetCurrentFreeBonusItem().end;
  return end == DateTime() ? end : end.AddSeconds(std::round(DateTime::Now().SecondsSince(DateTime::UtcNow())));
}

// The value num stands for no special. It is the answer when the configured name is not spelled
// exactly as EnumName writes it, and when the player has that special already.
eSpecial GameIAPShop::GetFreeBonusItemSpecial() {
  const std::string name = GameConfig::GetConfigValue("IAPBonusUnlockSpecial");
  const eSpecial special = ParseEnum<eSpecial>(name).value_or(eSpecial::num);
  return EnumName(special) == name && !Player::special.Has(special) ? special : eSpecial::num;
}

bool GameIAPShop::IsShowOfferWallDoublePromotionInfo() {
  return IsPromotionOn(GameConfig::GetConfigValue("ShowOfferWallDoublePromotionInfo"), DateTime::UtcNow());
}

// The refresh is needed because PriceLabel and GoldPriceOf both depend on the number of credits.
void GameIAPShop::AddFreeBonusItemFromOtherSource() {
  ++Player::addNextFreeBonusItemsCnt;
  Player::RaiseChangesCounter();
  Player::Save();
  RefreshIfOpen();
}

void GameIAPShop::GiveFreeBonusItem() {
  // Cleared before the check, so a bonus that is not to be had does not stay pending;
  // OnIAPPurchaseResult sets the flag anew.
  addFreeBonusItem = false;
  if (!HaveFreeBonusItem()) return;
  const FreeBonus& bonus = GetCurrentFreeBonusItem();
  if (bonus.id >= 0) Player::SetUsedFreeBonusItem(bonus.id);
  // Looked up once and kept, because GetFreeBonusItemSpecial answers num for a special that the
  // player has.
  const eSpecial special = GetFreeBonusItemSpecial();
  if (special != eSpecial::num) Player::special.SetPremiumSpecialBonus(special);

  std::vector<std::string> lines;
  // A bonus of any product grants nothing yet. It adds a credit, which BuyStoreProduct spends on
  // the next store product that the player picks.
  if (bonus.sku == FreeBonus::kAnyProduct) {
    AddFreeBonusItemFromOtherSource();
    lines.push_back(Trl::Get("tIAPInfoGetBonusAnyItemNow"));
  } else if (OnPurchasedItem(bonus.sku, "BONUS", true)) {
    lines.push_back(Trl::GetFormat("tIAPReceivedFreeBonusItem", GetProductName(bonus.sku)));
  }
  if (special != eSpecial::num) {
    Player::SaveImmediatelyAfterImportantChange();
    lines.push_back(Trl::Get("tIAPInfoReceivedSpecial_" + EnumName(special)));
  }
  FillBonusItemPromoInfo();
  if (!lines.empty()) Mission_UI::MessageBoxNoTranslate(Str::Join(lines, "\n"));
}

// Tells three cases apart: a bonus still to be had, one already used and none at all.
// HaveFreeBonusItem is false for a used bonus too, so that case is tested separately and keeps its
// icon and product name.
void GameIAPShop::FillBonusItemPromoInfo() const {
  if (!bonusItemPromoText1) return;
  const std::string sku = GetFreeBonusItemSku();
  const bool used = !sku.empty() && Player::HaveUsedFreeBonusItem(GetFreeBonusItemId());
  SetActive(bonusItemPromoIcon, used || HaveFreeBonusItem());
  if (!used && !HaveFreeBonusItem()) {
    UI::SetKey(bonusItemPromoText1, "tIAPFreeBonusUnavailable");
    return UI::SetText(bonusItemPromoText2, "");
  }
  UI::SetText(bonusItemPromoText1, sku == FreeBonus::kAnyProduct
                                       ? Trl::Get("tIAPFreeBonusAnyItemMessage")
                                       : Trl::GetFormat("tIAPFreeBonusOtherItemMessage", GetProductName(sku)));
  UI::SetText(bonusItemPromoText2, used ? Trl::Get("tIAPFreeBonusItemUsed") : DescribeBonusTerms());
  bonusItemPromoIcon->SetMaterial(gameCallbacks->GetIconForSku(sku));
}

std::string GameIAPShop::DescribeBonusTerms() const {
  const std::string key = GetFreeBonusItemId() > 0 ? "tIAPGetBonusOnePurchase" : "tIAPGetBonusUnlimitedPurchase";
  const DateTime end = GetFreeBonusItemEndTime();
  const std::string endText =
      fmt::format("{}-{:02}-{:02} {:02}:{:02}", end.Year(), end.Month(), end.Day(), end.Hour(), end.Minute());
  // A bonus with an end has a text key of its own, such as tIAPGetBonusOnePurchaseTimeEnd, which
  // takes the date as its argument.
  const std::string terms = end == DateTime() ? Trl::Get(key) : Trl::GetFormat(key + "TimeEnd", endText);
  const eSpecial special = GetFreeBonusItemSpecial();
  return special == eSpecial::num ? terms : terms + "\n" + Trl::Get("tIAPInfoSpecial_" + EnumName(special));
}
