#pragma once

#include "engine/Engine.h"
#include "state/story/eTask.h"

/// The mark on the task button that says a new task is waiting to be read.
class New_Task : public Component {
public:
  /// The last task whose text the player has seen.
  static eTask& shownTask;

protected:
  void OnEnabled() override;
  void Update() override;
};
