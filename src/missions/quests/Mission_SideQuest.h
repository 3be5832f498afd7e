#pragma once

#include "engine/Engine.h"

class Ship;
enum class eParty;
enum class eQuestMissionType;

/// The fight of a side quest. It launches the ships that the player must protect, brings the enemy in wave by wave,
/// and tells the quest when it is won or lost.
class Mission_SideQuest : public Component {
  void Start() override { StartTask(StartYielded()); }
  Task StartYielded();
  void LaunchWards(const std::vector<int>& types, const std::vector<std::string>& nameKeys, eParty party);
  Task Idle();
  /// True when the fight is over.
  bool Judge();
  bool HasEnoughPrizes() const;
  bool IsWaveOver() const;
  bool IsWardLost() const;
  void JudgeLastWave() const;

  eQuestMissionType questType{};
  int enemiesCount = 0;  ///< Of the first wave.
  int captureMinCount = -1;
  /// The ships to escort or to rescue, and the flag that they must keep flying.
  std::vector<Ref<Ship>> wards;
  eParty wardsParty{};
  int wave = 0;
  int wavesCnt = 0;
  bool oneShipRemainingForNextWave = false;
};
