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
  /// Whether his errand hides every other place at sea until a port ends it, and with it what he has heard of them.
  static bool IsWordWasted();
  /// He has paid for word of it: the chart opens there, unless his errand hides the place, and rings it.
  static void PointOut(Mission& mission);
  /// The text on a place that he pays for. While he hunts a pirate, it says that the chart shows it afterwards.
  static std::string KeyForMarked(std::string key);

private:
  void OnCreated() override { StartTask(StartYielded()); }
  Task StartYielded();
};
