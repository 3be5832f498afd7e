// How a quest ends: its rewards and consequences, or its failure.
#include "missions/jobs/Job.h"
#include "missions/quests/QuestProperties.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/Window_Quest.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/map/Location.h"
#include "world/treasure/TreasureIsland.h"

namespace {

// The reset compares against this: a standing of 0.3 is cleared, while 0.5 or 0.8 is kept.
constexpr float kNeutralReputation = 0.5f;
constexpr int kWholeReputation = 100;
constexpr int kWholePlans = 100;  ///< Percent.
constexpr float kFadeSeconds = 1;

// Carries out one action. The locks and the siege switch are references into the career's quest
// progress, so they outlive the scene and the quest that set them. The last two cases do nothing
// at a quest's end.
void Execute(eCustomAction action) {
  using enum eCustomAction;
  constexpr eParty portugal = eParty::portugal;
  switch (action) {
    case resetPortugalReputation:
      if (Player::GetReputation(portugal) < kNeutralReputation) Player::ClearReputation(portugal);
      break;
    case minPortugalReputation: Player::AddReputation(-kWholeReputation, portugal); break;
    case maxPortugalReputation: Player::AddReputation(kWholeReputation, portugal); break;
    case lockPortugalParole: SideQuestsManager::lockedPortugalParole = true; break;
    case unlockPortugalParole: SideQuestsManager::lockedPortugalParole = false; break;
    case lockPortugalMarque:
      SideQuestsManager::lockedPortugalMarque = true;
      // The lock holds for everybody, but only a player who sails for Portugal loses his letter,
      // turns freelancer and is told so.
      if (Player::homeParty != portugal) break;
      Player::SetHomeParty(eParty::freelancer);
      Mission_UI::MessageBoxNoTranslate(Trl::GetFormat("tQuestLetterVoid", Party::GetName(portugal)), false, nullptr,
                                        true);
      break;
    case unlockPortugalMarque: SideQuestsManager::lockedPortugalMarque = false; break;
    case disableBaseSiege: SideQuestsManager::disabledBaseSiege = true; break;
    case enableBaseSiege: SideQuestsManager::disabledBaseSiege = false; break;
    case none:
    case oneShipRemainingForNextWave: break;
  }
}

/// For the quest's window stands in for that of the victory.
std::string WithLosses(const std::string& text, const std::string& speaker) {
  const std::vector<std::string> ships = Player::TakeLosses();
  // Without losses the text passes through unchanged. With "Sloop" and "Brig" lost, the giver's
  // speech is followed by a narrator's page that lists both, one to a line.
  return ships.empty() ? text : Window_Quest::WithNarrator(text, speaker, Str::Join(ships, "\n"));
}

}  // namespace

// Each reward is given only when the quest sets its property. GetQuestRewardText names the gold,
// points, rubies, map, plans and ships, but not the two base rewards or the crew, so a new reward
// has to be considered in both places.
void SideQuestsManager::AddQuestRewards(const Quest& quest) {
  if (const auto gold = OptionalInt(quest, id_RewardGold)) Player::AddGold(*gold);
  if (const auto points = OptionalInt(quest, id_RewardSkill)) Player::AddSkillPoints(*points);
  if (const auto rubies = OptionalInt(quest, id_RewardRuby)) Player::AddRubiesFromOtherSource(*rubies);
  if (const auto town = OptionalInt(quest, id_RewardTreasureMap)) Player::FoundNextTreasureMap_FromQuestReward(*town);
  // Only raises a flag. Update then opens the chart in port until OnSelectedExtraBaseAsReward
  // receives the chosen area and lowers it.
  if (quest.HaveValue(id_RewardExtraBase)) addExtraBaseAsReward = true;
  // New hands need a ship to board; without one this reward is passed over.
  if (const auto hands = OptionalInt(quest, id_RewardFillCrew); hands && ShipControl::GetShip()) {
    ShipControl::GetShip()->RepairCrew(float(*hands));
  }
  if (const auto town = OptionalInt(quest, id_RewardSetPlayerBase)) Player::AddExtraBaseReward(*town, false);
  for (const int typeID : quest.IntValues(id_RewardBlueprint)) Player::AddShipPlans(typeID, kWholePlans);
  for (const int typeID : quest.IntValues(id_RewardShip)) Player::CreateBoughtShip(typeID, "");
}

