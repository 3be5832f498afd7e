/*
 * Lets a component be switched on and off, run tasks and drop out of per-frame hooks. The default
 * hooks here run only if a class has not overridden them, and then tell Hooks which one to
 * decline.
 */
#include "engine/scene/Component.h"

#include "engine/core/Log.h"
#include "engine/scene/Hooks.h"
#include "engine/scene/Reflection.h"
#include "engine/scene/RunningTask.h"
#include "engine/scene/Scene.h"

namespace {

// Both parameters are taken by value, so they live in the coroutine while it waits.
Task DelayedCall(float seconds, std::function<void()> action) {
  co_await Seconds(seconds);
  action();
}

}  // namespace

void Component::Enable(bool on) {
  enabledSelf = on;
  // A component that is still waiting for its creation hook is enabled right after that.
  if (created) Hooks::Reconcile(*this);
}

void Component::DestroyComponent() { Scene::Doom(*this); }

TaskHandle Component::StartTask(Task task) {
  return object->IsActive() && !destroyed ? RunningTask::Start(*this, std::move(task)) : TaskHandle();
}

TaskHandle Component::CallAfter(float seconds, std::function<void()> action) {
  return StartTask(DelayedCall(seconds, std::move(action)));
}

// Ends the tasks started so far, which remember an older number. Tasks started afterwards take the
// new one and run.
void Component::StopAllTasks() { ++taskEpoch; }

void Component::ReportProblem(std::string_view problem) const {
  Log::Error("{}{} on {}: {}", place.line ? place.ToString() + ": " : "", classInfo->name, object->Path(), problem);
}

void Component::Update() { Hooks::Decline(*this, UpdatesFirst() ? Hooks::firstUpdate : Hooks::update); }
void Component::LateUpdate() { Hooks::Decline(*this, Hooks::lateUpdate); }
void Component::OnOverlay() { Hooks::Decline(*this, Hooks::overlay); }
void Component::OnEndOfFrame() { Hooks::Decline(*this, Hooks::endOfFrame); }

void Component::WatchMovement() {
  watchesMovement = true;
  object->movementWatched = true;
}
