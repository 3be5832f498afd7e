/*
 * Small services shared by the harbour screens: finding the selected ship's papers, changing her
 * crew, showing boxes and offering work in exchange for a video. The box helpers take text that is
 * already translated, whereas `FreeForVideo::Ask` takes a key and translates it first. A screen
 * asks `IsOnOffer`, then `Ask`, and calls `Play` from the answer.
 */
#include "harbour/ScreenHelpers.h"

#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

ManifestPtr SelectedManifest() {
  const Ship* ship = ShipControl::GetShip();
  return ship ? ship->manifest : nullptr;
}

void PressButton(Object* button) {
  if (button) button->Send("Click");
}

void ChangeCrew(Manifest& ship, int hands) {
  // Must be read before the crew changes. Only a ship that passes from too few hands to enough is
  // set sailing; one that already had enough and was inactive stays so.
  const bool lackedHands = !ship.HasSailCrew();
  ship.crew += hands;
  const bool hasRoom = Player::GetNumberOfShipsReadyToSail() < Player::GetMaxFleetSize();
  if (lackedHands && ship.HasSailCrew() && hasRoom && !ship.toldToStay) ship.activeShip = true;
  // Comes last, so that it sees both the new crew and the new sailing state.
  ship.CheckCrew();
}

void TellOverScreen(const std::string& text, std::function<void(bool)> closed) {
  Mission_UI::MessageBoxNoTranslate(text, false, std::move(closed), false, false);
}

void AskOverScreen(const std::string& question, std::function<void(bool)> answer) {
  Mission_UI::MessageBoxNoTranslate(question, true, std::move(answer), false, false);
}

// The same reward type has to be used here and in `Play`, so that the offer speaks for the video
// that is shown.
bool FreeForVideo::IsOnOffer() { return AdsManager::CanShowRewardedVideo(eVideoRewardType::doubleReward); }

void FreeForVideo::Ask(std::string_view questionKey, std::function<void(bool)> answer) {
  AskOverScreen(Trl::Get(questionKey), std::move(answer));
  SoundManager::Play(eSoundFX::check_out);
}

void FreeForVideo::Play(AdsManager::OnFinished finished) {
  AdsManager::ShowRewardedVideo(eVideoRewardType::doubleReward, 0, 0, std::move(finished));
}
