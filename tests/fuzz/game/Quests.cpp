// The quest project, which a writer's game fetches from his server.
#include "fuzz/GameTarget.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/project/Project.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"

namespace {

using Quests = SideQuestsManager;

// Take loads the project, reads every quest's reward text, then accepts the first offer and asks
// about its waves and dialogs. Play carries on from the state that Take leaves, an active quest
// included, and does not read the input again.
class QuestsTarget : public GameTarget {
public:
  QuestsTarget() : GameTarget(Author::ourselves) {}

  void SetStage(int) override { StartInPort(); }

  bool Take(std::string_view input) override {
    // Clears the job and the quests of the input before, so that an old active quest is not
    // mistaken for one of this project.
    Player::job.Clear();
    Quests::ClearAllMembers();
    const bool loaded = Quests::project.LoadText(input);
    // Walks the project even when loading failed, so whatever a refused text leaves behind must
    // still be readable.
    for (const auto& line : Quests::project.root->childs) {
      for (const auto& quest : line->childs) Quests::GetQuestRewardText(quest.get(), true);
    }
    if (TakeFirstOffer()) AskAboutActiveQuest();
    return loaded;
  }

  /// Plays the first few quests to their ends.
  void Play(std::string_view) override {
    for (int i = 0; i < 3; ++i) {
      // The first round wins the quest that Take left active, if there is one; later rounds must
      // accept an offer first.
      if (Quests::activeQuest || TakeFirstOffer()) Win();
    }
    const std::string progress = Quests::GetSaveString();
    Quests::LoadFromString(progress);
    RequireEqual(progress, Quests::GetSaveString(), "progress changes when it is loaded");
    StartInPort();
  }

private:
  static void StartInPort() {
    StartCareer();
    Player::maxMap = 12;
    Player::gold = 1000;
    Arrive(kTown);
  }

  // The offers are filled in before the click on the first, and the callback then picks its first
  // choice. True means that a quest is active afterwards.
  static bool TakeFirstOffer() {
    Quests::instance->FillEnabledQuestsIcons();
    Quests::instance->OnClickSideQuest(0);
    Quests::instance->WindowQuestCustomChoicesResultCallback(0);
    return Quests::activeQuest;
  }

  static void AskAboutActiveQuest() {
    Quests::ActiveQuestJob_DescriptionText();
    for (int wave = 0; wave < Quests::ActiveQuestJob_GetMissionEnemyShipsWavesCount(); ++wave) {
      Quests::ActiveQuestJob_GetMissionEnemyShips(wave);
      Quests::ActiveQuestJob_GetIntermediateDialog(wave);
    }
  }

  static void Win() {
    // A treasure quest ends with the find, so it needs no voyage and no battle.
    if (Quests::ActiveQuestJob_IsMissionFindTreasure()) return Quests::ActiveQuestJob_FoundTreasureOnIsland();
    // Set before the arrival that it is meant for, and reset before the trip home.
    Player::attackTown = Quests::ActiveQuestJob_IsMissionAttackTown();
    Arrive(Player::job.area);
    // Goes through a copy, so that a sinking ship may leave the manager's list without upsetting
    // the loop.
    for (const Ref<Ship>& ship : std::vector(ShipsManager::GetShips())) {
      if (ship && ship->party != eParty::player) ship->Sink();
    }
    RunFrames(20);
    // The frames may have ended the quest already; one that is still active is solved directly.
    if (Quests::activeQuest) Quests::SolveActiveQuest();
    Player::attackTown = false;
    Arrive(kTown);
  }
};

const bool kRegistered = FuzzTarget::Add<QuestsTarget>("quests");

}  // namespace
