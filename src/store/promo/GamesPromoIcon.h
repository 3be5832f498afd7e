#pragma once

#include "store/promo/GamesPromoConfig.h"

/// The main menu's button for the other games. It shows their icons in turn, then a face of its own, over a row of
/// page dots; until the list has arrived it shows nothing.
class GamesPromoIcon : public Component {
public:
  static constexpr int maxPoints = 7;
  static constexpr float showIconTime = 3;

  Ref<Object> bkgNormal, bkgNewGame;
  Ref<Text> textNewGame;
  Ref<Renderer> iconGame;
  std::vector<Ref<Object>> objectsUnderIcon;  ///< Its own face.
  Ref<Object> point0, point1;                 ///< Template dots, one spacing apart. The row is centred on the second.
  std::shared_ptr<Material> pointMaterialNormal, pointMaterialSelected, pointMaterialNewGame;

private:
  static constexpr int kOwnFace = -1;

  void OnCreated() override;
  void Update() override;
  void Initialize();
  void ListGames(const std::vector<GamesPromoConfig::GameInfo>& all);
  void MakePoints();
  void ShowFace(int idx);

  bool initializing = true;
  int currentIconIndex = kOwnFace;
  double currentIconShowTime = 0;
  std::vector<std::string> iconFiles;
  std::vector<Ref<Renderer>> points;
  std::optional<int> newGameIndex;  ///< The face whose dot stands out.
};
