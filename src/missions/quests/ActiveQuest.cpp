// The active quest as the job, the missions, the chart and the treasure island see it.
#include "missions/jobs/Job.h"
#include "missions/quests/QuestProperties.h"
#include "missions/quests/SideQuestsManager.h"
#include "sea/command/ShipControl.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"

namespace {

using Quest = SideQuestsManager::Quest;
using Kind = eQuestMissionType;

// The quest counts only while a manager exists; otherwise the queries below give their defaults.
const Quest* Active() { return SideQuestsManager::instance ? SideQuestsManager::activeQuest : nullptr; }

bool Is(Kind kind) { return SideQuestsManager::ActiveQuestJob_QuestType() == kind; }

// Needs an active quest, as does HasText: both dereference Active() unchecked. A successful Is()
// with a real kind is proof enough.
bool IsTarget(int area) { return Active()->IntValue(id_TargetTown) == area; }

bool HasText(std::string_view propertyId) { return !Active()->StringValue(propertyId).empty(); }

eParty PartyOf(std::string_view propertyId) {
  return Active() ? Active()->EnumValue<eParty>(propertyId) : eParty::pirate1;
}

std::vector<std::string> NamesOf(std::string_view propertyId) {
  return Active() ? Active()->StringValues(propertyId) : std::vector<std::string>();
}

struct Wave {
  std::optional<std::string> dialog;
  std::vector<int> ships;
};

/// A dialog that follows the first ship opens a new wave; of those before it, the first opens the fight.
std::vector<Wave> Waves() {
  if (!Active()) return {};
  // Even a quest without ships or dialogs has one wave; only without a quest are there none.
  std::vector<Wave> waves(1);
  for (const TMGquest::ItemProperty& property : Active()->properties) {
    if (property.id == id_TargetShip) {
      waves.back().ships.push_back(property.IntValue());
    } else if (property.id == id_IntermediateDialog) {
      // Dialog A, ships 3 and 5, dialog B, ship 7 make two waves: A with 3 and 5, B with 7. The
      // first wave is tested, not the last, so two dialogs in a row after a ship open two waves,
      // one of them without ships.
      if (!waves.front().ships.empty()) waves.emplace_back();
      // Further dialogs before the first ship are dropped.
      if (!waves.back().dialog) waves.back().dialog = property.StringValue();
    }
  }
  return waves;
}

// An index outside the list gives a wave without ships or dialog, so a caller may ask past the
// last one.
Wave WaveAt(int index) {
  const std::vector<Wave> waves = Waves();
  return index >= 0 && index < std::ssize(waves) ? waves[index] : Wave{};
}

/// Draws a type for each negative one: always the same for a quest, and without disturbing anybody's sequence.
std::vector<int> WithDrawnTypes(std::vector<int> types, int (*draw)(int map)) {
  // The state must be saved before the seed is set, or the shared sequence could not go on where
  // it was. A list of 3, -1, -1 keeps the 3 and draws two types, which also depend on maxMap.
  const RandomStream before = Random::State();
  Random::Seed(SideQuestsManager::ActiveQuestJob_GetRandomSeedFromQuest());
  for (int& type : types) {
    if (type < 0) type = draw(Player::maxMap);
  }
  Random::Restore(before);
  return types;
}

std::vector<int> MerchantsOf(std::string_view propertyId) {
  return Active() ? WithDrawnTypes(Active()->IntValues(propertyId), ShipData::GetCivilShip) : std::vector<int>();
}

void DeliverCargo() {
  const auto good = Active()->EnumValue<eCargo>(id_CargoType);
  const int amount = Active()->IntValue(id_CargoAmount);
  // With 20 units asked for, 20 will do. With 19 the quest fails and the cargo stays aboard.
  if (Player::CountCargoInAllShips(good) < amount)
    return SideQuestsManager::FailActiveQuest(true, id_FailedDialogNoCargo);
  Player::ClearCargoInAllShips(good, amount);
  SideQuestsManager::SolveActiveQuest();
}

// An escort is missing here because it is solved by reaching the town, not by winning.
bool EndsInBattle(Kind kind) {
  return kind == Kind::attackTown || kind == Kind::sinkShip || kind == Kind::captureShip || kind == Kind::rescueShip;
}

// Calling again at the port where the quest began does no harm; another wrong town fails it. At
// the target, an attack on the town is left open, since ActiveQuestJob_OnVictory solves it.
void CheckFinishedInTown() {
  if (!IsTarget(Player::area)) {
    if (Player::area != Player::job.startArea) SideQuestsManager::FailActiveQuest();
  } else if (Is(Kind::transportCargoToTown)) {
    DeliverCargo();
  } else if (!Is(Kind::attackTown)) {
    SideQuestsManager::SolveActiveQuest();
  }
}

}  // namespace

