#pragma once

#include "engine/Engine.h"

/// How the lists of players show a round-trip time: green, amber or red, and renewed once a second.
class PingDisplay {
public:
  /// Takes the thresholds from the configuration.
  PingDisplay();

  /// True once in each interval.
  bool IsDue();
  /// Empty for the local player, and while nothing has been measured.
  static std::string TextFor(int networkNum);
  void Show(Text& label, int networkNum) const;
  Color ColorFor(int milliseconds) const;

private:
  int pingDisplayLow;
  int pingDisplayMedium;
  double lastUpdatePingTime = 0;
};
