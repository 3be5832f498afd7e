/*
 * Fills a page from the game given to Init and turns its screenshots over in an endless task. Init
 * must come before the screen is enabled, and the buttons and the frame appear only where the game
 * has something for them.
 */
#include "store/promo/GamePromoScreen.h"

#include "engine/render/Text.h"
#include "frame/platform/Platform.h"
#include "net/web/TextureWWWDownloader.h"
#include "store/ListRows.h"
#include "ui/UI.h"

COMPONENT(GamePromoScreen, FIELDS(title, description, screenshotTex, screenshotFrame, buttonInstall, buttonLink),
          MESSAGES(OnInstall, OnLink, OnNextScreenshot));

void GamePromoScreen::OnEnabled() {
  if (!gameInfo) return Log::Error("GamePromoScreen - no gameInfo");
  UI::SetText(title, gameInfo->title);
  UI::SetText(description, gameInfo->descr);
  UI::ContentsChanged(description->object);
  buttonInstall->SetActive(!gameInfo->installLink.empty());
  buttonLink->SetActive(!gameInfo->openLink.empty());
  screenshotFrame->SetActive(!gameInfo->screensFiles.empty());
  screenshotTex->Enable(false);
  // The loop takes a remainder by the number of files, so it must not start with none.
  if (!gameInfo->screensFiles.empty()) StartTask(ShowScreenshots());
}

Task GamePromoScreen::ShowScreenshots() {
  std::vector<std::shared_ptr<const TextureWWWDownloader::DownloadedTexture>> screenshots;
  for (const std::string& file : gameInfo->screensFiles) screenshots.push_back(TextureWWWDownloader::GetTexture(file));
  for (size_t index = 0;; index = (index + 1) % screenshots.size()) {
    while (!screenshots[index]->done) co_await NextFrame();
    ListRows::ShowPicture(*screenshotTex, screenshots[index]->texture);
    // OnNextScreenshot sets this time to 0, which ends the wait below on the next frame; otherwise
    // a picture shown at 10 stays until after 14.
    nextScreenshotTime = Time::Now() + screenshotShowTime;
    while (Time::Now() <= nextScreenshotTime) co_await NextFrame();
  }
}

void GamePromoScreen::OnInstall() const { Platform::OpenUrl(gameInfo->installLink); }

void GamePromoScreen::OnLink() const { Platform::OpenUrl(gameInfo->openLink); }
