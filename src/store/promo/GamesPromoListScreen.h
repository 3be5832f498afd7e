#pragma once

#include "store/promo/GamesPromoConfig.h"

class CloudSave_Checkbox;
class GamePromoScreen;

/// The row of one game.
class GamesPromoItem : public Component {
public:
  Ref<Object> bkgNormal, bkgNewGame, newLabel;
  Ref<Renderer> icon;
  Ref<Text> title, info;
  Ref<Object> buttonMore, buttonLink, buttonInstall;

  void Show(const GamesPromoConfig::GameInfo& game, int index) const;
};

/// The list of the other games, with the box that signs up for the newsletter.
class GamesPromoListScreen : public Component {
public:
  Ref<Object> scroller;  ///< The parent of the rows.
  Ref<Object> initializingInfo;
  Ref<Object> itemPrefab, itemPrefabNextPos;
  Ref<CloudSave_Checkbox> newsletterCheckbox;
  Ref<Object> newsletterCheckboxDisabled;
  Ref<GamePromoScreen> gameScreen;

  void OnClickMoreInfo(int gameIdx);
  void OnClickLink(int gameIdx);
  void OnClickInstall(int gameIdx);
  void OnChangedSignToNewsletterCheckbox(bool value);

private:
  void OnEnabled() override;
  void Update() override;
  void ShowGames() const;
  Task ShowMoreInfo(GamesPromoConfig::GameInfo game);

  std::vector<Ref<GamesPromoItem>> rows;
};
