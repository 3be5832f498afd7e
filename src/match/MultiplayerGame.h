#pragma once

#include <span>

#include "engine/Engine.h"
#include "engine/core/Allowance.h"
#include "match/MatchRound.h"
#include "net/session/MultiplayerPlayer.h"

class BarrelTrap;
class CargoPickup;
class Manifest;
class NetSession;
enum class NetMessage : uint8_t;
enum class SessionDestroyCause;

/// The match controller. It lives, across scenes, from the making or joining of a room to the end of the match;
/// outside one, `instance` is empty. Every device runs the same controller, and the host's also settles teams,
/// parties, the start and removals.
///
/// Something that happens here is told to an `On...` or `Send...` operation, which sends a packet; the `Set...` or
/// `Receive_...` operation applies it on arrival. Each group below has a source file under controller/.
class MultiplayerGame : public Component, public MatchRound {
public:
  /// Records are shared: those of `allPlayersOnStart` see later changes and outlive a departure.
  using Roster = std::vector<std::shared_ptr<MultiplayerPlayer>>;

  static inline Ref<MultiplayerGame> instance;

  // The border of the area: templates of its buoys, and the metres between them.
  Ref<Object> allowedAreaLimitObject, allowedAreaLimitObject_Night;
  float allowedAreaLimitObjectDist = 100;

  std::shared_ptr<NetSession> session;  ///< Empty once the room is lost.
  bool isServer = false;
  int localPlayerNum = -1;
  int serverPlayerNum = -1;
  MultiplayerGameConfig gameConfig;
  Roster players;  ///< By network number.
  Roster allPlayersOnStart;
  bool isRevenge = false;
  bool sendChatToAll = true;  ///< The chat screens' choice; otherwise to the team.
  /// Without the floating origin.
  Vec3 gameAreaMin{-1500, 0, -1500}, gameAreaMax{1500, 0, 1500};

  // Life and the room's news: MultiplayerGame.cpp.

  void Init(const MultiplayerGameConfig& config);
  /// Ends the controller, if there is one, and then the networking.
  static void ShutdownNetwork();
  bool Is(eMultiGameType type) const { return gameConfig.gameType == type; }
  bool IsServer() const { return isServer; }
  bool IsClient() const { return !isServer; }
  bool IsLevelLoadingOrLoaded() const { return loadingLevel || levelLoaded; }
  bool IsGameStarted() const { return gameStarted; }
  /// In a race, only after the countdown.
  bool IsGameStartedCanSail() const;
  void SetRacingStarted() { racingStarted = true; }
  int GetPlayerRTT(int networkNum) const;
  void Event_hostMigrated(int newHostID);
  void Event_playerDisconnected(int playerID);
  void Event_destroyedSession(const NetSession& destroyed, SessionDestroyCause cause, int customParam);

  /// Drops a packet that is unknown, holds an impossible value, or is not the sender's to send: MatchPackets.cpp.
  void Event_receivePacket(int fromPlayerID, uint8_t packetType, std::span<const uint8_t> data);

  // Players, teams and parties: MatchRoster.cpp. A search gives null when there is none.

  MultiplayerPlayer* FindPlayer(int networkNum) const;
  MultiplayerPlayer* FindPlayerByParty(eParty party) const;
  MultiplayerPlayer* GetLocalPlayer() const { return FindPlayer(localPlayerNum); }
  MultiplayerPlayer* GetServerPlayer() const { return FindPlayer(serverPlayerNum); }
  /// The lowest-numbered player but the host, who decides results while the host is paused.
  MultiplayerPlayer* GetDeputyPlayer() const;
  static std::string GetNameWithClan(const MultiplayerPlayer* player);
  int CountPlayersInTeam(MultiplayerTeam team) const;
  bool AreAllPlayersReady() const;
  /// In a battle royale even a party and itself.
  bool ArePartiesEnemies(eParty party1, eParty party2) const;
  bool CanPlayerJoinClansOnlyGame(uint32_t accountUID, uint32_t clanId) const;
  void SetLocalPlayerTeam(MultiplayerTeam team);
  /// A guest can only ask, and only for himself.
  void SetPlayerTeam(int networkNum, MultiplayerTeam team, bool balanceTeams = true, bool sendChanges = true);
  /// Moves the latest to join until the teams differ by one at most; false when there was nothing to do.
  bool BalanceTeamsCount(const MultiplayerPlayer* exceptPlayer, bool sendChanges = true);

  // The lobby: MatchLobby.cpp.

  /// Does not hold without a ship, except in battleships.
  void SetLocalPlayerReady(bool ready);
  bool IsLocalPlayerReady() const;
  void SetLocalPlayerSelectedShip(int id, int idx, int uid, const std::string& save);
  int GetLocalPlayerSelectedShipsCount() const;
  std::shared_ptr<Manifest> GetSelectedShipManifestForShop() const;
  /// Tells the others what the shop has changed.
  void OnSetLocalPlayerShipCargo();
  void OnChangedLocalPlayer();
  /// For as long as the room lasts.
  void RemovePlayerFromSessionByHost(int playerNetworkNum);

