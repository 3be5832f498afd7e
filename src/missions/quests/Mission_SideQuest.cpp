/*
 * Runs a side quest's battle from loading its settings to reporting the result. StartYielded
 * copies the active quest's settings into the fields, launches ships to protect if the quest has
 * them, and hands over to Idle. Idle waits for a wave to end and lets Judge decide, again and
 * again until the fight is settled, and then opens the map. The wave counter is shared by the
 * waiting and the judging, and Judge alone advances it.
 */
#include "missions/quests/Mission_SideQuest.h"

#include "missions/quests/QuestProperties.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/scripts/Referee.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "ui/text/Trl.h"

COMPONENT(Mission_SideQuest);

namespace {

using Quests = SideQuestsManager;
using Kind = eQuestMissionType;

constexpr float kWardMetres = 200;
constexpr float kCheckSeconds = 1;

int CountPrizes() { return ShipsManager::CountAliveEnemyWhiteFlagOrCapturedShips(eParty::player); }

}  // namespace

Task Mission_SideQuest::StartYielded() {
  co_await Frames(2);
  // JudgeLastWave compares the prizes with this count, so it is taken once, before any fighting
  // changes it.
  enemiesCount = ShipsManager::CountEnemyShips(eParty::player);
  questType = Quests::ActiveQuestJob_QuestType();
  wavesCnt = Quests::ActiveQuestJob_GetMissionEnemyShipsWavesCount();
  oneShipRemainingForNextWave = Quests::ActiveQuestJob_IsOneShipRemainingForNextWave();
  captureMinCount = Quests::ActiveQuestJob_GetMinimumCaptureShipCount();

  if (questType == Kind::escortShip) {
    co_await Referee::UntilPlayerHasShip();
    LaunchWards(Quests::ActiveQuestJob_GetEscortedShips(), Quests::ActiveQuestJob_GetEscortedShipsNames(),
                Quests::ActiveQuestJob_GetEscortedParty());
    Mission_UI::MessageBox(Party::IsPirate(Quests::ActiveQuestJob_GetMissionEnemyParty()) ? "tMeetPirates"
                                                                                          : "tMeetPatrol");
  } else if (questType == Kind::rescueShip) {
    co_await Referee::UntilPlayerHasShip();
    LaunchWards(Quests::ActiveQuestJob_GetRescueShips(), Quests::ActiveQuestJob_GetRescueShipsNames(),
                Quests::ActiveQuestJob_GetRescueParty());
  }
  co_await Idle();
}

void Mission_SideQuest::LaunchWards(const std::vector<int>& types, const std::vector<std::string>& nameKeys,
                                    eParty party) {
  wardsParty = party;
  Party::SetFriend(eParty::player, party);
  for (size_t i = 0; i < types.size(); ++i) {
    Ship& ship =
        Referee::Launch(types[i], Referee::PointNearPlayer(kWardMetres, Referee::kCloseRoom), party, eAI::follow);
    ship.object->Send("BehaviourFollowAndAvoid");
    // Names go by index. With three ships and two names, the third keeps the name it was launched
    // with.
    if (i < nameKeys.size()) ship.manifest->myName = Trl::Get(nameKeys[i]);
    wards.emplace_back(&ship);
  }
}

Task Mission_SideQuest::Idle() {
  do {
    co_await Referee::Watch(kCheckSeconds, [this] { return IsWaveOver(); });
  } while (!Referee::MayJudge() || !Judge());
  Mission_UI::EnableMap();
}

bool Mission_SideQuest::Judge() {
  // This comes first, so losing a ward loses the quest even when enough prizes are taken.
  if (IsWardLost()) {
    Quests::ActiveQuestJob_OnDefeat();
    return true;
  }
  if (HasEnoughPrizes()) {
    Quests::ActiveQuestJob_OnVictory();
    return true;
  }
  if (!IsWaveOver()) return false;
  // The counter starts at 0. With two waves, the first win makes it 1 and calls the next wave, and
  // the second makes it 2 and ends the fight.
  if (++wave >= wavesCnt) {
    JudgeLastWave();
    return true;
  }
  Quests::ActiveQuestJob_ShowIntermediateDialog(wave);
  Player::StartMissionWave(wave);
  return false;
}

// A minimum of zero or less switches off this early victory.
bool Mission_SideQuest::HasEnoughPrizes() const { return captureMinCount > 0 && CountPrizes() >= captureMinCount; }

bool Mission_SideQuest::IsWaveOver() const {
  return HasEnoughPrizes() || Referee::IsWaveBeaten(wave, wavesCnt, oneShipRemainingForNextWave, wards);
}

// A ward counts as lost when it is gone, dead or under another flag than the one it was launched
// with.
bool Mission_SideQuest::IsWardLost() const {
  return std::ranges::any_of(
      wards, [&](const Ref<Ship>& ship) { return !ship || !ship->IsAlive() || ship->party != wardsParty; });
}

/// An escort is judged only in the port that it is bound for.
void Mission_SideQuest::JudgeLastWave() const {
  if (questType == Kind::sinkShip || questType == Kind::rescueShip) {
    Quests::ActiveQuestJob_OnVictory();
  } else if (questType == Kind::captureShip) {
    // It is not the player's fault when a crew burns its own ship.
    const bool taken = CountPrizes() == enemiesCount || ShipsManager::shipsSetFireAfterCrewDied > 0;
    taken ? Quests::ActiveQuestJob_OnVictory() : Quests::ActiveQuestJob_OnDefeat();
  }
}
