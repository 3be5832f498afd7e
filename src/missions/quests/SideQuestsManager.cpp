/*
 * Starts the side quests in each scene and drives what has to wait until the screen is free.
 * Start-up is a task: the project is loaded first, a frame passes for the table of places, and
 * only then are the buttons, portraits and opening dialog worked out. PrepareFight decides once
 * per scene whether a fight opens with a dialog, and Update shows it when the fade is over. The
 * project and its loaded flag are static, so later scenes find them ready.
 */
#include "missions/quests/SideQuestsManager.h"

#include "frame/dev/TestingHelper.h"
#include "missions/jobs/Job.h"
#include "missions/quests/project/Project.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "ui/hints/IngameUI.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(SideQuestsManager,
          FIELDS(questIngameIcons, settingsReplaySideQuests1Button, settingsReplaySideQuests2Button, testSettingsGroup,
                 testSettingsWindow, testSettingsScroll, testSettingsFirstQuestItem, testSettingsNextQuestItem),
          MESSAGES(OnClickSideQuest, OnReplaySideQuests1, OnReplaySideQuests2, TestResetAllSolvedQuests,
                   TestSolveActiveSideQuest, OnTestShowSolvedQuests, OnTestSetSolvedQuestUID));

TMGquest::Project SideQuestsManager::project;

void SideQuestsManager::Init() {
  if (initialized) return;
  // Set before loading, so a failed load is logged once and not tried again.
  initialized = true;
  if (!project.Load("Quests/Quests")) Log::Error("Failed to load quests");
}

void SideQuestsManager::OnDestroyed() {
  // The next scene's manager may already have registered itself; only its own entry may be
  // removed.
  if (instance.get() == this) instance = nullptr;
}

Task SideQuestsManager::StartYielded() {
  if (TestingHelper::IsTestAccountLogged() || testFromWWW || testFromFiles) testSettings = true;
  if (!testSettings && testSettingsGroup) testSettingsGroup->Destroy();
  for (Object* icon : questIngameIcons) SetActive(icon, false);

  // After a first download this branch is skipped, and Init returns at once. With testFromFiles
  // nothing is loaded here.
  if (!initialized && testFromWWW) {
    co_await InitFromTestWWW();
  } else if (!testFromFiles) {
    Init();
  }
  // The table of places is built in the scene's first frame.
  co_await NextFrame();

  SetActive(settingsReplaySideQuests1Button, CanReplaySideQuests(quests1LastQuestUID, maxReplyQuest1Count));
  SetActive(settingsReplaySideQuests2Button, CanReplaySideQuests(quests2LastQuestUID, maxReplyQuest2Count));
  if (testSettings && testSettingsFirstQuestItem) FillTestSetSolvedQuests();
  FillEnabledQuestsIcons();
  PrepareFight();
  if (Player::IsInBaseOrTown()) showGiverTownOnMap = -1;
}

void SideQuestsManager::PrepareFight() {
  const Job& job = Player::job;
  // A fight begins here in two ways: the job's mission lies in this area, outside the open world,
  // or the player attacks the very town that the quest names.
  const bool atItsSpot = job.mission && job.mission->In(Player::area) && !Player::openWorld;
  const bool beginsHere = atItsSpot || (Player::attackTown && ActiveQuestJob_IsMissionAttackTown(Player::area));
  startMissionIntermediateDialog = beginsHere && !ActiveQuestJob_GetIntermediateDialog(0).empty();
}

void SideQuestsManager::Update() {
  if (activeQuest && startMissionIntermediateDialog && !MUI_Fade::IsFading() && IngameUI::IsVisible()) {
    // Lowered before the dialog opens, so that it is shown once.
    startMissionIntermediateDialog = false;
    ActiveQuestJob_ShowIntermediateDialog(0);
  }
  // The chart keeps opening until the player has chosen his new base on it.
  if (addExtraBaseAsReward && Player::IsInBaseOrTown() && IngameUI::IsVisible() && ShipControl::instance) {
    if (Object* mapButton = ShipControl::instance->showMapButton) mapButton->Send("Click");
  }
}

void SideQuestsManager::RefreshIcons() {
  if (instance) instance->FillEnabledQuestsIcons();
}
