/*
 * Takes the player off the map, on a voyage or into multiplayer. Every departure runs through
 * LoadSceneSeaFade, which fades the screen, unrolls the route, waits, moves the player and only
 * then loads the game scene. For multiplayer the places are moved into an inactive group that
 * survives the change of scene, and they are destroyed on the return from the session menu.
 */
#include <utility>

#include "frame/startup/LoadingLevel.h"
#include "frame/time/TimeManager.h"
#include "missions/quests/SideQuestsManager.h"
#include "state/Player.h"
#include "ui/hints/ShowHint.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/map/ArrivalAd.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/map/VoyageChart.h"

namespace {

constexpr float kFadeSeconds = 1;
/// Just before the curtain would lift again.
constexpr float kLeaveAfterSeconds = 0.99f;

// Setting sail and attacking a town are both trips and differ only in the flag passed on.
void MovePlayer(eLoadSeaType type) {
  if (type == eLoadSeaType::openWorld) return Player::StartOpenWorld();
  if (type == eLoadSeaType::switchToTown) return Player::SwitchToTown();
  Player::StartTrip(type == eLoadSeaType::attackTown);
}

}  // namespace

Task Map::LoadSceneSeaFade(eLoadSeaType type) {
  // Sets the flag and tests its old value at once, so a second press during the fade starts
  // nothing.
  if (std::exchange(busy, true)) co_return;
  TimeManager::ReturnToNormalSpeed();
  // Closing the map now would end this task, and leave the player behind a black screen.
  SetActive(closeButton, false);
  MUI_Fade::Out(kFadeSeconds);
  MUI_Fade::SetText(ShowHint::GetHintText(MUI_Fade::hint));
  // The open world has no destination, so the chart is given the starting point alone.
  const bool bound = type != eLoadSeaType::openWorld && activeLocation;
  VoyageChart::Unroll(PlayerChartPos(), bound ? std::optional(activeLocation->ChartPos()) : std::nullopt);
  co_await Seconds(kLeaveAfterSeconds);

  SetActive(closeButton, true);
  // Cleared before the scene changes, so OnDisabled finds no departure left to clean up.
  busy = false;
  MovePlayer(type);
  if (Player::canShowAdsInCurrentTrip)
    PlaceArrivalAd(type == eLoadSeaType::setSail || type == eLoadSeaType::switchToTown);
  Scene::Load(LoadingLevel::levelGame);
}

void Map::SelectTownAsNewBase() {
  if (activeLocation) SideQuestsManager::OnSelectedExtraBaseAsReward(activeLocation->area);
  // The description hides the close button, which hears nothing while it is hidden.
  ShowDescriptionWindow(false);
  closeButton->Send("Click");
}

void Map::StartMulti() {
  Player::StartMulti();
  KeepLocationsForMultiSessionShop();
}

// Any result other than leaving the session menu keeps the places, provided a map exists.
void Map::BackFromMulti(eBackFromMulti result) {
  if (result == eBackFromMulti::BackFromSessionMenu) {
    DestroyLocationsKeptForMultiplayerShop();
  } else if (instance) {
    KeepLocationsForMultiSessionShop();
  }
}

void Map::KeepLocationsForMultiSessionShop() {
  if (locations.empty()) return;
  // The group is made once and reused by later calls.
  if (!groupLocationsForMultiShop) {
    groupLocationsForMultiShop = Object::Create("Locations from Map for multiplayer shop");
    groupLocationsForMultiShop->SetActive(false);
    groupLocationsForMultiShop->KeepAcrossScenes();
  }
  for (Location* place : locations) {
    if (place) place->object->Attach(groupLocationsForMultiShop);
  }
}

void Map::DestroyLocationsKeptForMultiplayerShop() {
  if (!groupLocationsForMultiShop) return;
  std::exchange(groupLocationsForMultiShop, nullptr)->Destroy();
  // The places went with their group, so the list must not keep pointing to them.
  locations.clear();
}
