/*
 * Waits a moment after it is created and then until the HUD is visible, acts once and removes
 * itself. While the HUD is hidden and a job is due, it keeps closing the chart, since the
 * settlement can only be told afterwards. The job is settled before the button for new work is
 * judged, because a settlement also takes that button away.
 */
#include "missions/jobs/Job_Button.h"

#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/hints/IngameUI.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(Job_Button, FIELDS(jobButton));

namespace {

constexpr float kArrivalSeconds = 0.2f;

bool IsJobDue() {
  const Job& job = Player::job;
  const bool callsAtTown = job.type == eJob::sideQuest && SideQuestsManager::ActiveQuestJob_IsMissionSailToTown();
  // A job taken in this port is not due here, except for a quest to sail to a town or a fight
  // already missed.
  return job.Has() && (job.startArea != Player::area || callsAtTown || job.HasMissedFight());
}

/// True when there was something to tell.
bool SettleJob() {
  if (!IsJobDue()) return false;
  const std::string outcome = Player::job.Check();
  if (outcome.empty()) return false;
  Mission_UI::MessageBoxNoTranslate(outcome);
  return true;
}

/// Opened as he arrives, it could take him away again unpaid.
void CloseChart() {
  Map* chart = Map::instance;
  if (chart && chart->object->IsActive() && !SideQuestsManager::IsSelectingExtraBaseAsReward())
    chart->closeButton->Send("Click");
}

bool IsWorkOfferedHere() {
  const Location* port = Map::GetLocation(Player::area);
  return Player::IsInTown() && !(port && port->hiddenTown);
}

}  // namespace

void Job_Button::OnCreated() { time = Time::Now() + kArrivalSeconds; }

void Job_Button::Update() {
  if (Time::Now() < time) return;
  if (!IngameUI::IsVisible()) {
    if (IsJobDue()) CloseChart();
    return;
  }
  const bool settled = SettleJob();
  if (jobButton && (settled || !IsWorkOfferedHere())) jobButton->Destroy();
  DestroyComponent();
}
