/*
 * Drives a spawned AdsManager through consent, waiting, watching and paying, and checks which ads
 * it then allows. Prefs, configuration and failing loads that must act on start-up are put in
 * place before StartAds. After that LetPass moves the wall clock for the cool-downs, while Watch
 * plays a video in running time and collects the callback's verdicts in results, in the order they
 * arrive.
 */
#include "StoreTest.h"
#include "store/ads/AdsManager.h"
#include "store/ads/ShowRewardedInterstitialAd.h"
#include "ui/hints/IngameUI.h"

namespace {

using enum eVideoRewardType;

class AdsTest : public StoreTest {
protected:
  // The manager has to be spawned before the consent question can be answered. Any answer but the
  // default tests a player who declines.
  void StartAds(const std::string& consent = "allow") {
    MUI_data::Init();
    Templates::Spawn("store/AdsManager");
    Answer("Consent", consent);
  }

  // Jumps the clock instead of playing the time through, then runs a few frames so that the
  // manager can notice. An ad on screen needs RunSeconds instead.
  void LetPass(double seconds) {
    DateTime::SetClock(DateTime::Now().AddSeconds(seconds));
    RunFrames(4);
  }

  // Closes the ad only if one is still showing: a video that failed to show, or that the editor
  // skipped, leaves no window to answer. The callback writes to the fixture, so it must fire while
  // the test is alive.
  void Watch(eVideoRewardType type, float seconds) {
    AdsManager::ShowRewardedVideo(type, 0, 0, [this](bool completed, auto...) { results.push_back(completed); });
    RunSeconds(seconds);
    if (AdsManager::IsFullScreenAdVisible()) Answer("Rewarded", "close");
  }

