#pragma once

#include "engine/Engine.h"

enum class eMission;

/// The player's analytics switch, and the places where the game would report an event. No service
/// stands behind them: nothing is collected or sent.
class GameAnalytics : public Component {
public:
  static inline Ref<GameAnalytics> instance;

  bool analyticsEnabled = false;
  double startTime = 0;

  void OnCreated() override;
  void Start() override;

  static bool AreEnabledAnalytics();
  static void EnableAnalytics(bool enable);

  static void LogAnalyticsEvent(std::string_view /*eventCategory*/, std::string_view /*eventAction*/,
                                std::string_view /*eventLabel*/, int64_t /*value*/) {}
  static void LogMissionStarted(eMission) {}
  static void LogMissionVictory(eMission) {}
  static void LogMissionDefeat(eMission) {}
  static void LogMissionDraw(eMission) {}
  static void LogApplicationExit() {}
};
