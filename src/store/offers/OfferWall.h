#pragma once

#include "store/offers/OfferWallItem.h"

class CheckAppInstalled;

/// The game's own offers, read from the "OfferWall_" lines of the configuration once its download has reached the
/// server. A check cycle reads them and finds out which have been earned; following an offer's link starts another.
class OfferWall : public Component {
public:
  static inline Ref<OfferWall> instance;

  bool IsOpenButtonVisible() const;
  bool IsInitializationFinished() const { return appInstalledCheckFinished; }
  const std::vector<OfferPtr>& GetOfferItems() const { return offerItems; }

  /// Those that this build and device can take up.
  static std::vector<OfferPtr> ReadOffersFromConfig();
  /// Opens the link, and calls back when the check cycle that follows is complete.
  Task InstallApp(OfferPtr offer, std::function<void()> callbackRefresh);
  void GiveAppReward(OfferWallItem& offer);
  static Task DownloadIconTexture(OfferPtr offer);
  void LanguageChanged();

private:
  void OnCreated() override;
  void Update() override;

  Task StartCheckOfferInstalledRewarded();
  void OnCheckAppInstalledResult(const CheckAppInstalled& check) const;
  OfferWallItem* GetOfferByID(const std::string& id) const;
  bool AreAllInstallCheckReceived() const;
  bool IsAnyNotRewardedOffer() const;

  static bool IsAppRewardGiven(const OfferWallItem& offer);
  static bool IsWWWOfferClicked(const std::string& id);
  static void SetWWWOfferClicked(const std::string& id);

  /// Every icon asked for in this run, by its file name in lower case; empty where the download failed.
  static inline std::map<std::string, std::shared_ptr<Texture>> textureCache;

  std::vector<OfferPtr> offerItems;
  bool openButtonIsVisible = false;
  bool appInstalledCheckStarted = false;
  bool appInstalledCheckFinished = false;
  std::function<void()> callbackAfterRefresh;
};

/// Asks the device about one app, answers, and is gone.
class CheckAppInstalled : public Component {
public:
  std::string bundleID;
  std::string customParam;
  bool isInstalled = false;
  std::function<void(const CheckAppInstalled&)> resultCallback;

private:
  void Start() override;
};

/// Shows its button while an offer can still be earned.
class OfferWall_OpenButton : public Component {
public:
  Ref<Object> button;

private:
  void OnCreated() override { button->SetActive(false); }
  void Update() override { button->SetActive(OfferWall::instance && OfferWall::instance->IsOpenButtonVisible()); }
};