  // Just long enough for a video to count as watched; closing after 1 second does not.
  static constexpr float kToTheEnd = 5.1f;
  std::vector<bool> results;
};

TEST_F(AdsTest, WithoutConsentThereAreNoAds) {
  StartAds("refuse");
  LetPass(1000);
  EXPECT_FALSE(AdsManager::CanShowRewardedVideo(normal) || AdsManager::CanShowFullScreenAd() ||
               AdsManager::IsAdNetworkOfferWallAvailable());
}

TEST_F(AdsTest, OnlyAVideoWatchedToTheEndPaysAndStartsItsCoolDown) {
  StartAds();
  Watch(normal, 1);
  EXPECT_TRUE(AdsManager::CanShowRewardedVideo(normal));
  Watch(normal, kToTheEnd);
  EXPECT_EQ(results, std::vector({false, true}));
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_TRUE(AdsManager::CanShowRewardedVideo(doubleReward));
  // The cool-down ends between 236 and 240 seconds after the paid video. It belongs to one reward
  // type, which is why doubleReward was still open right after normal had paid.
  LetPass(236);
  EXPECT_FALSE(AdsManager::CanShowRewardedVideo(normal));
  LetPass(4);
  EXPECT_TRUE(AdsManager::CanShowRewardedVideo(normal) && AdsManager::CanShowFullScreenAd());
  Watch(doubleReward, kToTheEnd);
  // A watched rewarded video also holds back the full-screen ads, which were allowed a moment
  // earlier.
  EXPECT_FALSE(AdsManager::CanShowFullScreenAd());
  AdsManager::instance->object->Send("DevTestResetVideoRewardTimer");
  EXPECT_TRUE(AdsManager::CanShowRewardedVideo(doubleReward) && AdsManager::CanShowFullScreenAd());
}

TEST_F(AdsTest, TheCoolDownSurvivesARestart) {
  Prefs::SetString("RewardedVideoLastTime", DateTime::Now().AddSeconds(-100).ToString());
  StartAds();
  // 100 of some 240 seconds have gone by, so 138 to 140 must be left. The stored time has to be
  // written before the manager starts.
  EXPECT_NEAR(AdsManager::GetWatchRewardedVideoRemainingTimeSec(normal), 139, 1);
}

TEST_F(AdsTest, AVideoThatFailsToShowIsReportedAsNotWatched) {
  StartAds();
  MakeServicesFail("show");
  Watch(normal, 1);
  EXPECT_EQ(results, std::vector({false}));
}

TEST_F(AdsTest, TheSecondNetworkStandsInForTheFirst) {
  // Loading is what fails here, for all three kinds of ad, so the failures must be set before
  // StartAds.
  MakeServicesFail("load:android-rewarded load:android-interstitial load:android-banner");
  StartAds();
  Watch(normal, kToTheEnd);
  EXPECT_EQ(results, std::vector({true}));
  AdsManager::ShowBanner();
  LetPass(120);
  EXPECT_TRUE(AdsManager::CanShowFullScreenAd() && Scene::Find("Banner"));
}

TEST_F(AdsTest, AnyPurchaseEndsAllAdsButTheRewardedVideos) {
  StartAds();
  LetPass(110);
  // The first full-screen ad has a wait of its own: still barred 110 seconds after the start,
  // allowed at 120.
  EXPECT_FALSE(AdsManager::CanShowFullScreenAd());
  LetPass(10);
  EXPECT_TRUE(AdsManager::CanShowFullScreenAd() && AdsManager::CanShowRewardedInterstitialAd());
  // The text of the entry does not matter; a log that is no longer empty is enough.
  Player::inAppPurchasesLog.push_back("anything");
  AdsManager::ShowBanner();
  RunFrames(2);
  EXPECT_FALSE(AdsManager::CanShowFullScreenAd() || AdsManager::CanShowRewardedInterstitialAd() ||
               Scene::Find("Banner"));
  EXPECT_TRUE(AdsManager::CanShowRewardedVideo(normal));
}

TEST_F(AdsTest, CreditsWhoseSpendingFailsStayOnTheAccount) {
  Prefs::SetInt("OfferAccount_Balance", 250);
  MakeServicesFail("spend");
  StartAds();
  // The value is written only once the spending has succeeded. Otherwise the same 250 credits
  // could be paid out now and again on the next attempt.
  EXPECT_FALSE(Prefs::HasKey("AdNetworkOfferWallValue"));
  MakeServicesFail("");
  AdsManager::ShowAdNetworkOfferWall();
  Answer("OfferWall", "close");
  RunSeconds(5);
  EXPECT_EQ(Prefs::GetInt("AdNetworkOfferWallValue"), 250);
  EXPECT_EQ(Prefs::GetInt("OfferAccount_Balance"), 0);
}

TEST_F(AdsTest, TheSecondNetworksOfferWallPaysAtOnce) {
  Configure("Android_OfferwallFromOfferNetwork = 0");
  StartAds();
  AdsManager::ShowAdNetworkOfferWall();
  Scene::Find("OfferWall")->SendRequired("Report", std::string("150"));
  // Checked before the wall is closed: the reported credits are booked straight from the report,
  // with no balance to spend first.
  EXPECT_EQ(Prefs::GetInt("AdNetworkOfferWallValue"), 150);
  Answer("OfferWall", "close");
  EXPECT_FALSE(AdsManager::IsFullScreenAdVisible());
}

TEST_F(AdsTest, TestModeShortensTheWaitsAndSparesNoBuyer) {
  Configure("Ads_testMode = 1\nAds_testOnlyAdNetwork = 1");
  // The cool-down is stamped as starting now and a purchase is logged, yet a full-screen ad is
  // allowed without any wait. The rewarded interstitial stays barred.
  Prefs::SetString("RewardedVideoLastTime", DateTime::Now().ToString());
  Player::inAppPurchasesLog.push_back("anything");
  StartAds();
  EXPECT_TRUE(AdsManager::CanShowFullScreenAd());
  EXPECT_FALSE(AdsManager::CanShowRewardedInterstitialAd());
  Watch(normal, kToTheEnd);
  EXPECT_EQ(results, std::vector({true}));
  LetPass(60);
  EXPECT_TRUE(AdsManager::CanShowRewardedVideo(normal));
}

TEST_F(AdsTest, InTheEditorAVideoCountsAsWatchedAtOnce) {
  Platform::editor = true;
  // The steps of StartAds without an answer to the consent question. A tenth of a second then
  // suffices for a paid video.
  MUI_data::Init();
  Templates::Spawn("store/AdsManager");
  RunFrames(2);
  Watch(normal, 0.1f);
  EXPECT_EQ(results, std::vector({true}));
}

TEST_F(AdsTest, TheCountdownLeadsToAnAdThatPays) {
  StartAds();
  LetPass(120);
  // The flag must be up before the arrival, which starts the countdown and hides the ingame UI.
  // The 9.5 seconds cover both countdown and ad; 1000 gold plus the reward of 100 makes 1100.
  ShowRewardedInterstitialAd::show = true;
  Arrive(kMaracaibo, {kKetch});
  EXPECT_FALSE(IngameUI::IsVisible());
  RunSeconds(9.5f);
  Answer("RewardedInterstitial", "close");
  EXPECT_EQ(Player::GetGold(), 1100);
  EXPECT_TRUE(IsOnScreen("100 gold is yours"));
}

TEST_F(AdsTest, SkippingTheCountdownHalvesTheWait) {
  StartAds();
  LetPass(120);
  // The wait starts afresh at the skip, although an ad was already due: barred after 119 seconds,
  // allowed after 120.
  AdsManager::OnSkipShowRewardedInterstitialAd();
  LetPass(119);
  EXPECT_FALSE(AdsManager::CanShowFullScreenAd());
  LetPass(1);
  EXPECT_TRUE(AdsManager::CanShowFullScreenAd());
}

TEST_F(AdsTest, TheRewardWindowAnswersOnceAndAsksBeforeAVideo) {
  StartAds();
  const auto press = [](const char* button) { AdsManager::instance->object->SendRequired(button); };
  AdsManager::ShowQuestionMessage("Sure?", [this](bool yes) { results.push_back(yes); });
  press("OnRewardWindowYes");
  // The first button uses up the callback, so closing the window afterwards must not add a second
  // answer.
  press("OnRewardWindowClose");
  EXPECT_EQ(results, std::vector({true}));

  std::vector<bool> covered;
  AdsManager::instance->onShowFullScreenEvent.push_back([&](bool visible) { covered.push_back(visible); });
  const auto offer = [this] {
    AdsManager::ShowRewardedVideoWithConfirmMessage("Watch?", normal, 0, 0,
                                                    [this](bool completed, auto...) { results.push_back(completed); });
  };
  offer();
  // Declining reports false and shows no ad, so covered gets its one pair of true and false from
  // the second offer alone.
  press("OnRewardWindowNo");
  offer();
  press("OnRewardWindowYes");
  RunSeconds(kToTheEnd);
  Answer("Rewarded", "close");
  // The listener refers to the local vector covered and has to go before that vector does.
  AdsManager::instance->onShowFullScreenEvent.clear();
  EXPECT_EQ(results, std::vector({true, false, true}));
  EXPECT_EQ(covered, std::vector({true, false}));
}

}  // namespace
