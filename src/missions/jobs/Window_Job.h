#pragma once

#include "engine/Engine.h"

/// The tavern's offer of work. A running job goes on unless he takes another.
class Window_Job : public Component {
public:
  Ref<Text> text, terms;  ///< Who has a job reads there what becomes of it.
  Ref<Object> emblem;     ///< An icon for the kind of work.

  void Take();

private:
  void OnEnabled() override;
};