eQuestMissionType SideQuestsManager::GetQuestType(const Quest& quest) { return quest.EnumValue<Kind>(id_MissionType); }

bool SideQuestsManager::IsQuestAtTown(eQuestMissionType type) {
  if (type <= Kind::none || type > Kind::dialogCustomChoices) Log::Error("Unknown type: {}", EnumName(type));
  // Rests on the order of the enum: the kinds from sinkShip to findTreasure are those away from
  // towns. A new kind must be placed on the proper side. An unknown type is logged but still gets
  // an answer.
  return type < Kind::sinkShip || type > Kind::findTreasure;
}

eQuestMissionType SideQuestsManager::ActiveQuestJob_QuestType() {
  return Active() ? GetQuestType(*Active()) : Kind::none;
}

bool SideQuestsManager::ActiveQuestJob_IsOnMission() { return Active() && IsQuestAtMission(GetQuestType(*Active())); }

bool SideQuestsManager::ActiveQuestJob_IsMissionCapture() { return Is(Kind::captureShip); }

bool SideQuestsManager::ActiveQuestJob_IsMissionEscort() { return Is(Kind::escortShip); }

bool SideQuestsManager::ActiveQuestJob_IsMissionSailToTown() { return Is(Kind::sailToTown); }

bool SideQuestsManager::ActiveQuestJob_IsMissionSailToTown(int area) { return Is(Kind::sailToTown) && IsTarget(area); }

bool SideQuestsManager::ActiveQuestJob_IsMissionAttackTown() { return Is(Kind::attackTown); }

bool SideQuestsManager::ActiveQuestJob_IsMissionAttackTown(int area) { return Is(Kind::attackTown) && IsTarget(area); }

bool SideQuestsManager::ActiveQuestJob_IsMissionFindTreasure() { return Is(Kind::findTreasure); }

std::string SideQuestsManager::ActiveQuestJob_DescriptionText() {
  return Active() ? Dialog(*Active(), id_Description) : "";
}

// The text is empty on every path, because the quest ends through SolveActiveQuest or
// FailActiveQuest. Job_Button therefore opens no message box for it and does not count it as
// settled.
std::string SideQuestsManager::ActiveQuestJob_Check() {
  if (!Active()) return "";
  switch (const Kind kind = ActiveQuestJob_QuestType()) {
    case Kind::dialogOnly:
    case Kind::findTreasure:
    case Kind::dialogCustomChoices: break;
    case Kind::sinkShip:
    case Kind::captureShip:
    case Kind::rescueShip:
      // Here a quest at sea can only be lost; winning is reported through
      // ActiveQuestJob_OnVictory.
      if (Player::job.HasMissedFight()) FailActiveQuest();
      break;
    case Kind::sailToTown:
    case Kind::transportCargoToTown:
    case Kind::attackTown:
    case Kind::escortShip: CheckFinishedInTown(); break;
    default: Log::Error("Unknown type: {}", EnumName(kind));
  }
  return "";
}

bool SideQuestsManager::ActiveQuestJob_OnVictory() {
  // A victory away from the quest's own place changes nothing.
  if (!Active() || Player::area != Player::job.GetArea() || !EndsInBattle(ActiveQuestJob_QuestType())) return false;
  // Asked before the quest is solved, because HasText needs it to be active.
  const bool speaks = HasText(id_FinishedDialog);
  SolveActiveQuest();
  return speaks;
}

