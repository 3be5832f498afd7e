/*
 * Runs a chase as two tasks side by side: Idle shows the opening box and waits for the win, while
 * OtherShip may bring in a warship later. Both missions share this course and differ in the
 * opening text and the rescuer's behaviour. The flag finished, set by Idle after the win, keeps a
 * late rescuer away.
 */
#include "missions/scripts/Chases.h"

#include "frame/components/GameAnalytics.h"
#include "missions/scripts/Referee.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/ShipData.h"

COMPONENT(Mission_Intercept);
COMPONENT(Mission_SlaveShip);

namespace {

constexpr int kLastLevelWithAdvice = 3;
constexpr int kFirstLevelWithRescuer = 3;
constexpr int kSoonestRescueMinutes = 2;
constexpr int kLatestRescueMinutes = 11;

}  // namespace

void Mission_Intercept::Start() {
  Begin(Player::GetLevel() <= kLastLevelWithAdvice ? "tMeetMerchants" : "", eAI::attackWeaker);
}

void Mission_SlaveShip::Start() { Begin("tMeetSlaveShip", eAI::attack); }

void Chase::Begin(const std::string& openingKey, eAI rescuerBehaviour) {
  StartTask(Idle(openingKey));
  StartTask(OtherShip(rescuerBehaviour));
}

// The key is taken by value because the coroutine reads it after its first wait, when the caller's
// string may be gone.
Task Chase::Idle(std::string openingKey) {
  co_await Seconds(1);
  if (!openingKey.empty()) Mission_UI::MessageBox(openingKey);
  co_await Referee::UntilWon();
  Referee::Win();
  GameAnalytics::LogMissionVictory(eMission::intercept);
  finished = true;
}

Task Chase::OtherShip(eAI behaviour) {
  if (Player::task <= eTask::abordage || Player::GetLevel() < kFirstLevelWithRescuer) co_return;
  // Between 2 and 11 minutes, so 120 to 660 seconds.
  co_await Seconds(60.0f * float(Random::Range(kSoonestRescueMinutes, kLatestRescueMinutes + 1)));
  co_await Referee::UntilHudShows();
  // Minutes have passed, so the chase may be over or the player's ship gone.
  if (finished || !ShipControl::GetShip()) co_return;

  const int typeID = ShipData::GetMilitaryShip(Player::maxMap);
  const eParty nation = Party::GetRandomParty();
  if (const Ship* quarry = Referee::FindNationShip()) Party::SetFriend(nation, quarry->party);
  Referee::BringStranger(typeID, nation, behaviour, "tMilitaryShipApproaching");
}