  // The start: MatchStart.cpp.

  /// For the host, once enough players are all ready.
  void StartGame(bool revenge = false);
  /// 0 to 32767, alike on every device as long as all draw in the same order: never draw for a local reason.
  int Rand();
  float Rand0_1();
  /// The same for reefs and pickups.
  int ReefRand();
  float ReefRand0_1();

  // Keeping ships in step: MatchStepping.cpp.

  Ship* GetPlayerControlledShip(int networkNum) const;
  bool IsLocalPlayerObserver() const;
  Ship* GetOtherTeamShipToFollow() const;

  // What ships, forts and the weather report: MatchEvents.cpp. Positions leave out the floating origin.

  void OnShipSunk(Ship* ship, eParty hitByParty, bool respawned);
  void OnDestroyedShip(Ship* ship);
  void OnShipRespawn(Ship* ship, Vec3 pos, float angle);
  void OnRemovedPlayerShip(Ship* ship);
  void OnHitBatteryCannons(Ship* ship, int side, int hitIdx);
  void OnMoveMortar(Ship* ship, float angle);
  void OnUsesRum(Ship* ship);
  void OnThrowBarrel(Ship* ship, Vec3 pos, Quat rot, int barrelMultiplayerID, bool extra, bool oil);
  void OnExplodedBarrelTrap(BarrelTrap* barrel, bool bumWater);
  void OnPickedCargoPickup(CargoPickup* pickup);
  void OnCreateNextPickupCargo(int idxI, int multiplayerID);
  void SendFortHit(float damage, bool die, int hitCannonIdx);
  void SendChangeWeatherWind(float change);
  void SendPlayerRacingCheckpoint(int checkpointIndex, int laps, bool recreateCargoPickups);
  void SendCreateSecondWaveShips(int typeID, Vec3 posS, int multiID);
  void SendPortAttackCompleted();
  /// To everybody, the sender included, for a negative number.
  void SendBattleshipsPacket(int toPlayerNum, int p1, int p2, int p3, int p4, const std::string& p5);

  // Damage accounts: MatchDamage.cpp. A ship's owner applies hits, so only he can tell an attacker what they did.

  void AddReceivedHullDamage(Ship* hitShip, float damage, eParty byParty);
  void AddReceivedSailDamage(Ship* hitShip, float damage, eParty byParty);
  void AddReceivedCrewDamage(Ship* hitShip, float damage, eParty byParty);
  void AddDealtHullDamageOnPaused(Ship* hitShip, float damage, eParty byParty);
  void AddDealtSailDamageOnPaused(Ship* hitShip, float damage, eParty byParty);
  void AddDealtCrewDamageOnPaused(Ship* hitShip, float damage, eParty byParty);
  float GetTotalDealtDamage() const { return totalDealtDamage_hull + totalDealtDamage_sail + totalDealtDamage_crew; }

  // Results: MatchResults.cpp. These announce one; a player's first result stands.

  void OnPlayerLostShips(int playerNum, bool fromFinishedRacing);
  void OnPlayerDefeat(int playerNum, int wonPlayersCnt, int defeatedPlayersCnt);
  void OnPlayerVictory(int playerNum, int wonPlayersCnt, int defeatedPlayersCnt);
  void OnPlayerDraw(int playerNum);
  void OnPlayerReachedFinishPortAttack(int playerNum);
  void SetPlayerFinishedRacing(int playerNum, int place);

  /// A place in a race counts too. False for null, like the next.
  static bool IsPlayerVictoryDefeatOrDraw(const MultiplayerPlayer* player);
  static bool IsPlayerLostShipsVictoryDefeatOrDraw(const MultiplayerPlayer* player);
  bool IsLocalPlayerVictoryDefeatOrDraw() const { return IsPlayerVictoryDefeatOrDraw(GetLocalPlayer()); }
  bool IsLocalPlayerLostShipsVictoryDefeatOrDraw() const {
    return IsPlayerLostShipsVictoryDefeatOrDraw(GetLocalPlayer());
  }
  bool IsLocalPlayerVictory() const;
  bool IsLocalPlayerDraw() const;
  bool IsLocalPlayerReachedFinishPortAttack() const;

  // Rewards, the score, and the price of leaving: MatchScore.cpp.

