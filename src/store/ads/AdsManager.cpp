// The ads manager's life: its configuration, the consent, and which networks serve this build.
#include "store/ads/AdsManager.h"

#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "engine/services/Settings.h"
#include "engine/services/sandbox/AdConsent.h"
#include "engine/services/sandbox/HouseOfferWall.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"

COMPONENT(AdsManager,
          FIELDS(rewardWindow, rewardWindowText, rewardWindowButtonYes, rewardWindowButtonNo, rewardWindowButtonClose,
                 offerNetworkObject),
          MESSAGES(OnRewardWindowYes, OnRewardWindowNo, OnRewardWindowClose, DevTestResetVideoRewardTimer));

namespace {

constexpr int kTestDelaySec = 60;

// A missing key counts as on; only a value that reads as false switches the feature off.
bool IsEnabledUnlessOff(const std::string& key) {
  return !GameConfig::HaveConfigValue(key) || GameConfig::GetConfigValueAsBool(key);
}

// The editor counts here, so that `isSupported` holds and the game's ad paths can be tried there.
// DeviceHasAds leaves it out and guards the calls to the services.
bool BuildHasAds() { return (Platform::android || Platform::iOS) && !Platform::noAds; }

bool DeviceHasAds() { return BuildHasAds() && !Platform::editor; }

bool DeviceHasOfferWalls() {
  return DeviceHasAds() && Platform::google && !Platform::google_4_PC() && !Platform::google_ChromeOS();
}

}  // namespace

void AdsManager::OnCreated() {
  instance = this;
  object->KeepAcrossScenes();
  const DateTime now = DateTime::Now();
  // A day ago lies beyond the default delay of 240 seconds, so rewards are on offer from the
  // start. The first interstitial has to wait: 240 / 2 leaves 120 seconds.
  reward.Restart(now.AddDays(-1));
  doubleReward.Restart(now.AddDays(-1));
  interstitial.RestartHalfOver(now);
}

void AdsManager::Start() {
  StartTask(InitializeYielded());
  // A later download repeats only InitFromConfig. The switches of the ad networks are read once,
  // in InitializeYielded.
  GameConfig::RegisterConfigValuesDownloadedCallback(this, [this] { OnGameConfigUpdated(); });
}

// The callback holds a plain `this`, so it must not outlive the manager.
void AdsManager::OnDestroyed() { GameConfig::UnregisterConfigValuesDownloadedCallback(this); }

void AdsManager::Log(const std::string& msg) {
  // The leading colons are needed, since inside the class `Log` means this method.
  if (testLog) ::Log::Info("Ads: ({:.1f}) {}", Time::Real(), msg);
}

// Runs at the start and again after each download of the configuration, so it must be able to
// repeat without giving a player his wait back.
void AdsManager::InitFromConfig() {
  GameConfig::Override("Ads_testLog", testLog);
  testLog |= Platform::editor;
  GameConfig::Override("Ads_testMode", testMode);
  GameConfig::Override("Ads_testDevices", testDevices);
  GameConfig::Override("Ads_testAdUnits", testAdUnits);
  GameConfig::Override("Ads_testOnlyAdNetwork", testOnlyAdNetwork);
  GameConfig::Override("Ads_testDevicesConsent", testDevicesConsent);
  GameConfig::Override("Ads_testAreaConsent", testAreaConsent);
  GameConfig::Override("RewardedVideoDelaySec", reward.delaySec);
  GameConfig::Override("DoubleRewardedVideoDelaySec", doubleReward.delaySec);
  GameConfig::Override("InterstitialAdDelaySec", interstitial.delaySec);
  GameConfig::Override("RewardedInterstitialDisplayChancePercent", rewardedInterstitialDisplayChancePercent);
  // Has to follow the overrides, or the configured delays would replace the test delay.
  if (testMode) reward.delaySec = doubleReward.delaySec = interstitial.delaySec = kTestDelaySec;

  for (const eVideoRewardType id : EnumValues<eVideoRewardType>()) {
    // The saved time carries a cool-down over a restart of the game: a video watched 100 seconds
    // ago leaves 140 of 240. Without a readable time, or in test mode, the wait counts as over.
    const std::optional<DateTime> watched =
        testMode ? std::nullopt : DateTime::Parse(Prefs::GetString(LastWatchKey(id)));
    CoolDownOf(id).Restart(watched.value_or(DateTime::Now().AddDays(-1)));
  }
}

