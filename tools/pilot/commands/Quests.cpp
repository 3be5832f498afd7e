// Sets the side quests up.
#include "../Pilot.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/project/Project.h"
#include "missions/sea/Mission.h"
#include "state/Player.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

// The player and then the quest manager are set up before the quest is looked up by its number.
// The quest's parent supplies the number of the line in which it is marked as solved.
void SetSolved(Pilot&, Words& words) {
  if (!Player::initialized) Player::Init();
  SideQuestsManager::Init();
  const auto* quest = SideQuestsManager::project.FindItemByUID(words.Int());
  if (!quest) throw PilotFailure("there is no such quest");
  SideQuestsManager::SetSolvedQuest(quest->parent->uid, quest->uid, 0);
}

// Sends the click to the place itself instead of moving the pointer there, which is why it may lie
// off the screen. The frame afterwards lets the game respond before the next command. A hidden
// place fails just like a missing one.
void ChoosePlace(Pilot& pilot, int area) {
  Location* place = Map::GetLocation(area);
  if (!place || !place->IsVisible()) throw PilotFailure("the chart does not show the place");
  place->object->Send("Click");
  pilot.RunFrames();
}

void ChooseJobPlace(Pilot& pilot, Words&) { ChoosePlace(pilot, Player::job.GetArea()); }

void ChooseMissionPlace(Pilot& pilot, Words& words) {
  const auto kind = words.Enum<eMission>();
  for (const MissionPtr& mission : Player::mis) {
    // The list may hold empty entries. If several missions are of this kind, the first is chosen.
    if (mission && mission->type == kind) return ChoosePlace(pilot, mission->area);
  }
  throw PilotFailure("there is no such mission");
}

void RestartFromSave(Pilot&, Words&) {
  // The save is loaded before the scene, so that the sea is built from the saved state and not
  // from the present one.
  if (!Player::Load()) throw PilotFailure("there is no save");
  Scene::Load("sea");
}

void ReadOn(Pilot& pilot, Words&) {
  // The button is looked up once, and the loop goes on while it is shown. Without such a button
  // nothing is clicked, and the command succeeds.
  const Ref<Object> next = Scene::Find("MUI_Camera")->Find("~QuestWindow/Next");
  while (next && next->IsActive()) pilot.Run(Words("click QuestWindow/Next"));
}

// Only sets a flag; a sea scene that is already open is not touched here.
void ShowPanel(Pilot&, Words&) { SideQuestsManager::testSettings = true; }

const bool kRegistered = Pilot::AddCommands({
    {"quest-solved UID", "makes it the last solved quest of its line, as of day 0", SetSolved},
    {"choose-place AREA", "selects it on the open chart, however far off the screen",
     [](Pilot& pilot, Words& words) { ChoosePlace(pilot, words.Int()); }},
    {"choose-mission-place KIND", "selects the place of such a mission on the open chart", ChooseMissionPlace},
    {"choose-job-place", "selects the place of the job or quest on the open chart", ChooseJobPlace},
    {"restart-from-save", "drops all that was not saved and loads the sea scene", RestartFromSave},
    {"read-on", "clicks through the quest window to its last page", ReadOn},
    {"quest-panel", "puts the quest writer's panel in the next sea scene", ShowPanel},
});

}  // namespace
