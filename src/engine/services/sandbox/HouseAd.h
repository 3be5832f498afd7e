#pragma once

#include "engine/Engine.h"

class ServiceScreen;

ENUM(AdKind, Rewarded, Interstitial, RewardedInterstitial, Banner);

/// One loaded ad of our own, standing in for an ad network's. A full-screen ad shows once; a banner is shown and
/// hidden at will.
class HouseAd : public Referable {
public:
  /// Each may be left empty. The reward comes when the ad has played to its end, and so before the close.
  std::function<void()> onOpened, onRewardEarned, onClosed, onShowFailed;

  /// Answers in a later frame, with null when the load failed, as it does without a unit id.
  static void Load(AdKind kind, const std::string& unitId, std::function<void(std::shared_ptr<HouseAd>)> loaded);

  HouseAd(AdKind kind, std::string unitId) : kind(kind), unitId(std::move(unitId)) {}
  ~HouseAd() override { Hide(); }

  bool CanShow() const;
  void Show();
  void Hide();

private:
  void OnReport(const std::string& word);

  AdKind kind;
  std::string unitId;
  bool spent = false;
  Ref<ServiceScreen> screen;
};

/// Plays the ad on a `ServiceScreen`: picks one of the adverts, runs the clock, and reports "finished".
class HouseAdPlayer : public Component {
public:
  std::vector<Ref<Object>> adverts;  ///< Shown in turn, one to an ad.
  float seconds = 5;
  Ref<Renderer> progress;
  Ref<Object> whilePlaying, afterPlaying;

private:
  void OnCreated() override;
  void Update() override;

  static inline size_t nextAdvert = 0;
  float played = 0;
};
