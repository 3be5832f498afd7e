/*
 * Each mission is one task that waits until no enemy is left, then grants its victory and opens
 * the map.
 */
#include "missions/scripts/PlainFights.h"

#include "missions/scripts/Referee.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "world/openworld/Window_OpenWorldLocations.h"

COMPONENT(Mission_KillAll);
COMPONENT(Mission_KillPirates);
COMPONENT(Mission_Siege);

Task Mission_KillAll::Idle() {
  // Ten seconds at most, since Watch() cuts the wait short once no enemy is left.
  co_await Referee::Watch(10, Referee::NoEnemyLeft);
  co_await Referee::UntilWon(1.11f);
  Referee::Win();
}

Task Mission_KillPirates::Idle() {
  co_await Referee::UntilWon();
  Player::VictoryKillPirates();
  Mission_UI::Victory();
  Mission_UI::EnableMap();
}

Task Mission_Siege::Idle() {
  co_await Seconds(0.4f);
  co_await Referee::UntilWon();
  Player::VictorySiege();
  // Follows VictorySiege(), so that its result is there to be saved.
  Player::Save();
  Mission_UI::Victory();
  Mission_UI::EnableMap();
  Window_OpenWorldLocations::AllowDockingAfterTownBattle();
}
