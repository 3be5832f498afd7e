#include "ui/widgets/MUI_Fade.h"

#include "engine/render/Graphics.h"
#include "engine/render/Screen.h"
#include "frame/time/TimeManager.h"
#include "store/ads/AdsManager.h"

COMPONENT(MUI_Fade);

namespace {

/// Long enough for a new scene to settle unseen.
constexpr int kBlackFramesBeforeIn = 15;
constexpr int kBlackFramesAfterOut = 2;
/// As parts of the screen.
constexpr float kCaptionSize = 0.05f;
constexpr float kCaptionMargin = 0.1f;
constexpr float kCaptionFoot = 0.02f;  // Keeps descenders off the edge.

}  // namespace

void MUI_Fade::Out(float seconds) {
  picture.reset();
  Begin(seconds, false);
}

void MUI_Fade::In(float seconds) { Begin(seconds, true).black = kBlackFramesBeforeIn; }

bool MUI_Fade::IsFading() { return instance && (instance->fade || instance->black > 0); }

bool MUI_Fade::IsCovering() { return IsFading() && (instance->black > 0 || !instance->fadeIn); }

MUI_Fade& MUI_Fade::Begin(float seconds, bool fadeIn) {
  TimeManager::Resume();
  if (!instance) {
    instance = Object::Create("MUI_Fade")->Add<MUI_Fade>();
    instance->object->KeepAcrossScenes();
  }
  instance->fade = true;
  instance->fadeIn = fadeIn;
  instance->StartTime = Time::Now();
  instance->duration = seconds;
  return *instance;
}

void MUI_Fade::LateUpdate() {
  showsCaption = black > 0 || (fade && !fadeIn);
  if (black > 0) {
    --black;
    alpha = 1;
    StartTime = Time::Now();
  } else if (fade) {
    const float done = duration > 0 ? Clamp01((Time::Now() - StartTime) / duration) : 1;
    alpha = fadeIn ? 1 - done : done;
    fade = done < 1;
    if (!fade && !fadeIn) black = kBlackFramesAfterOut;
  } else {
    alpha = 0;
    // After a fade out, the next scene still needs it.
    if (fadeIn) picture.reset();
  }
}

void MUI_Fade::OnOverlay() {
  // An ad comes between two scenes, and the fade waits behind it.
  if (AdsManager::IsFullScreenAdVisible()) return;
  const Vec2 screen = Screen::Size();
  if (alpha > 0) Graphics::DrawRect({0, 0, screen.x, screen.y}, WithAlpha(picture ? kWhite : kBlack, alpha), picture);
  if (!showsCaption || text.empty()) return;
  const Vec2 margin = screen * kCaptionMargin;
  const TextStyle style{.size = std::floor(screen.y * kCaptionSize), .anchor = TextAnchor::bottom, .font = font};
  Graphics::DrawText({margin.x, screen.y * kCaptionFoot, screen.x - 2 * margin.x, margin.y}, text, style);
}