void SideQuestsManager::ExecuteFinishedCustomActions(const Quest& quest) {
  for (const eCustomAction action : quest.EnumValues<eCustomAction>(id_FinishedCustomAction)) Execute(action);
}

// Settles progress, rewards and actions only. The job, the window and the saving are left to the
// caller.
void SideQuestsManager::Complete(const Quest& quest) {
  SetSolvedQuest(&quest);
  AddQuestRewards(quest);
  ExecuteFinishedCustomActions(quest);
}

void SideQuestsManager::SolveActiveQuest() {
  if (!activeQuest) return;
  const Quest& quest = *activeQuest;
  // Comes before the dialog, so a quest without a closing text, or a scene without a window, still
  // pays out.
  Complete(quest);
  if (const std::string text = Dialog(quest, id_FinishedDialog); !text.empty()) {
    // On the island any answer leads back to the sea through RestartMission; elsewhere the window
    // merely closes.
    Say(quest, WithLosses(text, quest.StringValue(id_GiverCharacter)),
        TreasureIsland::instance ? Answer(SolveQuestMessageCallback) : nullptr);
    SoundManager::Play(eSoundFX::mission_succeed);
  }
  Player::job.Clear();
  RefreshIcons();
  // Last, so that the save holds the rewards and the cleared job.
  if (Player::IsInBaseOrTown()) Player::SaveAfterSolvedQuest();
}

// Marks nothing as solved and grants nothing. The job is cleared even when no dialog is wanted or
// the text is empty.
void SideQuestsManager::FailActiveQuest(bool showFailedDialog, std::string_view failedDialogId) {
  if (!activeQuest) return;
  const std::string_view dialogId = failedDialogId.empty() ? id_FailedDialog : failedDialogId;
  if (const std::string text = showFailedDialog ? Dialog(*activeQuest, dialogId) : ""; !text.empty()) {
    // On an island the player's area may still be the port that he rowed out from.
    const bool inPort = Player::IsInBaseOrTown() && !TreasureIsland::instance;
    // Worked out before the job is cleared below, because HasMissedFight asks the job. In port or
    // after a missed fight the window just closes. In a fight at sea the text gains a note that
    // the voyage is undone, and the answer restarts the mission. On the island there is no note,
    // but the answer still leads back to the sea.
    const bool voyageGoesOn = inPort || Player::job.HasMissedFight();
    const bool undoesVoyage = !voyageGoesOn && !TreasureIsland::instance;
    Say(*activeQuest, undoesVoyage ? text + "\n\n" + Trl::Get("tQuestVoyageUndone") : text,
        voyageGoesOn ? nullptr : Answer(WindowQuestRestartMissionCallback));
    SoundManager::Play(eSoundFX::mission_failed);
  }
  Player::job.Clear();
  RefreshIcons();
}

void SideQuestsManager::WindowQuestRestartMissionCallback(int) {
  // The number of the button is ignored. The task runs on the manager, so nothing starts once that
  // is gone.
  if (instance) instance->StartTask(RestartMission());
}

Task SideQuestsManager::RestartMission() {
  if (!TreasureIsland::instance) {
    if (Mission_UI::inst) Mission_UI::inst->RestartMission();
    co_return;
  }
  MUI_Fade::Out(kFadeSeconds);
  // Waits exactly as long as the fade, so that the scene changes behind a dark screen.
  co_await Seconds(kFadeSeconds);
  Scene::Load("sea");
}

void SideQuestsManager::OnSelectedExtraBaseAsReward(int area) {
  if (!instance) return;
  // Lowered here, or Update would go on opening the chart.
  addExtraBaseAsReward = false;
  Player::AddExtraBaseReward(area, true);
}
