#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "engine/Forward.h"
#include "engine/core/Xml.h"
#include "engine/scene/Ref.h"
#include "engine/scene/Task.h"

struct ClassInfo;

/// One piece of an object's behaviour. A class derives from this, overrides the hooks it needs (never
/// calling the empty ones here) and registers itself with COMPONENT in its source file.
///
/// A frame runs: input; `Start` of new components; physics steps with their contacts; `Update`;
/// tasks; `LateUpdate`; destruction; drawing with `OnOverlay`; `OnEndOfFrame`; a requested scene load.
class Component : public Referable {
public:
  /// The object this belongs to. Set before `OnCreated`, and never null from then on.
  Object* object = nullptr;

  /// A disabled component gets no `Start` or per-frame hooks, but keeps its tasks and gets messages.
  void Enable(bool on);
  bool IsEnabled() const { return enabledSelf; }
  bool IsActiveAndEnabled() const { return live; }
  /// Removes this component alone, late in the frame.
  void DestroyComponent();

  /// Runs the task's first step at once. It ends with this component, or when the object is
  /// deactivated. On an inactive object nothing is started.
  TaskHandle StartTask(Task task);
  /// Calls `action` after some scaled seconds, as a task of this component.
  TaskHandle CallAfter(float seconds, std::function<void()> action);
  void StopAllTasks();

  const ClassInfo& Class() const { return *classInfo; }
  /// For the content check: logs, through `ReportProblem`, each string field that names something
  /// which does not exist. Called on components whose fields are set but which were never activated.
  virtual void Verify() const {}
  /// Logs an error that names the file and line where this component was written.
  void ReportProblem(std::string_view problem) const;

protected:
  // Life.

  /// Once, when the object is first active: inside the call that made or activated it.
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  /// Once, before the first `Update`: whoever made the object has set its fields by now.
  virtual void Start() {}
  virtual void OnDisabled() {}
  /// Only if `OnCreated` ran. Everything destroyed with it is still there.
  virtual void OnDestroyed() {}

  // Every frame, in the order in which components were enabled.

  virtual void Update();
  virtual void LateUpdate();
  /// Over the finished picture; not called when nothing is drawn.
  virtual void OnOverlay();
  virtual void OnEndOfFrame();
  /// Puts this `Update` ahead of the others: for what they all read, such as input.
  virtual bool UpdatesFirst() const { return false; }

  // Physics: for the object of the collider and the object of its body.

  virtual void OnContactEnter(const Contact&) {}
  virtual void OnContactStay(const Contact&) {}
  virtual void OnTriggerEnter(Collider& /*other*/) {}
  virtual void OnTriggerStay(Collider& /*other*/) {}
  virtual void OnTriggerExit(Collider& /*other*/) {}

  // The application.

  virtual void OnFocusChanged(bool /*focused*/) {}
  virtual void OnPauseChanged(bool /*paused*/) {}
  virtual void OnQuitting() {}
  /// After the new scene's `OnCreated` and `OnEnabled`, before its `Start`.
  virtual void OnSceneLoaded(const std::string& /*scene*/) {}

  /// Asks for `OnMoved`.
  void WatchMovement();
  /// The object's world placement has changed for the first time since it was last read. Take note
  /// and return: the change is still under way.
  virtual void OnMoved() {}

private:
  friend class Object;
  friend class Hooks;
  friend class Scene;
  friend class SceneFile;
  friend class ObjectCopier;
  friend struct RunningTask;

  const ClassInfo* classInfo = nullptr;
  SourcePlace place;
  /// Its index in each per-frame list, or a negative mark.
  std::array<int, 5> hookSlots{-1, -1, -1, -1, -1};
  /// Raised to stop all its tasks: each remembers the value at its start.
  int taskEpoch = 0;
  bool enabledSelf = true;
  bool created = false;
  bool started = false;
  bool live = false;
  bool destroyed = false;
  bool watchesMovement = false;
};