  void AddThrowBarrel(bool extra) { ++(extra ? throwBarrelsExtraCount : throwBarrelsCount); }
  void AddThrowOil() { ++throwOilsCount; }
  /// What the result window showed or, for one who leaves before it, what his damage has earned.
  int GetExperienceToBank() const;
  /// The score board that this match counts for.
  int GetScoreTier() const;
  bool HaveScorePointsToSend(bool checkWasSend) const;
  /// Only the first call of a battle sends.
  void SendScoreToServer();
  /// Withholds the points of a match against somebody who was met a short while ago.
  void StartCheckPlayingWithRecentPlayersOrTheSameIP();
  bool IsExitGameWithoutWarning() const;
  bool IsExitGameWithoutPenalty() const;
  bool IsExitGameWithoutFairnessPenalty() const;
  /// How often a ship may be repaired at sea in each way.
  int GetMaxUsedRepairKits() const;
  int GetMaxUsedRepairWoodCraft() const;
  int GetMaxUsedRepairSailCraft() const;
  int GetMaxUsedCannonRepair() const;

  // The rematch: MatchRematch.cpp. All ask, all bank their result, all confirm, and the host starts again.

  bool IsRevengePossible() const;
  bool IsRevengeRequestedByAnyPlayer() const;
  bool IsRevengeRequestedByLocalPlayer() const;
  bool IsReadyStartRevengeByLocalPlayer() const;
  void RequestLocalPlayerRevenge();
  void SetReadyLocalPlayerRevenge();

  // Chat: MatchChat.cpp. One's own line is kept only when it comes back.

  void SendChat(const std::string& chat, bool teamOnly = false);
  void ReceiveChat(const std::string& from, const std::string& chat, bool teamOnly);

  // The allowed area: MatchArea.cpp.

  /// Reads the map's bounds and lays the border buoys.
  void AfterPlayerStartMissionMulti();
  bool IsPointOutsideAllowedArea(Vec3 pos, Vec3 margin = {}) const;

  // What counts as fighting: MatchAvoiding.cpp.

  void OnShipShoot(Ship* ship, Vec3 dir, bool mortar);
  void OnShipHit(Ship* hitShip, eParty hitByParty);

private:
  friend class MatchPackets;

  /// As a handler's first parameter: the sender, as the relay vouches for him, rather than a field of the payload.
  struct Sender {
    int networkNum = -1;
  };
  using DamageKind = float ReceivedMultiDamage::*;

  void OnCreated() override;
  void Start() override;
  void Update() override;
  void LateUpdate() override { StepStartRevenge(); }
  void OnSceneLoaded(const std::string& scene) override;
  void OnPauseChanged(bool paused) override;
  void OnQuitting() override;
  void OnDestroyed() override;

  void TakeSession();
  void RegisterEvents();
  void UnregisterEvents();
  static void OnClosedDisconnectedMessage(bool result);
  void Receive_ApplicationPause(int playerNum, bool paused);
  /// Reliably, and not at all without a session; defined in controller/Sending.h.
  template <NetMessage type, class Target, class... Values>
  void Send(Target target, const Values&... values);

  MultiplayerPlayer& AddPlayer(int networkNum);
  void DropPlayer(int networkNum);
  void UpdateParties();
  void SortClansIntoTeams(bool sendChanges);
  static void TellLobby();

  /// The host's goes to everybody with the next `StepSendRoster`.
  void SendPlayerInfo();
  void SendPlayerInfo(MultiplayerPlayer& player);
  void StepSendRoster();
  void SendRoster();
  void SendGameConfig();
  bool Admits(uint32_t accountUID, uint32_t clanId) const;
  void SetPlayerInfo(int networkNum, std::string name, uint32_t clanId, std::string clanTag, uint32_t accountUID,
                     eParty party, MultiplayerTeam team, std::string selectedShips, bool isReady, uint32_t seed);
  void SetGameConfig(int hour, bool allowStorm, int map, int playersCount, eMultiGameType gameType, bool reservedGame,
                     int timeLimit, bool clansOnlyGame, bool useMortars, bool portAttackMortarsDisable, bool speed2x,
                     int racingLaps, bool ammoDrops, int respawnCnt);
  void OnRemovedPlayer(int networkNum);
  void TurnAwayIfUnknown(int playerNetworkNum);
  void Receive_RemoveFromSessionByHost(int hostNum, int removedNum);

  void Receive_LoadLevel(std::string level, int rand, int reefRand, bool revenge);
  void LoadLevel(int rand, int reefRand);
  void AfterLoadLevelCallback();
  Task ShowWaitingForOtherPlayersInfo();
  void StepSendStartingLevel();
  void SetPlayerStartingLevel(int playerNum, int startingLevel);

  void StepSendGamePackets();
  bool SendEvents();
  bool SendPositions();
  void StepControlledShip();
  void OnSetControlledShip(int playerNum, int shipID);
  void SetPlayerEventsPacket(int playerNum, bool ai, std::string packetEvents);
  void Receive_SetPlayerEventsForClientPacket(int playerNum, std::string packetEvents);
  void SetPlayerPositionsPacket(int playerNum, int timeStamp, bool ai, int packetNum, std::string packetPositions);

