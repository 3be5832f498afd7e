/*
 * Passes the given days, fades out for a second and loads the sea scene; the hidden close button
 * keeps a second press from starting another wait.
 */
#include "harbour/port/Ship_UI_SkipDay.h"

#include "state/Player.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(Ship_UI_SkipDay, FIELDS(closeButton), MESSAGES(Skip));

namespace {

constexpr float kFadeSeconds = 1;

}  // namespace

void Ship_UI_SkipDay::Skip(int i) {
  if (closeButton->IsActiveSelf()) StartTask(SkipYielded(i));
}

Task Ship_UI_SkipDay::SkipYielded(int days) {
  closeButton->SetActive(false);
  Player::AddDays(days);
  Player::CatchUpWithNews();
  MUI_Fade::Out(kFadeSeconds);
  co_await Seconds(kFadeSeconds);
  Scene::Load("sea");
}
