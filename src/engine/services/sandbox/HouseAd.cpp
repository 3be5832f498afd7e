/*
 * Loads and shows the house ads and passes what happens on the ad's screen to the game. `HouseAd`
 * opens a `ServiceScreen` and listens to its words; `HouseAdPlayer`, on that screen, runs the
 * clock and sends "finished", which comes back through `OnReport` as the reward.
 */
#include "engine/services/sandbox/HouseAd.h"

#include "engine/render/Renderer.h"
#include "engine/services/sandbox/AdConsent.h"
#include "engine/services/sandbox/SandboxServices.h"
#include "engine/services/sandbox/ServiceScreen.h"

COMPONENT(HouseAdPlayer, FIELDS(adverts, seconds, progress, whilePlaying, afterPlaying));

namespace {

void Raise(const std::function<void()>& event) {
  if (event) event();
}

}  // namespace

void HouseAd::Load(AdKind kind, const std::string& unitId, std::function<void(std::shared_ptr<HouseAd>)> loaded) {
  const bool fails = unitId.empty() || SandboxServices::Fails("load", unitId);
  SandboxServices::Later([=] { loaded(fails ? nullptr : std::make_shared<HouseAd>(kind, unitId)); });
}

bool HouseAd::CanShow() const { return !spent && !screen && AdConsent::CanRequestAds(); }

void HouseAd::Show() {
  // Has to be worked out before `spent` changes, since `CanShow` reads it. A failed show uses up a
  // full-screen ad as well.
  const bool fails = !CanShow() || SandboxServices::Fails("show", unitId);
  spent = kind != AdKind::Banner;
  if (fails) return Raise(onShowFailed);
  screen = &ServiceScreen::Open(EnumName(kind), [self = Ref<HouseAd>(this)](const std::string& word) {
    if (self) self->OnReport(word);
  });
  Raise(onOpened);
}

void HouseAd::Hide() {
  if (screen) screen->object->Destroy();
  screen = nullptr;
}

void HouseAd::OnReport(const std::string& word) {
  // "finished" leaves the screen open; another word counts as the close.
  if (word == "finished") return Raise(onRewardEarned);
  Raise(onClosed);
}

void HouseAdPlayer::OnCreated() {
  // The counter is shared by all players, so three adverts come as 0, 1, 2, 0. The list must not
  // be empty, as its size is the divisor.
  const size_t chosen = nextAdvert++ % adverts.size();
  for (size_t i = 0; i < adverts.size(); ++i) adverts[i]->SetActive(i == chosen);
  afterPlaying->SetActive(false);
}

void HouseAdPlayer::Update() {
  // Real time, so the ad also runs while its screen holds the game's clock.
  played += Time::RealDelta();
  progress->OwnMaterial()->SetFloat("_progress", Clamp01(played / seconds));
  if (played < seconds) return;
  // Stops further updates, so that "finished" is sent once.
  Enable(false);
  whilePlaying->SetActive(false);
  afterPlaying->SetActive(true);
  object->SendRequired("Report", std::string("finished"));
}
