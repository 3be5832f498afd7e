#pragma once

#include "engine/Engine.h"

/// The tavern's offer of work. It is the player's job from the moment it is shown, so every way of closing the window
/// must call `Take` or `DontTake`.
class Window_Job : public Component {
public:
  Ref<Text> text;
  Ref<Object> emblem;  ///< An icon for the kind of work.

  void Take();
  void DontTake();

private:
  void OnEnabled() override;
};
