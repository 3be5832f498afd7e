#pragma once

#include "engine/Engine.h"

class MultiplayerRacingData;
struct MultiplayerPlayer;

/// The scene script of a match. It has the scene filled, keeps the clock, follows a race, and watches for the end by
/// the rules of the mode. Only one device decides results; battleships decides its own.
class Mission_Multiplayer : public Component {
public:
  static constexpr int countdownSec = 6;

  static inline Ref<Mission_Multiplayer> instance;
  /// A taken port is won only by sailing into it.
  static inline bool useReachedFinishPortAttack = true;

  bool portAttackCompleted = false;    ///< The fort and its ships are gone.
  int nextRacingCheckpointIndex = -1;  ///< For the local ship; -1 before the race and after her finish.
  Ref<MultiplayerRacingData> racingData;

  /// True for the host or, while he is paused, for his deputy.
  static bool CanCheckVictoryConditions();

  // Port attack.

  void OnCreateSecondWaveShip() { createdPortAttackSecondWave = true; }
  void ReceivePortAttackCompleted() { portAttackCompleted = true; }
  bool IsPortAttackCompleted() const { return portAttackCompleted; }

  // Racing: Racing.cpp. Each device follows its own ship through the gates and tells the others.

  /// The two ends of a gate, on the water.
  Vec3 GetCheckpointA(int idx) const;
  Vec3 GetCheckpointB(int idx) const;
  /// Where the local ship should steer.
  Vec3 GetCurrentCheckpointDirectionTarget() const;
  void ReceivePlayerRacingCheckpoint(int playerNum, int checkpointIndex, int laps, bool recreateCargoPickups);
  void UpdateRacingScoreInfo();
  void OnPlayerRemoved();
  /// The leader first; leaves out those who have passed no gate, or have left without finishing.
  static std::vector<const MultiplayerPlayer*> GetPlayersSortedByPosition();
  static MultiplayerPlayer* GetOtherPlayerNotFinishedRacing(bool selectLeading);
  static void SwitchFinishedPlayerToObserver();
  /// Half a lap behind the leader, and not even trying.
  bool IsPlayerShipAvoidingRacing() const;

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;

  Task IdleVictory();
  void TellOfLostConnection();
  void StartCheckOfMode();
  Task DelayVictory();
  Task CheckVictoryPvP();
  Task CheckVictoryPvE();
  Task CheckVictoryPortAttack();
  Task CheckVictoryRoyale();
  /// Whole seconds; empty while no clock runs.
  std::optional<int> SecondsLeft() const;
  void CheckTimeLimitOver() const;
  void DisplayTimeLimit() const;
  Task RunClock() const;
  static int CountShipsOf(const MultiplayerPlayer& player);
  static int CountPlayersShips();
  /// Those without a ship watch, as long as anybody sails on.
  static void BenchSunkPlayers();

  Task InitRacing();
  int GateCount() const;
  void StepRacing();
  void StepCountdown();
  void StepRacingCheckpoint();
  /// The gate to make for after this one, and the laps then completed; -1 after the last.
  std::pair<int, int> GateAfter(int gate, int laps) const;
  void PassGate();
  void ShowLap() const;
  void CheckVictoryRacing() const;
  static void ExitFinishedRacing(bool ret);

  bool delayedCallVictory = false;  ///< A decision is waiting to be announced.
  bool toldOfLostConnection = false;
  std::optional<DateTime> timeLimitStart;
  bool createdPortAttackSecondWave = false;

  int racingLapsCount = 1;
  int racingCurrLaps = 0;                      ///< Completed by the local ship.
  std::optional<Vec3> racingLastShipPosition;  ///< Without the floating origin.
  std::set<int> recreatedCargoPickupsAtLap;
  bool showingRacingScore = false;
  std::optional<DateTime> countdownStartTime;
};
