// The scene controller's offers, help texts and consent, and the conditions that HUD buttons ask about.
#include "engine/core/TimeControl.h"
#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "engine/services/Settings.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "missions/jobs/Job.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "store/ads/AdsManager.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "store/shop/Promotions.h"
#include "ui/UI.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/hints/IngameUI.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

namespace {

// Pays gold for watched videos and for the offer wall, presents the shop's free bonus, opens the
// privacy page and answers the questions that buttons ask before they show themselves. Offer-wall
// gold travels through the preferences: a static method adds to a stored sum, and a polling task
// pays it out once the player is in a base or town with the HUD in view. The free bonus hangs on
// one test, shared by the button's condition and the window that opens by itself. The conditions
// OR their answer into the result, so an earlier yes stands.
constexpr const char* kOfferWallGold = "AdNetworkOfferWallValue";
constexpr float kPollSeconds = 1;
constexpr float kBonusOfferSeconds = 60;
constexpr float kBonusWindowDelay = 2;
// Compared with the number of the player's task: at 7 the bonus stays hidden, from 8 on it may be
// offered.
constexpr int kFirstTaskWithOffers = 8;

// Only tells the player. The payment is the caller's business, and both callers see to it first.
void AnnounceGold(int gold) {
  Mission_UI::MessageBoxNoTranslate(Trl::GetFormat("tMessageRewardForViewAdsReceived", gold));
  SoundManager::Play(eSoundFX::check_out);
}

// Builds up to three lines: the bonus itself, a note on the purchase if the item id is above 0,
// and the special that comes with it, where eSpecial::num stands for none.
std::string DescribeBonus(const GameIAPShop& shop) {
  const std::string sku = shop.GetFreeBonusItemSku();
  std::string text =
      sku == FreeBonus::kAnyProduct
          ? Trl::Get("tIAPGetBonusAnySecondItemMessage")
          : Trl::GetFormat("tIAPGetFreeBonusItemMessage", Trl::Get("tName_" + GameIAPShop::GetSkuForTrl(sku)));
  if (shop.GetFreeBonusItemId() > 0) text += "\n" + Trl::Get("tIAPGetBonusOnlyOnePurchase");
  if (const eSpecial unlock = shop.GetFreeBonusItemSpecial(); unlock != eSpecial::num) {
    text += "\n" + Trl::Get("tIAPInfoSpecial_" + EnumName(unlock));
  }
  return text;
}

// In a base or town the player's setting decides. Elsewhere time must be all but stopped: a chosen
// scale of 0 passes, 0.5 does not.
bool CanTakeScreenshot() {
  return Player::IsInBaseOrTown() ? MUI_data::Get(eCheck::showScreenshotButtonInPorts) : Time::ChosenScale() < 0.1f;
}

}  // namespace

// Gold for a video, and from the offer wall.

void Mission_UI::OnClickRewardForViewAds() {
  // The sum named here is not kept; RewardVideoAdFinishedCallback asks for it afresh when the
  // video is over.
  MessageBoxNoTranslate(Trl::GetFormat("tMessageRewardForViewAds_video", GameIAPShop::GetWatchRewardVideoAdGold()),
                        true, std::bind_front(&Mission_UI::OnResultRewardForViewAds, this));
}

void Mission_UI::OnResultRewardForViewAds(bool yes) {
  if (!yes) return;
  // The callback goes through inst instead of capturing this, because the scene may have changed
  // by the time the video ends. Without a controller the result is dropped.
  AdsManager::ShowRewardedVideo(eVideoRewardType::normal, 0, 0, [](auto... result) {
    if (inst) inst->RewardVideoAdFinishedCallback(result...);
  });
}

void Mission_UI::RewardVideoAdFinishedCallback(bool completed, eVideoRewardType type, int param1, int param2) {
  if (!completed || !iapShopScript) return;
  // Asked beforehand, for the reward depends on the purse that it is about to fill.
  const int gold = GameIAPShop::GetWatchRewardVideoAdGold();
  iapShopScript->RewardVideoAdFinishedCallback(true, type, param1, param2);
  AnnounceGold(gold);
}

void Mission_UI::OnClickShowOfferWall() {
  if (AdsManager::IsAdNetworkOfferWallAvailable()) AdsManager::ShowAdNetworkOfferWall();
}