// `initialized` is set at the very end. Until then, or for the whole run if consent is missing,
// IsRunning is false and Update does nothing.
Task AdsManager::InitializeYielded() {
  InitFromConfig();
  isSupported = BuildHasAds();
  ::Log::Info(
      "Ads: isSupported={} testLog={} testMode={} testDevices={} testAdUnits={} testOnlyAdNetwork={} "
      "testDevicesConsent={} testAreaConsent={}",
      isSupported, testLog, testMode, testDevices, testAdUnits, testOnlyAdNetwork, testDevicesConsent, testAreaConsent);
  if (DeviceHasAds()) {
    co_await AskForConsent();
    // AskForConsent returns only with an answer in place, so it can be read here. An answer
    // without an error is not enough: the service must also permit requests.
    if (!*consentAnswer || !AdConsent::CanRequestAds()) co_return Log("no consent, so no ads in this run");
  }
  // The editor and builds without ads get here without being asked for consent; both methods check
  // the device themselves.
  InitAdNetwork();
  InitOfferNetwork();
  initialized = true;
}

// Consent takes two calls, first the update of the information and then the form. Both answer
// through the same handler, and the task waits frame by frame for each.
Task AdsManager::AskForConsent() {
  const AdConsent::Done answer = Guarded([this](const std::string& error) {
    if (!error.empty()) Log("consent: " + error);
    consentAnswer = error.empty();
  });
  AdConsent::Request request;
  request.debugGeography = testAreaConsent;
  if (testDevicesConsent) request.testDevices = Str::Words(Settings::Get("consent_test_devices"));
  AdConsent::UpdateInformation(request, answer);
  while (!consentAnswer) co_await NextFrame();
  // The failed answer stays in place for InitializeYielded to read.
  if (!*consentAnswer) co_return;

  // Must come before the form is asked for, or the loop below would take the first call's answer
  // for the form's.
  consentAnswer.reset();
  AdConsent::ShowFormIfRequired(answer);
  while (!consentAnswer) co_await NextFrame();
}

void AdsManager::InitAdNetwork() {
  const bool served = DeviceHasAds() && (Platform::google || Platform::udp || Platform::iOS);
  const std::string prefix = Platform::iOS ? "iOS_AdNetwork" : "Android_AdNetwork";
  adNetworkRewardedEnabled = served && IsEnabledUnlessOff(prefix + "RewardedEnabled");
  adNetworkInterstitialEnabled = served && IsEnabledUnlessOff(prefix + "InterstitialEnabled");
  adNetworkBannerEnabled = served && IsEnabledUnlessOff(prefix + "BannerEnabled");
  // Offer walls exist only on Android devices with Google's store, so there is no iOS key.
  adNetworkOfferWallEnabled = DeviceHasOfferWalls() && IsEnabledUnlessOff("Android_AdNetworkOfferWallEnabled");
}

void AdsManager::InitOfferNetwork() {
  // Read before the early return, because it also decides which wall IsAdNetworkOfferWallAvailable
  // asks about when the offer network stays off.
  offerWallFromOfferNetwork = IsEnabledUnlessOff("Android_OfferwallFromOfferNetwork");
  if (!offerNetworkObject || !DeviceHasOfferWalls() || !IsEnabledUnlessOff("Android_OfferNetworkOfferWallEnabled"))
    return;
  offerNetworkObject->SetActive(true);
  OfferAccount::Connect(Settings::Get("offer_network_key_android"), Guarded([this](bool connected) {
                          Log(connected ? "offer network connected" : "offer network failed to connect");
                          // Connecting may finish before set-up does. Update picks the flag up
                          // once the manager is running, and goes on with InitOfferNetwork2.
                          offerNetworkConnected = connected;
                        }));
}

bool AdsManager::IsEditAdsConsentWindowAvailable() {
  if (!instance || !BuildHasAds()) return false;
  // The editor says yes even without a form, so EditAdsConsentWindow asks for the form once more
  // before it shows it.
  return Platform::editor || (instance->initialized && AdConsent::IsFormAvailable());
}

void AdsManager::EditAdsConsentWindow() {
  // The second test matters in the editor, where the first passes without a form.
  if (!IsEditAdsConsentWindowAvailable() || !AdConsent::IsFormAvailable()) return;
  AdConsent::ShowForm([](const std::string& error) { Log("consent form closed " + error); });
}
