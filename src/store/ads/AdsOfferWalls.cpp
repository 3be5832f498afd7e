// The ad networks' offer walls. The second network hands credits over at once; the offer-wall network keeps them in an
// account, which the game empties. One credit is one gold.
#include <utility>

#include "engine/services/sandbox/HouseOfferWall.h"
#include "frame/platform/Platform.h"
#include "sea/controller/Mission_UI.h"
#include "store/ads/AdsManager.h"

namespace {

// Seconds that the network gets to book credits before the balance is asked for.
constexpr float kBalanceDelayAfterEarning = 1;
constexpr float kBalanceDelayAfterDismissal = 5;

}  // namespace

bool AdsManager::IsAdNetworkOfferWallAvailable() {
  if (!instance) return false;
  if (Platform::editor && Platform::android) return true;
  // Only the chosen wall counts; the other is not a fallback when this one is not ready.
  return instance->offerWallFromOfferNetwork ? instance->offerNetworkOfferWallReady
                                             : instance->adNetworkOfferWallEnabled;
}

void AdsManager::ShowAdNetworkOfferWall() {
  if (!instance) return;
  AdsManager& ads = *instance;
  if (ads.offerWallFromOfferNetwork && ads.offerNetworkOfferWallReady) {
    // Sets a time and sends nothing yet, so earnings in quick succession share one request: at
    // seconds 10 and 10.5, the balance is asked for at 11.5.
    const auto earned = [&ads] { ads.offerNetworkGetBalanceTime = Time::Now() + kBalanceDelayAfterEarning; };
    const auto dismissed = [&ads] {
      ads.OnShowFullScreen(false);
      // The content has been used, so the wall is unavailable until new content arrives.
      ads.RequestOfferWallContent();
      ads.offerNetworkGetBalanceTime = Time::Now() + kBalanceDelayAfterDismissal;
    };
    OfferAccount::ShowContent(ads.Guarded(earned), ads.Guarded(dismissed));
    ads.OnShowFullScreen(true);
  } else if (!ads.offerWallFromOfferNetwork && ads.adNetworkOfferWallEnabled) {
    HouseOfferWall::Show(Player_AddOfferWallCredits, ads.Guarded([&ads] { ads.OnShowFullScreen(false); }));
    ads.OnShowFullScreen(true);
  }
}

void AdsManager::InitOfferNetwork2() {
  // Set first, since Update calls this in every frame until the flag is up.
  offerNetworkInitialized2 = true;
  RequestOfferWallContent();
  // Collects credits that are still in the account from an earlier run.
  RequestBalance();
}

void AdsManager::RequestOfferWallContent() {
  // Lowered before the request, so that an answer which comes at once is not overwritten.
  offerNetworkOfferWallReady = false;
  OfferAccount::RequestContent(Guarded([this] { offerNetworkOfferWallReady = true; }));
}

void AdsManager::RequestBalance() {
  OfferAccount::GetBalance(Guarded([this](int balance) { SpendBalance(balance); }));
}

void AdsManager::SpendBalance(int balance) {
  // While one spending is under way, another balance may still include the same credits. Ignoring
  // it keeps them from being paid twice: 30 reported twice gives 30 gold, not 60.
  if (balance <= 0 || offerNetworkSpentRequested != 0) return;
  offerNetworkSpentRequested = balance;
  OfferAccount::Spend(balance, Guarded([this](bool spent) {
                        // Cleared whether or not the spending worked, or no later balance could be
                        // spent. Gold is given only on success.
                        const int credits = std::exchange(offerNetworkSpentRequested, 0);
                        Log(fmt::format("spending {} credits {}", credits, spent ? "succeeded" : "failed"));
                        if (spent) Player_AddOfferWallCredits(credits);
                      }));
}

void AdsManager::Player_AddOfferWallCredits(int credits) { Mission_UI::AddRewardFromAdNetworkOfferWall(credits); }
