// Sets the side quests up.
#include "../Pilot.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/project/Project.h"
#include "state/Player.h"

namespace {

void SetSolved(Pilot&, Words& words) {
  if (!Player::initialized) Player::Init();
  SideQuestsManager::Init();
  const auto* quest = SideQuestsManager::project.FindItemByUID(words.Int());
  if (!quest) throw PilotFailure("there is no such quest");
  SideQuestsManager::SetSolvedQuest(quest->parent->uid, quest->uid, 0);
}

void ShowPanel(Pilot&, Words&) { SideQuestsManager::testSettings = true; }

const bool kRegistered = Pilot::AddCommands({
    {"quest-solved UID", "makes it the last solved quest of its line, as of day 0", SetSolved},
    {"quest-panel", "puts the quest writer's panel in the next sea scene", ShowPanel},
});

}  // namespace
