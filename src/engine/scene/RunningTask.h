#pragma once

#include "engine/scene/Component.h"

/// A started task as the frame loop sees it: who owns it and what it waits for.
struct RunningTask {
  /// The moments of a frame at which tasks go on.
  enum class Moment { afterPhysicsStep, afterUpdate, endOfFrame };

  static TaskHandle Start(Component& owner, Task task);
  static void ResumeDue(Moment moment);
  /// Frees the tasks that have ended or lost their owner.
  static void Sweep();

  RunningTask(Component& owner, Task task);
  bool IsAlive() const;
  bool IsDue(Moment moment) const;
  void Resume();

  Task root;
  /// The innermost awaited task: the one that paused.
  Task::Handle paused;
  Ref<Component> owner;
  int epoch;
  bool stopped = false;

  Pause::Kind waitsFor = Pause::Kind::frames;
  double until = 0;
  int pausedInFrame = 0;
};
