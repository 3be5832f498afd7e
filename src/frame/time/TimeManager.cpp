/*
 * This turns the speed and pause buttons, and their keys, into the game's chosen time scale, and
 * measures the frame rate to decide whether x5 can be kept. The chosen scale is the player's wish
 * and is 0 during his own pause; holds are a separate matter, and the buttons do nothing while one
 * lasts. `Update` compares the chosen scale with the one last shown and redraws the buttons on a
 * difference, so a change made through the static methods shows up too.
 */
#include "frame/time/TimeManager.h"

#include "engine/render/Renderer.h"
#include "frame/platform/Platform.h"
#include "match/MultiplayerGame.h"
#include "sea/command/ShipControl.h"
#include "state/Player.h"
#include "ui/conditions/ShowGameCondition.h"
#include "ui/hints/Message.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/openworld/OpenWorld.h"

COMPONENT(TimeManager, FIELDS(x1, x2, pauseOn, pauseOff, speedButton, pauseButton, updateGameConditions),
          MESSAGES(ChangeTime, Pause, UpdateMaterial));

namespace {

constexpr float kMatchDoubleSpeed = 2;
constexpr float kNoticeRealSeconds = 3;

// The score of slow seconds.
constexpr int kMaxSlowScore = 10;
constexpr int kStrugglingScore = 5;
constexpr int kGoodSecondBonus = 2;

/// By the player, rather than held by a window.
bool IsPaused() { return Time::ChosenScale() == 0; }

void ShowSpeedNotice(float speed) {
  // The fallback speed keeps the name that the player asked for.
  if (speed == TimeManager::x5speed_lowfps) speed = TimeManager::x5speed;
  if (speed != 1 && speed != TimeManager::x3speed && speed != TimeManager::x5speed) return;
  // The time is multiplied by the speed because the message is counted in game time: at x3, 9 game
  // seconds pass in 3 real ones.
  Message::Show(Trl::GetFormat("tTimeX", Str::FromFloat(speed)), kNoticeRealSeconds * speed);
}

void SetSpeed(float speed) {
  Time::SetScale(speed);
  ShowSpeedNotice(speed);
}

}  // namespace

void TimeManager::Start() {
  if (MultiplayerGame::instance) {
    if (MultiplayerGame::instance->gameConfig.speed2x) Time::SetScale(kMatchDoubleSpeed);
    // A match has its speed set once here and needs neither the buttons nor the frame count.
    object->Destroy();
    return;
  }
  ReturnToNormalSpeed();
  UpdateMaterial();
}

void TimeManager::Update() {
  if (MultiplayerGame::instance) return;
  if (Player::IsInBaseOrTown()) {
    object->Destroy();
    return;
  }
  WatchFrameRate();
  // Only x5 is checked here. Once lowered to x4 the speed stays there, even if the frame rate
  // recovers, until the player chooses a speed again.
  if (Time::ChosenScale() == x5speed) Time::SetScale(OpenWorldSpeed());
  if (KeyboardShortcuts::GetKeyDown(KbdShortcut::SetGameSpeed)) ChangeTime();
  if (KeyboardShortcuts::GetKeyDown(KbdShortcut::Pause)) Pause();
  if (shownScale != Time::ChosenScale()) UpdateMaterial();
}

void TimeManager::WatchFrameRate() {
  // A standstill, whether by pause or hold, discards the unfinished second, so that its frames are
  // not judged.
  if (Time::Scale() == 0) {
    timeSum = 0;
    framesCnt = 0;
    return;
  }
  timeSum += Time::RealDelta();
  ++framesCnt;
  if (timeSum < 1) return;
  // A slow second adds 1 and a good one takes off 2. From 0, five slow seconds in a row reach the
  // limit of 5 and x5 is refused; from the top score of 10, three good ones lead over 8 and 6 to
  // 4, and it is allowed again.
  lowFPSframesNow = Clamp(lowFPSframesNow + (framesCnt > lowFPSlimit ? -kGoodSecondBonus : 1), 0, kMaxSlowScore);
  // Subtracting, rather than clearing, carries the excess over: a sum of 1.02 leaves 0.02 for the
  // next second.
  timeSum -= 1;
  framesCnt = 0;
}

float TimeManager::OpenWorldSpeed() const {
  if (lowFPSframesNow < kStrugglingScore) return x5speed;
  Log::Info("TimeManager low fps -> timeScale lowered");
  return x5speed_lowfps;
}

void TimeManager::ChangeTime() {
  if (Time::IsHeld()) return;
  if (IsPaused()) SetSpeed(timeScaleBeforePause);
  if (Time::ChosenScale() != 1) {
    SetSpeed(1);
  } else {
    SetSpeed(OpenWorld::Active() ? OpenWorldSpeed() : x3speed);
  }
}

void TimeManager::Pause() {
  if (Time::IsHeld()) return;
  if (IsPaused()) {
    SetSpeed(timeScaleBeforePause);
  } else {
    // A fade runs in game time: paused, it would leave the screen dark.
    if (MUI_Fade::IsFading()) return;
    // Must be read before the scale becomes 0, since both the resumed speed and the speed button's
    // look depend on it.
    timeScaleBeforePause = Time::ChosenScale();
    Time::SetScale(0);
    Message::Hide();  // It tells of the pause by itself.
  }
}

void TimeManager::UpdateMaterial() {
  shownScale = Time::ChosenScale();
  // During a pause the button keeps showing the speed that the game will return to.
  const float speed = IsPaused() ? timeScaleBeforePause : Time::ChosenScale();
  speedButton->SetMaterial(speed > 1 ? x2 : x1);
  if (pauseButton) pauseButton->SetMaterial(IsPaused() ? pauseOn : pauseOff);
  for (const auto& condition : updateGameConditions) {
    if (condition) condition->UpdateShow(false);
  }
  if (ShipControl::instance) ShipControl::instance->UpdateSailsUIPos();
}

void TimeManager::ReturnToNormalSpeed() {
  // In a match this does nothing, so a doubled speed survives every caller.
  if (!MultiplayerGame::instance) Time::SetScale(1);
}

void TimeManager::Resume() {
  // A game that is running at x3 or x5 is left as it is; a paused one resumes at normal speed, not
  // at the speed it had before.
  if (IsPaused()) ReturnToNormalSpeed();
}

void TimeManager::OnFocusChanged(bool hasFocus) {
  Log::Info("TimeManager: OnApplicationFocus hasFocus={}", hasFocus ? "True" : "False");
  if (!Platform::google_4_PC() && !Platform::google_ChromeOS()) return;
  // Only on these two platforms does losing the focus stop the game. It does so through a hold, so
  // the player's chosen speed is still there when the window is back.
  if (hasFocus) {
    focusHold.reset();
  } else {
    focusHold.emplace();
  }
}

void TimeManager::OnPauseChanged(bool pauseStatus) {
  Log::Info("TimeManager: OnApplicationPause pauseStatus={}", pauseStatus ? "True" : "False");
}
