#include "frame/time/GamePause.h"

#include <utility>

#include "match/MultiplayerGame.h"
#include "state/Player.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(GamePause, MESSAGES(PauseOn, PauseOff));
COMPONENT(PauseWindow);

void GamePause::PauseOn() {
  if (!MultiplayerGame::instance && !MUI_Fade::IsFading()) Time::SetScale(0);
}

void GamePause::PauseOff() {
  if (!MultiplayerGame::instance) Time::SetScale(1);
}

void GamePause::OnDestroyed() { PauseOff(); }

void PauseWindow::OnEnabled() {
  if (MultiplayerGame::instance || Player::IsInBaseOrTown()) return;
  pauseAfterFade = true;
  PauseOnceFadeIsOver();
}

void PauseWindow::Update() { PauseOnceFadeIsOver(); }

void PauseWindow::OnDisabled() {
  pauseAfterFade = false;
  if (!MultiplayerGame::instance && prevTimeScale >= 0) Time::SetScale(std::exchange(prevTimeScale, -1));
}

void PauseWindow::PauseOnceFadeIsOver() {
  if (!pauseAfterFade || MUI_Fade::IsFading()) return;
  pauseAfterFade = false;
  prevTimeScale = Time::Scale();
  Time::SetScale(0);
}
