#pragma once

#include <string>

/// The tuning of multiplayer.
class MultiplayerConfig {
public:
  static inline float positionPacketSendFrequency = 0.3f;  ///< Seconds.
  static inline int positionPacketDelayedJumpTime = 1300;  ///< Milliseconds.
  static inline float sendGamePacketsRatio = 0.1f;         ///< Seconds.
  static inline int hitCannonsChance = 5;                  ///< Percent.
  static inline float portAttackFinishRange = 150;
  static inline bool usePlayerBans = false;
  static inline const std::string clanTagMarkBeg = "[";
  static inline const std::string clanTagMarkEnd = "]";

  // Developer switches.
  static inline bool addDebugAmmo = false;
  static inline bool testStrongAIHit = false;

  static void StartupIninitialize();
  static std::string ClanTag(const std::string& tag) { return clanTagMarkBeg + tag + clanTagMarkEnd; }
};
