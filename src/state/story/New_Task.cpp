/*
 * Shows the mark while the task window has not been opened, checked on enabling and at each
 * update.
 */
#include "state/story/New_Task.h"

#include "engine/render/Renderer.h"
#include "state/Player.h"
#include "state/story/TaskManager.h"

COMPONENT(New_Task);

eTask& New_Task::shownTask = Player::career.business.reports.shownTask;

void New_Task::OnEnabled() { Update(); }

void New_Task::Update() { object->Require<Renderer>().Enable(!TaskManager::windowOpened); }
