// What the screens that work on the selected ship have in common.
#pragma once

#include "engine/Engine.h"
#include "store/ads/AdsManager.h"

class Manifest;
using ManifestPtr = std::shared_ptr<Manifest>;

/// The papers of the ship that the player commands; null without one.
ManifestPtr SelectedManifest();
void PressButton(Object* button);
/// A ship that has the hands to sail again does so, if the fleet has room for her and she was not told to stay.
void ChangeCrew(Manifest& ship, int hands);

/// A callback to a method of a screen, which may be gone by the time the answer comes.
template <class Screen, class... Parameters>
std::function<void(Parameters...)> CallbackTo(Screen* screen, void (Screen::*method)(Parameters...)) {
  return [target = Ref<Screen>(screen), method](Parameters... parameters) {
    if (target) (target.get()->*method)(parameters...);
  };
}

/// Shows a box over the open screen, which stays as it is.
void TellOverScreen(const std::string& text, std::function<void(bool)> closed = nullptr);
void AskOverScreen(const std::string& question, std::function<void(bool)> answer);

/// Work that is done for nothing once the player has watched a video.
namespace FreeForVideo {

bool IsOnOffer();
void Ask(std::string_view questionKey, std::function<void(bool)> answer);
void Play(AdsManager::OnFinished finished);

}  // namespace FreeForVideo