  void ShowShipSunkMessage(eParty shipParty, eParty hitByParty, bool respawned);
  void Receive_SetDestroyedBarrelTrap(int barrelMultiplayerID, bool bumWater);
  void Receive_PickedCargoPickup(int pickupMultiplayerID);
  void Receive_CreateNextPickupCargo(int idxI, int pickupMultiplayerID);
  void Receive_FortHit(int senderNum, float damage, bool die, int hitCannonIdx);
  void Receive_ChangeWeatherWind(int senderNum, float change);
  void Receive_PlayerRacingCheckpoint(int playerNum, int checkpointIndex, int laps, bool recreateCargoPickups);
  void Receive_SecondWaveShip(int senderNum, int typeID, Vec3 position, int multiID);
  void Receive_SetPortAttackCompleted(bool completed);
  void Receive_BattleshipsPacket(Sender from, int p1, int p2, int p3, int p4, std::string p5);

  void BookReceived(const Ship* hitShip, float damage, eParty byParty, DamageKind kind, float& total);
  void BookDealtOnPaused(const Ship* hitShip, float damage, eParty byParty, DamageKind kind, float& total);
  void StepSendReceivedDamage(bool sendSomethingNow);
  template <NetMessage type>
  void SendDamageReports(std::vector<ReceivedMultiDamage>& accounts);
  void Receive_SetDealtDamage(ReceivedMultiDamage report);
  void Receive_SetReceivedOnPauseDamage(ReceivedMultiDamage report);

  /// Null for a stranger and for a player who has a result.
  MultiplayerPlayer* FindUndecided(int playerNum) const;
  MultiplayerPlayer* FindLosingShips(int playerNum, bool fromFinishedRacing) const;
  template <NetMessage type, class... Values>
  void AnnounceResult(int playerNum, Values... values);
  void SetPlayerLostShips(int playerNum, bool fromFinishedRacing);
  void SetPlayerDefeat(int playerNum, int wonPlayersCnt, int defeatedPlayersCnt);
  void SetPlayerVictory(int playerNum, int wonPlayersCnt, int defeatedPlayersCnt);
  void SetPlayerDraw(int playerNum);
  void SetPlayerReachedFinishPortAttack(int playerNum);
  void Receive_SetPlayerFinishedRacing(int playerNum, int place);
  void CalculateFinishMissionReward(bool victory, int wonPlayersCnt, int defeatedPlayersCnt, int racingPlace);

  void StepStartRevenge();
  void ResetAllOnRestart();
  void Receive_RequestingRevenge(int playerNum);
  void Receive_PrepareStartRevenge();
  void Receive_ReadyStartRevenge(int playerNum, std::string shipSave, uint32_t newHoldRand);

  void Receive_Chat(int senderNum, std::string nameWithClan, std::string text, bool teamOnly);

  void LayBorderMarkers() const;
  /// Empty while he is inside.
  std::optional<float> SecondsLeftOutside(const MultiplayerPlayer& player) const;
  void CheckPlayersOutsideAllowedArea();
  void CheckLocalPlayerOutsideAllowedArea();
  void Receive_SetOutsideAllowedArea(float secondsLeft);

  /// The player's ship, while she is afloat and he is still in the match.
  Ship* GetLocalShipInPlay() const;
  std::vector<Ship*> GetEnemiesOf(const Ship& ship) const;
  void LoadPvPAvoidingTuning(const Ship& ship);
  bool IsAvoidingAll(const Ship& ship, const std::vector<Ship*>& enemies) const;
  void ShortenPvPAvoidTimes();
  void CheckPvPAvoidingFight();
  void CheckRacingAvoidingRace();

  static inline bool insideShutdown = false;

  bool applicationIsQuiting = false;
  DateTime startScriptTime = DateTime::UtcNow();  ///< Position packets are stamped from here.
  std::vector<uint32_t> removedPlayersUIDs;
  std::set<int> playersTurnedAway;  ///< By network number. Each is told once.
  bool rosterChanged = false;
  Allowance rosters{4, 4};
  std::set<std::pair<int, uint8_t>> refusedPackets;  ///< By sender and type.

  // The rules against shirking. The times only ever shrink, also over a rematch.
  bool useCheckPvPAvoiding = false;
  bool useCheckRacingAvoiding = false;
  bool checkAvoidingShootTarget = false;
  bool loadedPvPAvoidingTuning = false;
  float minPvPDistCheckAvoiding = 0;
  float minPvPAvoidingAngle = 0;
  float stopPvPAvoidingAngle = 0;
  float maxPvPAvoidTime = 0;
  float warnPvPAvoidTime = 0;
};
