/*
 * Brings both town fights to the same MissionEnd(), which waits a while, records the victory, pays
 * it and allows docking. The assault counts beaten waves in `wave` and also needs the fort down,
 * while a second task tells the player what he lacks against it. The defence launches its allies
 * in a task of their own and waits until no enemy is left in the area.
 */
#include "missions/scripts/TownBattles.h"

#include "missions/quests/SideQuestsManager.h"
#include "missions/scripts/Referee.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "sea/forts/Fort.h"
#include "sea/hud/Radar_on_sea.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/story/TaskManager.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/text/Trl.h"
#include "world/openworld/Window_OpenWorldLocations.h"
#include "world/weather/Weather.h"

COMPONENT(Mission_AttackTown);
COMPONENT(Mission_ProtectTown);

namespace {

constexpr float kCheckSeconds = 1.35f;
/// Lets the player watch the last ship go down.
constexpr float kAftermathSeconds = 5;
constexpr float kAllyMetres = 400;

Task MissionEnd() {
  co_await Referee::Aftermath(kAftermathSeconds);
  while (!Referee::MayJudge()) co_await NextFrame();
  // The flag and the task come before Referee::Win(), because that call saves the player.
  Player::attackTownVictory = true;
  TaskManager::AttackTown();
  Referee::Win();
  Window_OpenWorldLocations::AllowDockingAfterTownBattle();
}

/// What keeps his fleet from breaking the fort, as the key of a text; empty while nothing does.
std::string_view FindWant() {
  std::string_view want = "tNoMortarLeft";
  for (const Ship* ship : Player::GetSpawnedShipsInThisArea()) {
    // One living ship with both mortar and shells settles it. If the only mortar ship has no
    // shells, the answer is "tNoShellsLeft"; if no living ship has a mortar, the first key stands.
    if (!ship->IsAlive() || !ship->manifest->upgrade.Has(eUpgrade::mortar1)) continue;
    if (ship->GetAmmo(eCargo::explball) > 0) return {};
    want = "tNoShellsLeft";
  }
  return want;
}

/// Nothing but a mortar hurts a fort, and without one he could fight on for ever. He hears of each want as it begins.
Task WarnOfWants() {
  for (std::string_view said; Fort::Stands(); co_await Seconds(kCheckSeconds)) {
    if (FindWant() == said) continue;
    // The loss itself is news enough for a moment, and the last shell may still be in the air.
    if (!FindWant().empty()) co_await Seconds(kAftermathSeconds);
    // Asked again, since the want may have changed during the pause. An empty answer is stored
    // too, so the same want can be announced when it returns.
    said = FindWant();
    // Captures `said` by value, so the message keeps testing its own want after the loop has moved
    // on.
    const auto isWanted = [=] { return FindWant() == said && Fort::Stands() && !Referee::IsFleetGone(); };
    if (!said.empty()) Message::Tell(Trl::Get(said), isWanted);
  }
}

}  // namespace

Task Mission_AttackTown::Idle() {
  co_await Frames(Referee::kSettlingFrames);
  PlanWaves();
  co_await Seconds(1);

  if (!Fort::instance) {
    Log::Error("Fort not found");
    Mission_UI::EnableMap();
    co_return;
  }
  co_await Referee::UntilPlayerHasShip();
  Weather::SetWindDirection(ShipControl::GetShip()->object->Position() - Fort::instance->object->Position());
  StartTask(WarnOfWants());

  while (true) {
    co_await Referee::Watch(kCheckSeconds, [this] {
      const bool isLastWave = wave + 1 >= wavesCnt;
      // While the fort stands, beating the last wave decides nothing, so Watch() neither closes
      // the map nor shortens its wait.
      return Referee::IsWaveBeaten(wave, wavesCnt, oneShipRemainingForNextWave) && !(isLastWave && Fort::Stands());
    });
    if (!IngameUI::IsVisible() || !Referee::IsWaveBeaten(wave, wavesCnt, oneShipRemainingForNextWave)) continue;
    // With two waves, 0 becomes 1 and starts the second; 1 becomes 2 and leaves only the fort to
    // check. The cap holds it at 2 while the fort outlasts the ships.
    wave = std::min(wave + 1, wavesCnt);
    if (wave < wavesCnt) {
      SideQuestsManager::ActiveQuestJob_ShowIntermediateDialog(wave);
      Player::StartMissionWave(wave);
    } else if (!Fort::Stands()) {
      break;
    }
  }
  co_await MissionEnd();
}

void Mission_AttackTown::PlanWaves() {
  // Without such a quest the defaults stay: a single wave with no straggler allowed.
  if (!Player::attackTown || !SideQuestsManager::ActiveQuestJob_IsMissionAttackTown(Player::area)) return;
  wavesCnt = SideQuestsManager::ActiveQuestJob_GetMissionEnemyShipsWavesCount();
  oneShipRemainingForNextWave = SideQuestsManager::ActiveQuestJob_IsOneShipRemainingForNextWave();
}

Task Mission_ProtectTown::Idle() {
  StartTask(OtherShip());
  co_await NextFrame();
  Radar_on_sea::showFort = false;
  co_await Frames(Referee::kSettlingFrames);
  co_await Seconds(1);
  co_await Referee::Until(Referee::NoEnemyInArea, kCheckSeconds);
  co_await MissionEnd();
}

Task Mission_ProtectTown::OtherShip() {
  co_await Frames(2);
  co_await Referee::UntilPlayerHasShip();
  // Day 5 gives 5 % 3 = 2, so `i` runs over 0, 1 and 2 and three allies come. Their types are
  // drawn from the pirates' ships, but they sail for the home party.
  for (int i = 0; i <= Player::day % 3; ++i) {
    const int typeID = ShipData::GetPirateShip(Player::maxMap, i);
    Referee::Launch(typeID, Referee::PointNearPlayer(kAllyMetres, Referee::kSeaRoom), Player::homeParty, eAI::attack);
  }
}
