// The scene controller's ways out of the scene.
#include <utility>

#include "cloud/account/CareerOwner.h"
#include "frame/startup/LoadingLevel.h"
#include "frame/time/TimeManager.h"
#include "match/MultiplayerGame.h"
#include "net/session/MultiplayerSession.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/hints/ShowHint.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/map/ArrivalAd.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/map/VoyageChart.h"

namespace {

// Takes the player out of the sea scene: home after a battle or match, into a port or onto a
// treasure island, back to the last save, into a match, or to the main menu once the save is
// deleted. Apart from the deletion, each way fades out, unrolls the chart, waits for the dark and
// then loads the next scene. Docking, going home and starting a match each have a flag that turns
// away a second call while the first is under way.
constexpr float kFadeSeconds = 1;
/// Just short of the fade, which uncovers the screen when it ends.
constexpr float kUntilBlack = 0.99f;

void FadeOutWithHint() {
  MUI_Fade::Out(kFadeSeconds);
  MUI_Fade::text = ShowHint::GetHintText(MUI_Fade::hint);
}

void EnterPort(Location& port) {
  Player::nextLocation = &port;
  // Entering a premium town sets the special for premium towns; a premium port of another type
  // does not.
  if (port.type == eLoc::town && port.premium) Player::special.SetPremiumTowns();
  Player::StartTrip();
  if (Player::canShowAdsInCurrentTrip) PlaceArrivalAd(true);
  Scene::Load(LoadingLevel::levelGame);
}

void LandOnTreasureIsland() {
  Player::UnloadGuns();
  Player::TurnDamageIntoExperience();
  // The camera's offset and the island are noted while this scene still stands, for they are
  // needed after the stay on the island.
  CameraMovement::SetBackFromTreasureIslandWorldOffset(CameraMovement::worldOffset);
  Map::RememberRandomTreasureIslandBeforeEnterIsland();
  Scene::Load("TreasureIsland");
}

}  // namespace

bool Mission_UI::IsClosingGame() { return inst && inst->closingGame; }

Task Mission_UI::BackFromMissionToBase(eBackFromMulti result) {
  // The exchange sets the flag and yields its old value, so the first call goes on and later ones
  // end here. Nothing below clears it, as the scene is about to go.
  if (std::exchange(closingGame, true)) co_return;
  // Kept in a local variable, because the later lines still need the answer after the network has
  // been shut down.
  const bool leavesMatch = MultiplayerGame::instance;
  if (leavesMatch && !MultiplayerGame::instance->restartingRevenge) {
    Player::BackFromMulti(result, MultiplayerGame::instance->gameConfig.gameType);
  }
  MUI_Fade::Out(kFadeSeconds);
  leavesMatch ? VoyageChart::UnrollAgain() : VoyageChart::Unroll(Map::PlayerChartPos());
  co_await Seconds(kFadeSeconds);
  // Not before: the lost battle goes on behind the fade, and would still change the career.
  if (!leavesMatch) Player::LoadAfterDefeat();

  MultiplayerGame::ShutdownNetwork();
  if (leavesMatch) MultiplayerSession::SetIsComingBackFromMultiplayerMission();
  LoadingLevel::LoadLevel(leavesMatch ? LoadingLevel::levelMultiplayer : LoadingLevel::levelGame, false, {},
                          leavesMatch);
}

void Mission_UI::DockInLocation(bool treasureIsland, Location* location) {
  StartTask(DockInLocation2(treasureIsland, location));
}

Task Mission_UI::DockInLocation2(bool treasureIsland, Ref<Location> location) {
  if (std::exchange(busy, true)) co_return;
  TimeManager::ReturnToNormalSpeed();
  FadeOutWithHint();
  // A treasure island may come without a location; the chart is then unrolled with no destination.
  VoyageChart::Unroll(Map::PlayerChartPos(), location ? std::optional(location->ChartPos()) : std::nullopt);
  co_await Seconds(kUntilBlack);

  // Cleared ahead of the test for ships, so that a docking called off does not block the next one.
  busy = false;
  // His last ship has gone down meanwhile. The curtain lifts on his defeat.
  if (!ShipControl::HasShips()) co_return;
  if (treasureIsland) {
    LandOnTreasureIsland();
  } else {
    EnterPort(*location);
  }
}

void Mission_UI::RestartMission() { StartTask(RestartMission2()); }

Task Mission_UI::RestartMission2() {
  MUI_Fade::Out(kFadeSeconds);
  VoyageChart::Unroll(Map::PlayerChartPos());
  co_await Seconds(kFadeSeconds);
  // Puts the saved career in place of the present one, which drops what has happened since the
  // save. ReloadGameLevel2 reads nothing back and carries the present career over.
  Player::Load();
  Scene::Load(LoadingLevel::levelGame);
}

void Mission_UI::ReloadGameLevel() { StartTask(ReloadGameLevel2()); }

void Mission_UI::ReloadGameLevelAFterDialogs() { reloadGameLevelAFterDialogs = true; }

Task Mission_UI::ReloadGameLevel2() {
  MUI_Fade::Out(kFadeSeconds);
  VoyageChart::Unroll(Map::PlayerChartPos());
  co_await Seconds(kUntilBlack);
  Player::UnloadGuns();
  Scene::Load(LoadingLevel::levelGame);
}

void Mission_UI::StartMulti() { StartTask(StartMultiYielded()); }

Task Mission_UI::StartMultiYielded() {
  if (std::exchange(startingMulti, true)) co_return;
  FadeOutWithHint();
  VoyageChart::Unroll(Map::PlayerChartPos());
  co_await Seconds(kUntilBlack);

  startingMulti = false;
  Map::StartMulti();
  Scene::Load(LoadingLevel::levelMultiplayer);
}

// Begins a chain of two questions. A yes here leads to OnDeleteSaveConfirm1, a yes there to
// OnDeleteSaveConfirm2, which does the deleting; a no at either leaves the save as it is.
void Mission_UI::OnDeleteSave() {
  MessageBox("tDeleteSaveWarningInfo1", true, std::bind_front(&Mission_UI::OnDeleteSaveConfirm1, this));
}

void Mission_UI::OnDeleteSaveConfirm1(bool yes) {
  if (!yes) return;
  const char* warning = CareerOwner::SharesCloud() ? "tDeleteSaveWarningInfo2" : "tDeleteSaveWarningHere";
  StartTask(MessageBoxNoTranslate3(Trl::Get(warning), true, std::bind_front(&Mission_UI::OnDeleteSaveConfirm2, this),
                                   false, true,
                                   /*yesnoreplaced=*/true, false, true));
}

void Mission_UI::OnDeleteSaveConfirm2(bool yes) {
  if (!yes) return;
  Scene::Load(LoadingLevel::levelMainMenu);
  Player::ClearSavegame(true);
}
