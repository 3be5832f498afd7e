#include "state/story/New_Task.h"

#include "engine/render/Renderer.h"
#include "state/story/TaskManager.h"

COMPONENT(New_Task);

void New_Task::OnEnabled() { Update(); }

void New_Task::Update() { object->Require<Renderer>().Enable(!TaskManager::windowOpened); }
