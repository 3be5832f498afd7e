#pragma once

#include "engine/Engine.h"
#include "net/session/MultiplayerPlayer.h"

class BarrelTrap;
class CargoPickup;
class Manifest;
class Ship;

/// The match controller. It lives from the making or joining of a room to the end of the match;
/// outside one, `instance` is empty.
class MultiplayerGame : public Component {
public:
  static inline Ref<MultiplayerGame> instance;

  bool isServer = false;
  int localPlayerNum = -1;
  int serverPlayerNum = -1;
  bool gameStarted = false;
  MultiplayerGameConfig gameConfig;
  std::vector<std::shared_ptr<MultiplayerPlayer>> players;  ///< By network number.
  std::vector<std::shared_ptr<MultiplayerPlayer>> allPlayersOnStart;
  bool isRevenge = false;
  bool restartingRevenge = false;
  std::vector<std::string> chatLines;
  std::vector<bool> chatLinesForTeamOnly;

  // The local player's tally.
  float totalDealtDamage_hull = 0;
  float totalDealtDamage_sail = 0;
  float totalDealtDamage_crew = 0;
  float totalReceivedDamage_hull = 0;
  float totalReceivedDamage_sail = 0;
  float totalReceivedDamage_crew = 0;
  int finishMissionDamageRewardGold = 0;
  int finishMissionVictoryRewardGold = 0;
  int finishMissionVictoryMultiplication = 0;
  int finishMissionTotalRewardGold = 0;
  int finishMissionScorePoints = 0;
  int finishMissionExperiencePoints = 0;
  int finishMissionTournamentPoints = 0;

  void Init(const MultiplayerGameConfig& config);
  void SetLocalPlayerSelectedShip(int id, int idx, int uid, const std::string& save);
  bool IsLevelLoadingOrLoaded() const;

  // Players and sides.
  MultiplayerPlayer* FindPlayer(int networkNum) const;
  MultiplayerPlayer* GetLocalPlayer() const;
  MultiplayerPlayer* GetServerPlayer() const;
  MultiplayerPlayer* FindPlayerByParty(eParty party) const;
  static std::string GetNameWithClan(const MultiplayerPlayer* player);
  int GetPlayerRTT(int networkNum) const;
  bool ArePartiesEnemies(eParty party1, eParty party2) const;
  bool IsLocalPlayerObserver() const;
  Ship* GetOtherTeamShipToFollow() const;
  std::shared_ptr<Manifest> GetSelectedShipManifestForShop() const;
  int GetLocalPlayerSelectedShipsCount() const;

  // The start and the battle area.
  void AfterPlayerStartMissionMulti();
  bool IsGameStarted() const { return gameStarted; }
  bool IsGameStartedCanSail() const;
  bool IsPointOutsideAllowedArea(Vec3 pos, Vec3 margin = {}) const;

  // How many repairs at sea of each kind one ship may make.
  int GetMaxUsedRepairKits() const;
  int GetMaxUsedRepairWoodCraft() const;
  int GetMaxUsedRepairSailCraft() const;
  int GetMaxUsedCannonRepair() const;

  // Random numbers that come out alike on every device.
  int Rand();
  float Rand0_1();
  int ReefRand();
  float ReefRand0_1();

  // What ships report.
  void OnShipShoot(Ship* ship, Vec3 dir, bool mortar);
  void OnShipHit(Ship* ship, eParty hitByParty);
  void OnShipSunk(Ship* ship, eParty hitByParty, bool respawned);
  void OnDestroyedShip(Ship* ship);
  void OnShipRespawn(Ship* ship, Vec3 pos, float angle);
  void OnRemovedPlayerShip(Ship* ship);
  void OnHitBatteryCannons(Ship* ship, int side, int index);
  void OnMoveMortar(Ship* ship, float angle);
  void OnUsesRum(Ship* ship);
  void OnThrowBarrel(Ship* ship, Vec3 pos, Quat rot, int id, bool extra, bool oil);
  void AddThrowBarrel(bool extra);
  void AddThrowOil();
  void OnExplodedBarrelTrap(BarrelTrap* barrel, bool bumWater);
  void OnPickedCargoPickup(CargoPickup* pickup);
  void SendFortHit(float damage, bool die, int hitCannonIdx);
  void SendChangeWeatherWind(float degrees);

  // Damage accounts.
  void AddReceivedHullDamage(Ship* ship, float amount, eParty byParty);
  void AddReceivedSailDamage(Ship* ship, float amount, eParty byParty);
  void AddReceivedCrewDamage(Ship* ship, float amount, eParty byParty);
  void AddDealtHullDamageOnPaused(Ship* ship, float amount, eParty byParty);
  void AddDealtSailDamageOnPaused(Ship* ship, float amount, eParty byParty);
  void AddDealtCrewDamageOnPaused(Ship* ship, float amount, eParty byParty);

  // Leaving, the score and the rematch.
  bool IsExitGameWithoutWarning() const;
  bool IsExitGameWithoutPenalty() const;
  bool IsExitGameWithoutFairnessPenalty() const;
  bool HaveScorePointsToSend(bool checkWasSend) const;
  void SendScoreToServer();
  bool IsRevengePossible() const;
  bool IsRevengeRequestedByAnyPlayer() const;
  bool IsRevengeRequestedByLocalPlayer() const;
  bool IsReadyStartRevengeByLocalPlayer() const;
  void RequestLocalPlayerRevenge();
  void SetReadyLocalPlayerRevenge();
  static void ShutdownNetwork();

  void OnPlayerReachedFinishPortAttack(int networkNum);
};
