/*
 * Two ways to hold the game still, both by owning a `Time::Hold` for as long as the pause lasts.
 * Both give way to a running fade and leave a match alone. They differ afterwards: the window
 * takes its hold again once the fade is over, while the button's pause has to be asked for anew.
 */
#include "frame/time/GamePause.h"

#include "frame/time/TimeManager.h"
#include "match/MultiplayerGame.h"
#include "state/Player.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(GamePause, MESSAGES(PauseOn, PauseOff));
COMPONENT(PauseWindow);

void GamePause::PauseOn() {
  if (!MultiplayerGame::instance && !MUI_Fade::IsFading()) hold.emplace();
}

void GamePause::PauseOff() {
  hold.reset();
  // This also ends the player's own pause or fast speed, not just the hold. The same happens when
  // the object is destroyed.
  TimeManager::ReturnToNormalSpeed();
}

void GamePause::Update() {
  if (MUI_Fade::IsFading()) hold.reset();
}

void GamePause::OnDestroyed() { PauseOff(); }

void PauseWindow::OnEnabled() {
  // Decided once per opening; `Update` then relies on it for as long as the window stays open.
  holdsGame = !MultiplayerGame::instance && !Player::IsInBaseOrTown();
  HoldUnlessFading();
}

void PauseWindow::Update() { HoldUnlessFading(); }

void PauseWindow::OnDisabled() { hold.reset(); }

void PauseWindow::HoldUnlessFading() {
  // A fade runs in game time: held, it would leave the screen dark.
  if (MUI_Fade::IsFading()) {
    hold.reset();
  } else if (holdsGame && !hold) {
    hold.emplace();
  }
}
