#pragma once

#include "engine/Engine.h"

enum class eParty;

ENUM(eMission, empty, intercept, fight, convoy, fightForBase, meetPirates, attackTown, smuggler, cargo, isBase, town,
     multiplayer, helpMerchant, killPirates, taxShip, siege, meetPatrol, protectTown, slaveShip, captureShip,
     sideQuest);

/// What waits for the player in an area: its kind, the other side and their ships.
class Mission {
public:
  eMission type = eMission::empty;
  int area = -1;
  eParty party{};
  std::vector<int> ships;  ///< Ship type ids in spawn order.
  Vec3 posE{};             ///< Where enemy and escorted ships appear.
  Vec3 posC{};             ///< Where floating cargo appears.

  void Generate(int a, eMission t);
  bool In(int a) const { return area == a; }
  void ClearShips() { ships.clear(); }
  std::string GetDescription() const;
  int PiratesReward() const;

  // In the sea scene.
  void StartMission();
  void StartSideQuestsWave(int num);
  void OnOffsetPositions(Vec3 offset);
  static int GetMilitaryColor(eParty party);

  // The save field.
  std::string GetSaveString() const;
  /// False, with nothing changed, for a malformed field.
  bool LoadFromString(std::string_view str);
};
