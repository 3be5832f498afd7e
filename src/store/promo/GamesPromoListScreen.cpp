/*
 * Shows the promoted games as rows and handles the clicks on them, along with a newsletter
 * checkbox. Update waits for the list and its icons, then builds the rows once, in list order. Row
 * number and game index are therefore the same, and ShowGames and the click handlers look games up
 * by that index through GameAt. A click leads to the detail screen or to a web address.
 */
#include "store/promo/GamesPromoListScreen.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "frame/platform/Platform.h"
#include "net/web/TextureWWWDownloader.h"
#include "store/ListRows.h"
#include "store/promo/GamePromoScreen.h"
#include "ui/UI.h"

COMPONENT(GamesPromoItem,
          FIELDS(bkgNormal, bkgNewGame, newLabel, icon, title, info, buttonMore, buttonLink, buttonInstall));
COMPONENT(GamesPromoListScreen,
          FIELDS(scroller, initializingInfo, itemPrefab, itemPrefabNextPos, newsletterCheckbox,
                 newsletterCheckboxDisabled, gameScreen),
          MESSAGES(OnClickMoreInfo, OnClickLink, OnClickInstall, OnChangedSignToNewsletterCheckbox));

namespace {

using GameInfo = GamesPromoConfig::GameInfo;

constexpr float kScreenshotPatienceSeconds = 1;

auto IconOf(const GameInfo& game) {
  return TextureWWWDownloader::GetTexture(game.iconFile, GamesPromoConfig::resourcesFolder);
}

// Null while there is no list or when the index lies outside it, so callers must check. The
// pointer goes into the config's own list and should not be kept across frames.
const GameInfo* GameAt(int index) {
  const std::vector<GameInfo>* games = GamesPromoConfig::GetGames();
  return games && index >= 0 && index < std::ssize(*games) ? &(*games)[size_t(index)] : nullptr;
}

}  // namespace

void GamesPromoItem::Show(const GameInfo& game, int index) const {
  for (Object* button : {icon->object, buttonMore.get(), buttonLink.get(), buttonInstall.get()})
    button->Send("MUI_SetParam", int(index));
  ListRows::ShowPicture(*icon, IconOf(game)->texture);
  UI::SetText(title, game.title);
  UI::SetText(info, game.info);
  bkgNormal->SetActive(!game.isNew);
  bkgNewGame->SetActive(game.isNew);
  newLabel->SetActive(game.isNew && !game.installLink.empty());
  // A game with both a description and an openLink shows the link button instead of this one;
  // OnClickLink then leads to the description.
  buttonMore->SetActive(!game.descr.empty() && game.openLink.empty());
  buttonLink->SetActive(!game.openLink.empty());
  buttonInstall->SetActive(!game.installLink.empty());
}

void GamesPromoListScreen::OnEnabled() {
  // Undoes the swap made when a player who was not logged in touched the box.
  newsletterCheckbox->object->SetActive(true);
  newsletterCheckbox->SetChecked(CloudSave_UserSession::newsletter_agree);
  newsletterCheckboxDisabled->SetActive(false);
  // The language may have changed since the list was last open.
  ShowGames();
}

void GamesPromoListScreen::ShowGames() const {
  for (size_t i = 0; i < rows.size(); ++i) {
    // Rows beyond the end of the current list keep their old contents.
    if (const GameInfo* game = GameAt(int(i))) rows[i]->Show(*game, int(i));
  }
}

void GamesPromoListScreen::Update() {
  const std::vector<GameInfo>* games = GamesPromoConfig::GetGames();
  // The waiting notice doubles as the flag that the rows are still to be built.
  if (!initializingInfo->IsActiveSelf() || !games) return;
  // Show reads each texture just once, so the rows must wait for finished icons. An empty list
  // passes at once and only hides the notice.
  if (!std::ranges::all_of(*games, [](const GameInfo& game) { return IconOf(game)->done; })) return;
  initializingInfo->SetActive(false);
  for (const GameInfo& game : *games) {
    Object* row = ListRows::Add(*itemPrefab, *itemPrefabNextPos, scroller, int(rows.size()));
    row->name = game.ID;
    rows.emplace_back(&row->Require<GamesPromoItem>());
  }
  ShowGames();
}

void GamesPromoListScreen::OnClickMoreInfo(int gameIdx) {
  // Drops an earlier click that is still waiting for its screenshot, so that it cannot open the
  // detail screen later.
  StopAllTasks();
  if (const GameInfo* game = GameAt(gameIdx)) StartTask(ShowMoreInfo(*game));
}

// Takes the game by value because the task runs over several frames, in which the list may be read
// again. It waits for the first screenshot only, for at most kScreenshotPatienceSeconds, and then
// opens the screen with or without it.
Task GamesPromoListScreen::ShowMoreInfo(GameInfo game) {
  const double deadline = Time::Now() + kScreenshotPatienceSeconds;
  while (!game.screensFiles.empty() && !TextureWWWDownloader::GetTexture(game.screensFiles.front())->done &&
         Time::Now() < deadline) {
    co_await NextFrame();
  }
  gameScreen->Init(game);
  gameScreen->object->SetActive(true);
  object->SetActive(false);
}

void GamesPromoListScreen::OnClickLink(int gameIdx) {
  const GameInfo* game = GameAt(gameIdx);
  // An unknown index also goes this way, and OnClickMoreInfo then opens nothing.
  if (!game || !game->descr.empty()) return OnClickMoreInfo(gameIdx);
  Platform::OpenUrl(game->openLink);
}

void GamesPromoListScreen::OnClickInstall(int gameIdx) {
  if (const GameInfo* game = GameAt(gameIdx)) Platform::OpenUrl(game->installLink);
}

void GamesPromoListScreen::OnChangedSignToNewsletterCheckbox(bool value) {
  if (CloudSave_UserSession::IsLoggedIn()) {
    // The server tells the consent only at the next login, and until then the boxes must show what it has been sent.
    CloudSave_UserSession::newsletter_agree = value;
    return GamesPromoConfig::WWWRequest_SetNewsletterSetting(value);
  }
  // Without a login there is no account to hold the consent, so the tick is taken back and the
  // disabled box takes the place of the live one until the screen is next enabled.
  newsletterCheckbox->SetChecked(false);
  newsletterCheckbox->object->SetActive(false);
  newsletterCheckboxDisabled->SetActive(true);
}
