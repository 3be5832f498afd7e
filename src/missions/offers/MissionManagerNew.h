#pragma once

#include "engine/Engine.h"

class Mission;

/// Sees to it that the chart is never empty: a captain who reaches port without a mission is given one or two.
class MissionManagerNew : public Component {
public:
  /// Of a kind that suits the player's progress. Null when no spot nearby is free.
  static std::shared_ptr<Mission> AddMission();
  /// The mission that rumour number `b` tells of, put on the chart; null as above.
  static std::shared_ptr<Mission> Rummors(int b);
  /// While he escorts a merchant, hunts a pirate or is on a quest, the chart shows nothing else.
  static bool IsCaptainBusy();

private:
  void OnCreated() override { StartTask(StartYielded()); }
  Task StartYielded();
};
