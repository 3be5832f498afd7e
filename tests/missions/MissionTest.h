#pragma once

#include "engine/render/Text.h"
#include "harness/MoveFleet.h"
#include "missions/jobs/Job.h"
#include "missions/sea/Mission.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "support/EngineTest.h"

/// A career past its tutorial, with one ketch in Maracaibo, in the real sea scene on the real chart.
class MissionTest : public EngineTest {
protected:
  static constexpr int kTown = 101;
  static constexpr int kSpot = 260;

  MissionTest();

  /// Loads the scene anew, as after a voyage, and lets the area start.
  void Arrive(int area);
  /// Arrives at a mission of this kind.
  void Begin(eMission kind, int area = kSpot);

  static std::vector<Ship*> Strangers();
  static void SinkStrangers();
  void MoveAlongside(const Ship& other, float metres);

  bool WaitFor(std::string_view name, float seconds = 20);
  /// Whether some part of the screen shows the text of the key, up to its first placeholder or line break.
  static bool Says(std::string_view key);
  /// Waits for a message box with that text and closes it.
  bool Acknowledge(std::string_view key, float seconds = 20);
};