void Mission_UI::AddRewardFromAdNetworkOfferWall(int gold) {
  // Rewards add up: 50 still unpaid and 30 more leave 80, paid in one go.
  Prefs::SetInt(kOfferWallGold, Prefs::GetInt(kOfferWallGold) + gold);
  // Written out at once, so that the sum survives if the game is closed before a port is reached.
  Prefs::Save();
}

Task Mission_UI::ShowRewardFromAdNetworkOfferWall() {
  while (true) {
    // The wait stands ahead of the test, so that each continue passes through it; otherwise the
    // loop would spin without giving the frame back.
    co_await Seconds(kPollSeconds);
    // The news would end a departure, or a question that is open.
    if (!Prefs::HasKey(kOfferWallGold) || !Player::IsInBaseOrTown() || !IngameUI::IsVisible()) continue;
    const int gold = Prefs::GetInt(kOfferWallGold);
    {
      // Holds the steps of the payout together. Were the stored sum deleted but the career not
      // saved, the gold would be lost; the other way round it would be paid twice.
      const Prefs::OneWrite together;
      Prefs::DeleteKey(kOfferWallGold);
      Player::AddGold(gold);
      Player::SaveAfterReward();
    }
    AnnounceGold(gold);
  }
}

// The shop's free bonus.

bool Mission_UI::CanOfferFreeBonusItem() const {
  // All of these must hold at once. The offer is also short-lived: 59 seconds after startTime a
  // button that asks still gets a yes, at 60 it gets a no.
  return !shownFreeBonusItemMessage && Time::Now() - startTime < kBonusOfferSeconds && iapShopScript &&
         iapShopScript->HaveFreeBonusItem() && !Platform::inappsForGold && int(Player::task) >= kFirstTaskWithOffers;
}

// Without a shop or a bonus the widgets keep what they had. A bonus on any product has no picture
// of its own, so a text takes the icon's place; a particular product lends its material, if it has
// one.
void Mission_UI::FillFreeBonusItem() {
  if (!iapShopScript || iapShopScript->GetFreeBonusItemSku().empty()) return;
  UI::SetText(freeBonusItemText, DescribeBonus(*iapShopScript));
  const std::string sku = iapShopScript->GetFreeBonusItemSku();
  if (sku == FreeBonus::kAnyProduct) return UI::SetKey(freeBonusItemIconText, "tIAPGetBonusAnySecondItemInfo");

  Renderer* icon = freeBonusItemIcon ? freeBonusItemIcon->Get<Renderer>() : nullptr;
  const auto product = iapShopScript->gameCallbacks->FindIAPShopItemFromSku(sku);
  if (icon && product && product->iconMaterial) icon->SetMaterial(product->iconMaterial);
}

void Mission_UI::OnClickMessageFreeBonusItem() {
  // This flag ends the offer for the present controller; the static one below keeps the window
  // from opening by itself for the rest of the run.
  shownFreeBonusItemMessage = true;
  shownIAPFreeBonusItemInfo = true;
  SoundManager::Play(eSoundFX::check_out);
}

Task Mission_UI::ShowIAPFreeBonusItemInfo() {
  // The offer is tested once, ahead of the waits, so a HUD that stays covered for long delays the
  // window but does not cancel it.
  if (shownIAPFreeBonusItemInfo || !CanOfferFreeBonusItem()) co_return;
  if (!GameConfig::GetConfigValueAsBool("ShowIAPFreeBonusItemsInfo")) co_return;
  co_await Seconds(kBonusWindowDelay);
  while (!IngameUI::IsVisible()) co_await Seconds(kPollSeconds);

  // Set only after the waits, so that a scene left during them does not use up the one showing.
  shownIAPFreeBonusItemInfo = true;
  if (!windowFreeIAPItemInfo) co_return;
  IngameUI::Hide();
  windowFreeIAPItemInfo->SetActive(true);
  SoundManager::Play(eSoundFX::check_out);
}

void Mission_UI::OfferProduct(const std::string& sku) {
  if (inst && inst->iapShopScript) inst->iapShopScript->SetPurchaseAfterOpenShop(sku);
}

void Mission_UI::ShowIAPShopCallback() {
  if (iapShopScript) iapShopScript->shopScreen->SetActive(true);
}

// Has the signature of a message box's Answer, so that a box can lead to the shop; it opens
// whatever the answer was.
void Mission_UI::ShowIAPShopCallbackB(bool /*ret*/) { ShowIAPShopCallback(); }

