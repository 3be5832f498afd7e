#pragma once

#include "engine/Engine.h"
#include "engine/core/SecondsAgo.h"

class HouseAd;
enum class AdKind;

/// `normal` pays gold; `doubleReward` pays in services: a repair, an upgrade, shot. Each has its own cool-down.
ENUM(eVideoRewardType, normal, doubleReward);

/// The one object through which the game shows ads. It lives for the whole run, asks for consent, loads ads ahead of
/// need, and shows them when their rules allow. It deals with three services: the mobile-ads SDK, a second ad network
/// to fall back on, and an offer-wall network. Their events only set fields, which the per-frame step acts on.
///
/// Without the object nothing is shown and every question is answered with no. A show that is not allowed does
/// nothing, and calls no callback.
class AdsManager : public Component {
public:
  using OnFinished = std::function<void(bool completed, eVideoRewardType type, int param1, int param2)>;
  using OnAnswer = std::function<void(bool yes)>;

  static inline Ref<AdsManager> instance;

  Ref<Object> rewardWindow, rewardWindowButtonYes, rewardWindowButtonNo, rewardWindowButtonClose;
  Ref<Text> rewardWindowText;
  Ref<Object> offerNetworkObject;  ///< Without it the offer-wall network stays off.

  // Rewarded videos.
  static bool CanShowRewardedVideo(eVideoRewardType id);
  static bool IsRewardedVideoLoaded();
  /// -1 when there are no ads.
  static int GetWatchRewardedVideoRemainingTimeSec(eVideoRewardType id);
  static void ShowRewardedVideo(eVideoRewardType id, int param1, int param2, OnFinished finishedCallback);
  static void ShowRewardedVideoWithConfirmMessage(const std::string& msg, eVideoRewardType id, int param1, int param2,
                                                  OnFinished finishedCallback);
  static void DevTestResetVideoRewardTimer();

  // The manager's own window.
  static void ShowMessage(const std::string& msg, OnAnswer resultCallback);
  static void ShowQuestionMessage(const std::string& msg, OnAnswer resultCallback);
  void OnRewardWindowYes();
  void OnRewardWindowNo();
  void OnRewardWindowClose();

  // Interstitials, plain and rewarded. They share one cool-down.
  static bool CanShowFullScreenAd();
  static void ShowFullScreenAd();
  static int GetRewardedInterstitialDisplayChancePercent();
  static bool CanShowRewardedInterstitialAd();
  static bool DrawShowRewardedInterstitialAd();
  static void ShowRewardedInterstitialAd(eVideoRewardType id, int param1, int param2, OnFinished finishedCallback);
  static void OnSkipShowRewardedInterstitialAd();

  // Anything of the services that covers the game.
  static bool IsFullScreenAdVisible();
  static bool IsFullScreenAdRequested();
  /// Each hears of every change of visibility.
  std::vector<std::function<void(bool visible)>> onShowFullScreenEvent;

  static void ShowBanner();
  static void HideBanner();

  static bool IsAdNetworkOfferWallAvailable();
  static void ShowAdNetworkOfferWall();

  static bool IsEditAdsConsentWindowAvailable();
  static void EditAdsConsentWindow();

  static void Log(const std::string& msg);

private:
  /// The wait between two ads of a kind.
  struct CoolDown {
    int delaySec = 240;
    DateTime lastShowTime;
    /// The same for loading, except that a failure moves it too, so that the next attempt waits.
    DateTime lastShowTime4request;

    void Restart(DateTime at) { lastShowTime = lastShowTime4request = at; }
    void RestartHalfOver(DateTime now) {
      const int wholeSeconds = delaySec / 2;
      Restart(now.AddSeconds(-wholeSeconds));
    }
    double SecondsLeft() const { return delaySec - SecondsAgo(lastShowTime); }
    bool IsTimeToLoad(int leadSec) const { return SecondsAgo(lastShowTime4request) > delaySec - leadSec; }
  };

  /// One kind of ad from one network: empty, then loading, then held until it has been shown.
  struct Unit {
    std::shared_ptr<HouseAd> ad;
    bool requested = false;
    bool destroyAfterClose = false;

    bool IsEmpty() const { return !ad && !requested; }
    bool IsReady() const;
  };

