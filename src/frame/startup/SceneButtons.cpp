/*
 * These buttons leave the current scene or end the game. A click on one of the fading kind starts
 * a coroutine that darkens the screen, waits while the fade runs and then loads; `busy` turns away
 * further clicks during that wait. The trip button also puts a hint on the fade and may place an
 * ad just before the load.
 */
#include "frame/startup/SceneButtons.h"

#include "frame/startup/LoadingLevel.h"
#include "state/Player.h"
#include "ui/hints/ShowHint.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/map/ArrivalAd.h"

COMPONENT(MUI_click_LoadScene, FIELDS(sceneName), MESSAGES(Click));
COMPONENT(MUI_click_LoadScene_Fade, FIELDS(sceneName, fadeTime), MESSAGES(Click));
COMPONENT(MUI_click_LoadScene_Progress_Fade, FIELDS(sceneName, fadeTime, async, showLoadingText), MESSAGES(Click));
COMPONENT(MUI_click_ApplicationQuit, MESSAGES(Click));

namespace {

/// A finished fade uncovers the screen, so the load must begin just before its end.
constexpr float kLoadLeadSeconds = 0.01f;

}  // namespace

void MUI_click_LoadScene::Click() {
  if (!sceneName.empty()) Scene::Load(sceneName);
}

void MUI_click_LoadScene_Fade::Click() {
  if (!busy) StartTask(FadeAndLoad());
}

Task MUI_click_LoadScene_Fade::FadeAndLoad() {
  busy = true;
  MUI_Fade::Out(fadeTime);
  co_await Seconds(fadeTime);
  busy = false;
  Scene::Load(sceneName);
}

void MUI_click_LoadScene_Progress_Fade::Click() {
  if (!busy) StartTask(FadeAndLoad());
}

Task MUI_click_LoadScene_Progress_Fade::FadeAndLoad() {
  busy = true;
  MUI_Fade::Out(fadeTime);
  if (showLoadingText) MUI_Fade::text = ShowHint::GetHintText(MUI_Fade::hint);
  // With the default `fadeTime` of 1 this waits 0.99 seconds, so the screen is still covered when
  // the load begins.
  co_await Seconds(fadeTime - kLoadLeadSeconds);
  busy = false;
  if (Player::canShowAdsInCurrentTrip) PlaceArrivalAd(true);
  // Only the asynchronous load goes through `LoadingLevel`; the other asks the engine directly.
  async ? LoadingLevel::LoadLevel(sceneName, true) : Scene::Load(sceneName);
}

void MUI_click_ApplicationQuit::Click() { App::Quit(); }
