/*
 * On enabling, writes the orders for the player's current task, with an extra line for attackTown,
 * and notes that task as shown and the window as opened.
 */
#include "harbour/port/Ship_UI_Tasks.h"

#include "engine/render/Text.h"
#include "state/Player.h"
#include "state/story/New_Task.h"
#include "state/story/TaskManager.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_Tasks, FIELDS(status));

void Ship_UI_Tasks::OnEnabled() {
  std::string orders = Trl::Get(fmt::format("tTask_{}", int(Player::task)));
  if (Player::task == eTask::attackTown) orders += "\n" + Trl::Get("tTask_27_b");
  UI::SetText(status, orders);
  New_Task::shownTask = Player::task;
  TaskManager::windowOpened = true;
}
