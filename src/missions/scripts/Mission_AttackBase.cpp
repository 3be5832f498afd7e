/*
 * Runs the battle for a base and, up to the story's destroyPirateShip, a gunnery lesson beside it.
 * Idle starts Tutorial, waits for the victory, then allows docking. Tutorial leads from getting
 * under way to the first broadside and repeats general advice from then on. Player::subTask
 * carries the number of the current lesson.
 */
#include "missions/scripts/Mission_AttackBase.h"

#include "missions/scripts/Referee.h"
#include "sea/batteryDirection.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "world/openworld/Window_OpenWorldLocations.h"

COMPONENT(Mission_AttackBase);

namespace {

constexpr float kSteerageSpeed = 2;  ///< Metres a second.

bool IsUnderWay() { return ShipControl::GetShip()->currentSpeed > kSteerageSpeed; }
bool AreGunsManned() { return ShipControl::GetShip()->mode == eShipMode::guns; }
bool IsPortSideChosen() { return ShipControl::GetBatteryDir() == batteryDirection::left; }

int RoundShotAboard() {
  const Ship* ship = ShipControl::GetShip();
  return ship ? ship->GetCargoCount(eCargo::ball) : 0;
}

Task Lesson(int step, Referee::Test done) {
  // The ship is tested first because the lesson conditions use her without a check. A condition
  // that already holds skips the lesson without a prompt.
  while (!ShipControl::GetShip() || !done()) {
    // Set every time: the story moves on to the fight during the first lesson, and that clears the sub-step.
    Player::subTask = step;
    co_await Referee::Prompt(Trl::Get(fmt::format("tTutorialAttack{}", step)));
  }
}

Task FirstBroadside() {
  Player::subTask = 4;
  // The broadside shows in the hold: starting with 40 round shot, the step ends once fewer than 40
  // are left.
  const int shot = RoundShotAboard();
  while (RoundShotAboard() >= shot) co_await Referee::Prompt(Trl::Get("tTutorialAttack4"));
}

Task Advise(const char* key, float seconds) { return Referee::Prompt(Trl::Get(key), seconds); }

}  // namespace

Task Mission_AttackBase::Idle() {
  co_await Seconds(0.4f);
  TaskHandle tutorial;
  // The task may still stand before destroyPirateShip here, since the story moves on during the
  // first lesson.
  if (Player::task <= eTask::destroyPirateShip) tutorial = StartTask(Tutorial());

  co_await Referee::UntilWon();
  // Tutorial ends in an endless loop, so it has to be stopped from here.
  if (Player::task == eTask::destroyPirateShip) tutorial.Stop();
  Referee::Win();
  Window_OpenWorldLocations::AllowDockingAfterTownBattle();
}

Task Mission_AttackBase::Tutorial() {
  // FirstBroadside judges by shot leaving the hold, which automatic fire could bring about without
  // the player.
  MUI_data::Set(eCheck::autoFire, false);
  co_await Lesson(1, IsUnderWay);
  co_await Lesson(2, AreGunsManned);
  co_await Lesson(3, IsPortSideChosen);
  co_await FirstBroadside();
  Player::subTask = 0;
  while (true) {
    co_await Seconds(1);
    co_await Advise("tTutorialAttack5", 8);
    co_await Seconds(1);
    co_await Advise("tTutorialAttack6", 5);
    co_await Advise("tTutorialAttack7", 5);
  }
}
