#pragma once

#include "engine/Engine.h"

enum class eParty;

ENUM(eMission, empty, intercept, fight, convoy, fightForBase, meetPirates, attackTown, smuggler, cargo, isBase, town,
     multiplayer, helpMerchant, killPirates, taxShip, siege, meetPatrol, protectTown, slaveShip, captureShip,
     sideQuest);

/// What waits for the player in an area: its kind, the other side and their ships. The career generates and saves it;
/// when the fleet arrives it launches its ships and the script that referees its kind.
class Mission {
public:
  eMission type = eMission::empty;
  int area = -1;
  eParty party{};          ///< The enemy, or the client of a governor's mission.
  std::vector<int> ships;  ///< Ship type ids in spawn order.
  /// The first wave of a quest's fight, with which it begins anew for whoever has left it.
  std::vector<int> firstWave;
  Vec3 posE{};           ///< Where enemy and escorted ships appear.
  Vec3 posC{};           ///< Where floating cargo appears.
  bool paidFor = false;  ///< The player has bought word of it. Not saved.

  void Generate(int a, eMission t);
  void GenerateFightForBase();
  bool In(int a) const { return area == a; }
  void ClearShips() { ships.clear(); }
  /// Reseeds the shared generator, so that a mission always reads the same.
  std::string GetDescription() const;
  int PiratesReward() const;
  /// Whether only a nation's privateers hear of it, from her governors.
  bool IsGovernors() const;

  // In the sea scene.
  void StartMission();
  void SpawnMissionShips(int waveNum);
  void StartSideQuestsWave(int num);
  void OnOffsetPositions(Vec3 offset);
  /// The paint scheme of a warship. A match passes a number from its shared sequence.
  static int GetMilitaryColor(eParty party);
  static int GetMilitaryColor(eParty party, int rand);

  // The save field.
  std::string GetSaveString() const;
  /// False, with nothing changed, for a malformed field.
  bool LoadFromString(std::string_view str);
};
