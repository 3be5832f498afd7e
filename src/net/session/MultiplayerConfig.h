#pragma once

#include "net/session/MultiplayerGameConfig.h"

/// The tuning of multiplayer. What is not constant can be overridden by the configuration.
class MultiplayerConfig {
public:
  using Choices = std::vector<int>;

  // What the devices of a match send each other.
  static constexpr float positionPacketSendFrequency = 0.3f;  ///< Seconds between a ship's positions.
  static inline int positionPacketDelayedJumpTime = 1300;     ///< Milliseconds of silence after which a copy jumps.
  static constexpr float sendGamePacketsRatio = 0.1f;         ///< Seconds between event packets.
  static constexpr float sendReceivedDamageRatio = 1;         ///< Seconds between damage reports.

  // What the host can choose from.
  static inline const std::vector<eMultiGameType> gameTypes{
      eMultiGameType::eMultiGameTypePvP,        eMultiGameType::eMultiGameTypePvE,
      eMultiGameType::eMultiGameTypePortAttack, eMultiGameType::eMultiGameTypeRacing,
      eMultiGameType::eMultiGameTypeRoyale,     eMultiGameType::eMultiGameTypeBattleships};
  static constexpr eMultiGameType defaultGameType = eMultiGameType::eMultiGameTypePvP;
  static constexpr int minMap = 0;
  static constexpr int maxMap = 6;
  /// A racing choice is the map and the laps at one index.
  static inline const Choices racingMaps{10, 10, 10, 11, 11, 11, 12};
  static inline const Choices racingLaps{1, 3, 5, 1, 2, 3, 1};
  static inline const Choices playersCountPvP{2, 4, 6, 8, 10};
  static inline const Choices playersCountPvE{2, 3, 4, 5, 6};
  static inline const Choices playersCountPortAttack{2, 3, 4, 5};
  static inline const Choices playersCountRoyale{3, 4, 6, 8, 10};
  static inline const Choices playersCountRacing{2, 3, 4, 5, 6};
  static inline const Choices timeLimits{0, 5, 10, 20, 30};  ///< Minutes; 0 for none.
  static constexpr int defaultTimeLimit = 0;
  static inline const Choices timeLimitsBattleships{0, 5, 10, 15};  ///< Seconds a move; 0 for none.
  static constexpr int defaultTimeLimitBattleships = 10;
  static inline const Choices respawnCounts{0, 1, 2};
  static constexpr int defaultRespawnCount = 0;
  static constexpr int shipsTierAllowedDifference = 0;
  static inline bool usePlayerBans = false;

  // The computer's ships, for the room size at the same index.
  static inline Choices aiEnemiesPvECount{4, 5, 6, 8, 10};
  static inline const Choices aiEnemiesPortAttackCount{6, 9, 12, 15};

  // Rules.
  static inline int hitCannonsChance = 5;              ///< Percent of hull hits that also wreck a gun.
  static constexpr int timeStartGameBattleships = 60;  ///< Seconds for placing the fleet.
  static constexpr float delayedVictoryTime = 3;       ///< Seconds until a result is announced.
  static constexpr float outsideAllowedAreaMaxTimeSec = 60;
  static constexpr float outsideAllowedAreaRacingMaxTimeSec = 15;
  static inline int portAttackDestroyFortTimeSec = 600;
  static constexpr float portAttackFinishRange = 150;

  // The repairs that one ship may make in a match; in a port attack, by the number of players at its start.
  static constexpr int maxUsedRepairKits = 0;
  static constexpr int maxUsedRepairKitsRoyale = 1;
  static constexpr int maxUsedRepairKitsPortAttack_2p = 1;
  static constexpr int maxUsedRepairKitsPortAttack_3p = 1;
  static constexpr int maxUsedRepairKitsPortAttack = 1;
  static constexpr int maxUsedRepairWoodCraft = 10;
  static constexpr int maxUsedRepairWoodCraftRoyale = 15;
  static constexpr int maxUsedRepairWoodPortAttack_2p = 20;
  static constexpr int maxUsedRepairWoodPortAttack_3p = 15;
  static constexpr int maxUsedRepairWoodPortAttack = 10;
  static constexpr int maxUsedRepairSailCraft = 10;
  static constexpr int maxUsedRepairSailCraftRoyale = 15;
  static constexpr int maxUsedRepairSailCraftPortAttack_2p = 20;
  static constexpr int maxUsedRepairSailCraftPortAttack_3p = 15;
  static constexpr int maxUsedRepairSailCraftPortAttack = 10;
  static constexpr int maxUsedCannonRepair = 10;
  static constexpr int maxUsedCannonRepairRoyale = 15;
  static constexpr int maxUsedCannonRepairPortAttack_2p = 20;
  static constexpr int maxUsedCannonRepairPortAttack_3p = 15;
  static constexpr int maxUsedCannonRepairPortAttack = 10;

  // Names and clans.
  /// Besides ASCII letters and digits.
  static inline const std::string allowedCharactersInNames = " !@#$%^&*|_-=<>,.\"'?`~/\\";
  static constexpr int minNameLength = 4;
  static constexpr int maxNameLength = 15;
  static inline const std::string allowedClanTagCharacters =
      "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
  static constexpr int clanTagLengthMin = 2;
  static constexpr int clanTagLengthMax = 8;
  static constexpr int clanNameLengthMin = 5;
  static constexpr int clanNameLengthMax = 25;
  static constexpr int clanWWWLengthMax = 100;
  static inline const std::string clanTagMarkBeg = "[";
  static inline const std::string clanTagMarkEnd = "]";
  static constexpr int freeCreateClanExpLevel = 25;

  // Developer switches.
  static inline bool addDebugAmmo = false;
  static inline bool testStrongAIHit = false;

  static void StartupIninitialize();
  /// Takes the chat server and the overrides from the configuration, each time the multiplayer menu opens.
  static void SetupTidemarConfig();

  static const Choices& GetPlayersCount(eMultiGameType type);
  static int GetAllowedTiersDifference(eMultiGameType type);
  static bool IsPlayersInOneTeamGameType(eMultiGameType type);
  static int GetMaxClanMembersCount();
  static std::string ClanTag(const std::string& tag) { return clanTagMarkBeg + tag + clanTagMarkEnd; }
  static std::string AddClanToName(const std::string& name, const std::string& tag);
};