bool SideQuestsManager::ActiveQuestJob_OnDefeat() {
  // Wider than for a victory: a defeat in a generated mission or on the open sea also fails the
  // quest, wherever it happens.
  if (!Active() || !(Player::area == Player::job.GetArea() || Player::IsGeneratedMission() || Player::openWorld))
    return false;
  // The dialog is held back when no ships are left, and the same answer goes to FailActiveQuest
  // and to the caller.
  const bool speaks = HasText(id_FailedDialog) && ShipControl::HasShips();
  FailActiveQuest(speaks);
  return speaks;
}

void SideQuestsManager::ActiveQuestJob_FoundTreasureOnIsland() {
  // Treasure found during another quest leaves that quest as it is.
  if (Is(Kind::findTreasure)) SolveActiveQuest();
}

bool SideQuestsManager::ActiveQuestJob_FailedTreasureOnIsland() {
  if (!Is(Kind::findTreasure)) return false;
  const bool speaks = HasText(id_FailedDialog);
  FailActiveQuest();
  return speaks;
}

int SideQuestsManager::ActiveQuestJob_GetMissionFindTreasureDifficulty() {
  return Is(Kind::findTreasure) ? Active()->IntValue(id_TreasureDifficulty) : 0;
}

int SideQuestsManager::ActiveQuestJob_GetRandomSeedFromQuest() { return Active() ? Active()->uid : 0; }

std::vector<int> SideQuestsManager::ActiveQuestJob_GetMissionEnemyShips(int wave) {
  // The seed starts over with each call, so two waves that both list -1, -1 draw the same pair.
  return WithDrawnTypes(WaveAt(wave).ships, ShipData::GetMilitaryShip);
}

int SideQuestsManager::ActiveQuestJob_GetMissionEnemyShipsWavesCount() { return int(Waves().size()); }

bool SideQuestsManager::ActiveQuestJob_IsOneShipRemainingForNextWave() {
  // The order stands among the actions for the finish; one entry is enough.
  return Active() && std::ranges::count(Active()->EnumValues<eCustomAction>(id_FinishedCustomAction),
                                        eCustomAction::oneShipRemainingForNextWave) > 0;
}

std::string SideQuestsManager::ActiveQuestJob_GetIntermediateDialog(int num) {
  // A wave without a dialog and one with an empty key both give an empty text.
  const std::string key = WaveAt(num).dialog.value_or("");
  return key.empty() ? "" : GetQuestTextWithParams(Active(), key);
}

void SideQuestsManager::ActiveQuestJob_ShowIntermediateDialog(int num) {
  // A text that is not empty proves that there is a quest, since without one there are no waves,
  // so the dereference holds.
  if (const std::string text = ActiveQuestJob_GetIntermediateDialog(num); !text.empty()) Say(*Active(), text);
}

eParty SideQuestsManager::ActiveQuestJob_GetMissionEnemyParty() { return PartyOf(id_TargetParty); }

eAI SideQuestsManager::ActiveQuestJob_GetMissionEnemyAIBehaviour() {
  // Asked first, so that a quest without orders gets attackWeaker and not whatever a missing value
  // would read as.
  const bool ordered = Active() && Active()->HaveValue(id_TargetAIBehaviour);
  return ordered ? Active()->EnumValue<eAI>(id_TargetAIBehaviour) : eAI::attackWeaker;
}

int SideQuestsManager::ActiveQuestJob_GetMinimumCaptureShipCount() {
  // -1 stands for no minimum: another kind of quest, or a capture that names no count.
  return Is(Kind::captureShip) ? OptionalInt(*Active(), id_TargetCount).value_or(-1) : -1;
}

std::vector<int> SideQuestsManager::ActiveQuestJob_GetEscortedShips() { return MerchantsOf(id_EscortedShip); }

std::vector<std::string> SideQuestsManager::ActiveQuestJob_GetEscortedShipsNames() {
  return NamesOf(id_EscortedShipName);
}

eParty SideQuestsManager::ActiveQuestJob_GetEscortedParty() { return PartyOf(id_EscortedParty); }

std::vector<int> SideQuestsManager::ActiveQuestJob_GetRescueShips() { return MerchantsOf(id_RescueShip); }

std::vector<std::string> SideQuestsManager::ActiveQuestJob_GetRescueShipsNames() { return NamesOf(id_RescueShipName); }

eParty SideQuestsManager::ActiveQuestJob_GetRescueParty() { return PartyOf(id_RescueParty); }