// Help and consent.

void Mission_UI::OnShowFreeCameraHelpTouch() { MessageBox("tFreeCameraHelpTouch"); }

void Mission_UI::OnShowFreeCameraHelpKbd() { MessageBox("tFreeCameraHelpKbd"); }

void Mission_UI::ShowAdsConsentWindow() { AdsManager::EditAdsConsentWindow(); }

// A missing address ends in a logged warning. One that is set takes the same path as a received
// one, so the check there covers both.
void Mission_UI::OnManagePrivacy() {
  const std::string url = Settings::Get("privacy_url");
  if (url.empty()) return OnPrivacyFailure("no privacy page is set");
  OnPrivacyURLReceived(url);
}

void Mission_UI::OnPrivacyFailure(const std::string& reason) { Log::Warning("Privacy: {}", reason); }

void Mission_UI::OnPrivacyURLReceived(const std::string& url) {
  Log::Info("Privacy: the page is {}", url);
  // A text without one of the two prefixes, such as a bare host name or a file path, is not
  // opened. The comparison minds upper and lower case.
  if (!url.starts_with("http://") && !url.starts_with("https://")) return OnPrivacyFailure("that is no web address");
  // Under Steam on Linux the address is only logged.
  if (!(Platform::linuxStandalone && Platform::steam)) Platform::OpenUrl(url);
}

void Mission_UI::OnPrivacyOptOutResult(bool ret) { Log::Info("Privacy: opted out: {}", ret); }

// Conditions.

void Mission_UI::GameCondition_CanShowRewardForViewAds(GameConditionResult& condition) {
  condition.result |= AdsManager::CanShowRewardedVideo(eVideoRewardType::normal);
}

void Mission_UI::GameCondition_CanShowOfferWall(GameConditionResult& condition) {
  condition.result |= AdsManager::IsAdNetworkOfferWallAvailable();
}

void Mission_UI::GameCondition_CanShowFreeBonusItem(GameConditionResult& condition) {
  condition.result |= CanOfferFreeBonusItem();
}

void Mission_UI::GameCondition_CanShowScreenshotButton(GameConditionResult& condition) {
  condition.result |= CanTakeScreenshot();
}

void Mission_UI::GameCondition_CanShowWindowCustomColorFXInScreenshotButton(GameConditionResult& condition) {
  // The setting alone is not enough here: a screenshot must be possible at this moment too.
  condition.result |= CanTakeScreenshot() && MUI_data::Get(eCheck::useColorSetup);
}

void Mission_UI::GameCondition_CanShowWindowCustomColorFX(GameConditionResult& condition) {
  condition.result |= MUI_data::Get(eCheck::useColorSetup);
}

void Mission_UI::GameCondition_CanShowGiftGiver(GameConditionResult& condition) {
  condition.result |= Player::special.HasPremiumGiftGiver();
}

void Mission_UI::GameCondition_CanShowNoGiftGiverInfo(GameConditionResult& condition) {
  // The opposite of the condition above: of two results that start out false, exactly one turns
  // true.
  condition.result |= !Player::special.HasPremiumGiftGiver();
}

void Mission_UI::GameCondition_CanShowJobButton(GameConditionResult& condition) {
  // Only a side quest hides the button; any other job type leaves it up.
  condition.result |= Player::job.type != eJob::sideQuest;
}

void Mission_UI::GameCondition_CanShowTavernButton(GameConditionResult& condition) {
  // Follows the job button, so a change to that rule reaches the tavern as well.
  GameCondition_CanShowJobButton(condition);
}

void Mission_UI::GameCondition_IsShowUITips(GameConditionResult& condition) {
  condition.result |= MUI_data::Get(eCheck::showUITooltips);
}

void Mission_UI::GameCondition_IsInappsForGold(GameConditionResult& condition) {
  condition.result |= Platform::inappsForGold;
}

void Mission_UI::GameCondition_IsInappsForMoney(GameConditionResult& condition) {
  condition.result |= !Platform::inappsForGold;
}

void Mission_UI::GameCondition_CanShowEditAdsConsentWindow(GameConditionResult& condition) {
  condition.result |= AdsManager::IsEditAdsConsentWindowAvailable();
}

void Mission_UI::GameCondition_CanShowPCAccelerometer(GameConditionResult& condition) {
  condition.result |= Platform::google_ChromeOS() && Platform::ChromeOS_keyboard_folded();
}
