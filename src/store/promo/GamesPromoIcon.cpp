/*
 * Rotates a menu button through the icons of other games and a face of its own, marking the
 * current one on a row of dots. Update retries Initialize until GamesPromoConfig has a list.
 * Initialize then collects the icons, makes the dots and shows a face, in that order, because
 * ShowFace indexes both collections. From then on Update moves to the next face when the time of
 * the current one is up.
 */
#include "store/promo/GamesPromoIcon.h"

#include "engine/render/Text.h"
#include "net/web/TextureWWWDownloader.h"
#include "store/ListRows.h"
#include "ui/UI.h"

COMPONENT(GamesPromoIcon, FIELDS(bkgNormal, bkgNewGame, textNewGame, iconGame, objectsUnderIcon, point0, point1,
                                 pointMaterialNormal, pointMaterialSelected, pointMaterialNewGame));

void GamesPromoIcon::OnCreated() {
  for (Object* part : {bkgNormal, bkgNewGame, point0, point1}) part->SetActive(false);
  for (Object* part : objectsUnderIcon) part->SetActive(false);
  iconGame->Enable(false);
}

void GamesPromoIcon::Update() {
  if (initializing) return Initialize();
  if (iconFiles.empty() || Time::Now() - currentIconShowTime <= showIconTime) return;
  // With two icons the faces run -1, 0, 1, -1. If the next icon is not loaded, ShowFace leaves
  // index and time alone, so the following frame tries again.
  ShowFace(currentIconIndex + 1 < std::ssize(iconFiles) ? currentIconIndex + 1 : kOwnFace);
}

void GamesPromoIcon::Initialize() {
  const std::vector<GamesPromoConfig::GameInfo>* games = GamesPromoConfig::GetGames();
  initializing = !games;
  if (!games || games->empty()) return;
  ListGames(*games);
  MakePoints();
  ShowFace(kOwnFace);
  // ListGames keeps a game that has an openLink, so index 0 is this first game. The own face shown
  // just before stays if its icon is not ready.
  if (!games->front().openLink.empty()) ShowFace(0);
}

void GamesPromoIcon::ListGames(const std::vector<GamesPromoConfig::GameInfo>& all) {
  for (const GamesPromoConfig::GameInfo& game : all) {
    TextureWWWDownloader::GetTexture(game.iconFile, GamesPromoConfig::resourcesFolder);
    if (!game.newLabel.empty()) {
      UI::SetText(textNewGame, game.newLabel);
      // A label claims the highlight for the own face, whether it comes before or after the game
      // whose ID matches.
      newGameIndex = kOwnFace;
    }
    if (game.installLink.empty() && game.openLink.empty()) continue;
    // The index counts kept icons, not games: if the first game has no link and the second is the
    // new one, it is 0.
    if (newGameIndex != kOwnFace && game.ID == GamesPromoConfig::GetNewGameID()) newGameIndex = int(iconFiles.size());
    iconFiles.push_back(game.iconFile);
  }
  bkgNormal->SetActive(!newGameIndex);
  bkgNewGame->SetActive(newGameIndex.has_value());
}

void GamesPromoIcon::MakePoints() {
  const int count = std::min(int(iconFiles.size()) + 1, maxPoints);
  const float spacing = point0->LocalPosition().x - point1->LocalPosition().x;
  for (int i = 0; i < count; ++i) {
    Object* point = point0->Clone(point0->Parent());
    // Centres the row: four dots lie at -1.5, -0.5, 0.5 and 1.5 spacings from point1.
    point->SetLocalPosition(point1->LocalPosition() + Vec3(spacing * (i - (count - 1) / 2.0f), 0, 0));
    point->SetActive(true);
    points.push_back(point->Get<Renderer>());
  }
}

/// Does nothing while the game's icon is still on its way.
void GamesPromoIcon::ShowFace(int idx) {
  std::shared_ptr<Texture> picture;
  if (idx != kOwnFace) {
    const auto icon = TextureWWWDownloader::GetTexture(iconFiles[size_t(idx)], GamesPromoConfig::resourcesFolder);
    if (!icon->done) return;
    picture = icon->texture;
  }
  currentIconIndex = idx;
  currentIconShowTime = Time::Now();
  ListRows::ShowPicture(*iconGame, picture);
  for (Object* part : objectsUnderIcon) part->SetActive(!picture);

  for (Renderer* point : points) point->SetMaterial(pointMaterialNormal);
  // Dot 0 belongs to the own face (-1). With seven dots, icon 5 and those after it share the last
  // one.
  points[std::min(size_t(idx + 1), points.size() - 1)]->SetMaterial(idx == newGameIndex ? pointMaterialNewGame
                                                                                        : pointMaterialSelected);
}
