#pragma once

#include "engine/Engine.h"

/// The harbour's button that buys one more mission. It goes away when the waters nearby have no room for another.
class AddMission : public Component {
public:
  void ClickAddMission();
};
