#pragma once

#include "engine/Engine.h"

enum class eAI;

/// The chase of a single fleeing ship. If it drags on, a warship comes to her aid.
class Chase : public Component {
protected:
  /// An empty key shows no opening box.
  void Begin(const std::string& openingKey, eAI rescuerBehaviour);

private:
  Task Idle(std::string openingKey);
  Task OtherShip(eAI behaviour);

  bool finished = false;
};

/// The chase of a merchantman.
class Mission_Intercept : public Chase {
  void Start() override;
};

/// The chase of a slaver, whose rescuer never backs down.
class Mission_SlaveShip : public Chase {
  void Start() override;
};
