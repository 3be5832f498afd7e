#pragma once

#include "engine/Engine.h"

class Ship;
enum class eParty;

/// Damage that one party has yet to be told of.
struct ReceivedMultiDamage {
  eParty byParty{};
  float hull = 0;
  float sail = 0;
  float crew = 0;
};

/// All that the match controller knows of one battle, and forgets for a rematch. Times are game time.
struct MatchRound {
  // The phase.
  bool loadingLevel = false;
  bool levelLoaded = false;
  bool gameStarted = false;  ///< Every player has loaded the level.
  bool racingStarted = false;
  bool restartingRevenge = false;  ///< From the agreement on a rematch until its level has loaded.
  bool rewardStored = false;       ///< In the save.
  bool playerDisconnectedBeforeGameStarted = false;
  bool disconnectedFromServer = false;
  bool showingWaitForOtherPlayersInfo = false;

  // The states of the two shared random sequences.
  uint32_t holdRand = 0;
  uint32_t holdReefRand = 0;

  // What was last sent.
  double startingLastPackedTime = 0;
  double lastEventsPacketTime = 0;
  int lastPlayerPositionPacketNum = 0;
  int lastAIPositionPacketNum = 0;
  int lastControlledShip = -1;  ///< Her multiplayer id.

  // Damage to report: what our ships took, by attacker, and what we did to paused players, by victim.
  std::vector<ReceivedMultiDamage> receivedDamage;
  std::vector<ReceivedMultiDamage> receivedOnPauseDamage;
  bool newReceivedDamage = false;
  bool newReceivedOnPausedDamage = false;
  double lastSendDamageTime = 0;
  double lastSendOnPauseDamageTime = 0;

  // The local player's tally.
  float totalDealtDamage_hull = 0;
  float totalDealtDamage_sail = 0;
  float totalDealtDamage_crew = 0;
  float totalReceivedDamage_hull = 0;
  float totalReceivedDamage_sail = 0;
  float totalReceivedDamage_crew = 0;
  int throwBarrelsCount = 0;
  int throwBarrelsExtraCount = 0;
  int throwOilsCount = 0;

  // His reward.
  int finishMissionDamageRewardGold = 0;
  int finishMissionVictoryRewardGold = 0;
  int finishMissionVictoryMultiplication = 0;
  int finishMissionTotalRewardGold = 0;
  int finishMissionScorePoints = 0;
  int finishMissionExperiencePoints = 0;
  int finishMissionTournamentPoints = 0;
  bool notSendMissionScorePoints = false;
  bool notSendMissionTournamentPoints = false;
  bool scoreWasSendToServer = false;

  std::vector<std::string> chatLines;  ///< "Name[TAG]: text", oldest first.
  std::vector<bool> chatLinesForTeamOnly;

  // Leaving the area.
  bool showingOutsideAreaWarning = false;
  float receivedOutsideAllowedAreaLeftTime = -1;  ///< The seconds that the others still give us; -1 for no word.
  double receivedOutsideAllowedAreaLastTime = 0;

  // Shirking the fight or the race.
  double lastPvPHitTime = 0;  ///< Both are 0 once they have been taken into account.
  double lastPvPShootTime = 0;
  bool lastPvPAvoidingAllEnemies = false;
  float pvpAvoidingTimeSum = 0;
  bool showingPvPAvoidingWarning = false;
  int avoidingWarningCount = 0;
  int avoidingReduceTimeCnt = 0;
  float racingAvoidingTimeSum = 0;
  bool showingRacingAvoidingWarning = false;
};
