/*
 * Draws a black rectangle over the screen, with an opacity worked out anew from the time since the
 * fade began.
 */
#include "frame/components/FadeInOut.h"

#include "engine/render/Graphics.h"
#include "engine/render/Screen.h"

COMPONENT(FadeInOut, MESSAGES(FadeOut, FadeIn, SetFadeConstVal));

void FadeInOut::FadeOut(float dur) {
  StartTime = Time::Now();
  duration = dur;
  isActive = true;
  fadeIn = false;
  // Clears a held progress, so `SetFadeConstVal` has to be called after the fade is started.
  constVal = -1;
}

void FadeInOut::FadeIn(float dur) {
  FadeOut(dur);
  fadeIn = true;
}

float FadeInOut::Opacity() const {
  const float elapsed = Time::Now() - StartTime;
  if (!isActive || elapsed > duration) return 0;
  // Half a second into a fade of 2 gives 0.25: opacity 0.25 going out, 0.75 coming in. A zero
  // duration counts as complete, which avoids dividing by it.
  const float progress = constVal >= 0 ? constVal : duration > 0 ? elapsed / duration : 1;
  return Clamp01(fadeIn ? 1 - progress : progress);
}

void FadeInOut::OnOverlay() {
  const float opacity = Opacity();
  if (opacity > 0) Graphics::DrawRect({0, 0, Screen::Size().x, Screen::Size().y}, WithAlpha(kBlack, opacity));
}
