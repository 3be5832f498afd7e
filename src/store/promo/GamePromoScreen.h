#pragma once

#include "store/promo/GamesPromoConfig.h"

/// The page of one of the other games: its description, its links, and its screenshots in turn.
class GamePromoScreen : public Component {
public:
  static constexpr float screenshotShowTime = 4;

  Ref<Text> title, description;
  Ref<Renderer> screenshotTex;
  Ref<Object> screenshotFrame;
  Ref<Object> buttonInstall, buttonLink;

  /// Before the screen is shown.
  void Init(const GamesPromoConfig::GameInfo& game) { gameInfo = game; }
  void OnInstall() const;
  void OnLink() const;
  void OnNextScreenshot() { nextScreenshotTime = 0; }

private:
  void OnEnabled() override;
  Task ShowScreenshots();

  std::optional<GamesPromoConfig::GameInfo> gameInfo;
  double nextScreenshotTime = 0;
};
