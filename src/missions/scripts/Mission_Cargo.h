#pragma once

#include <memory>

#include "engine/Engine.h"

class Manifest;

/// The salvage of floating cargo, among powder barrels and under the threat of a pirate. The player leaves when he
/// likes. The first one of a career is the sailing lesson.
class Mission_Cargo : public Component {
  enum class Progress { searching, found, taken };

  void Start() override { StartTask(Idle()); }
  Task Idle();
  Task OtherShip();
  Task Tutorial();
  const char* Order() const;
  void WarnOfTraps();
  void Succeed();

  Progress state = Progress::searching;
  std::shared_ptr<Manifest> lastSeen;  ///< What still floats, for as long as anything does.
};