  /// Who waits for a rewarded ad, and how it has ended.
  struct Reward {
    eVideoRewardType type = eVideoRewardType::normal;
    int param1 = 0, param2 = 0;
    OnFinished finishedCallback;
    bool closed = false, completed = false;

    void Earn() { closed = completed = true; }
    /// Calls back, once.
    void Finish(bool withReward);
  };

  // Set-up (AdsManager).
  void OnCreated() override;
  void Start() override;
  void OnDestroyed() override;
  Task InitializeYielded();
  Task AskForConsent();
  void InitFromConfig();
  void OnGameConfigUpdated() { InitFromConfig(); }
  void InitAdNetwork();
  void InitOfferNetwork();
  void InitOfferNetwork2();

  // Every frame (AdsLoading).
  void Update() override;
  void StepLoadAds();
  void LoadInterstitials(int leadSec);
  void Load(Unit& unit, AdKind kind, const std::string& unitId, std::function<void()> failed = nullptr);
  void Subscribe(Unit& unit, AdKind kind);
  std::string MobileAdsUnitId(AdKind kind) const;
  void DelayRewardedLoad();
  void StepBanner();
  void OnShowFullScreen(bool show);

  // Placement (AdsPlacement).
  bool IsRunning() const { return initialized && isSupported; }
  static bool Player_HasRemovedFullscreenAds();
  bool Player_HasRemovedBannerAds();
  bool AllowsInterstitials() const;
  bool AllowsBanners() { return testMode || !Player_HasRemovedBannerAds(); }
  bool IsInterstitialDue() const;
  /// The ad to show: the first network's, else the second's, else null.
  HouseAd* Choose(const Unit& first, const Unit& second) const;
  CoolDown& CoolDownOf(eVideoRewardType id) { return id == eVideoRewardType::normal ? reward : doubleReward; }
  void RestartRewardClock(eVideoRewardType id, DateTime at);
  static const char* LastWatchKey(eVideoRewardType id);
  void ShowStoredRewardedVideo();
  void CompleteRewardedVideo();
  void Ask(const std::string& msg, bool yesno, OnAnswer resultCallback);
  void ShowRewardWindow(const std::string& text, bool yesno);
  void AnswerQuestion(bool yes);

  // Offer walls (AdsOfferWalls).
  void RequestOfferWallContent();
  void RequestBalance();
  void SpendBalance(int balance);
  static void Player_AddOfferWallCredits(int credits);

  /// A handler for a service, which does nothing once the manager is gone.
  template <class Handler>
  auto Guarded(Handler handler) {
    return [self = Ref<AdsManager>(this), handler](auto... values) {
      if (self) handler(values...);
    };
  }

  // Switches for testers, from the configuration.
  static inline bool testLog = false;
  bool testMode = false, testDevices = false, testAdUnits = false, testOnlyAdNetwork = false;
  bool testDevicesConsent = false;
  int testAreaConsent = -1;

  bool isSupported = false;
  bool initialized = false;
  /// Empty while the consent service is being asked; then whether it has answered without an error.
  std::optional<bool> consentAnswer;

  CoolDown reward, doubleReward, interstitial;
  int rewardedInterstitialDisplayChancePercent = 0;
  Reward video, rewardedInterstitial;
  OnAnswer questionResultCallback;

  Unit mobileAdsRewarded, mobileAdsInterstitial, mobileAdsRewardedInterstitial, mobileAdsBannerView;
  bool interstitialLoadFailed = false;
  bool interstitialCanShowLogged = false;

  Unit adNetworkRewarded, adNetworkInterstitial, adNetworkBanner;
  bool adNetworkRewardedEnabled = false, adNetworkInterstitialEnabled = false, adNetworkBannerEnabled = false;
  bool adNetworkOfferWallEnabled = false;

  bool requestShowBanner = false;
  std::shared_ptr<HouseAd> shownBanner;
  std::optional<bool> bannerRemovedFromConfig;

  bool offerWallFromOfferNetwork = true;
  bool offerNetworkConnected = false, offerNetworkInitialized2 = false, offerNetworkOfferWallReady = false;
  double offerNetworkGetBalanceTime = 0;  ///< 0 when no request is scheduled.
  int offerNetworkSpentRequested = 0;     ///< Credits whose spending is under way.

  bool fullScreenAdRequested = false, fullScreenAdVisible = false, fullScreenAdVisibleChanged = false;
};
