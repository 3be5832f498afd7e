#pragma once

#include "engine/Engine.h"

enum class eAI;
enum class eParty;

/// Keeps the side quests: which are solved, which is active, and what they have locked.
class SideQuestsManager : public Component {
public:
  static inline Ref<SideQuestsManager> instance;

  // The save field.
  static std::string GetSaveString();
  static void LoadFromString(std::string_view save);
  static void ClearAllMembers();

  static bool IsLockedPortugalParole();

  // The active quest. A result hook answers true when the quest shows a dialog of its own.
  static bool ActiveQuestJob_IsMissionEscort();
  static bool ActiveQuestJob_OnVictory();
  static bool ActiveQuestJob_OnDefeat();

  static bool IsSelectingExtraBaseAsReward();
  static void OnSelectedExtraBaseAsReward(int area);
  static int GetShowGiverTownOnMap();
  static bool IsEnabledQuestsGiverTown(int area);
  static bool ActiveQuestJob_IsMissionFindTreasure();
  static bool ActiveQuestJob_IsMissionAttackTown(int area);
  static std::string ActiveQuestJob_DescriptionText();
  static bool IsDisabledBaseSiege();
  static void ActiveQuestJob_Clear();
  static std::string ActiveQuestJob_Check();
  static std::string ActiveQuestJob_LocationText();
  static bool ActiveQuestJob_IsOnMission();
  static bool ActiveQuestJob_IsMissionCapture();
  static bool ActiveQuestJob_IsMissionSailToTown();
  static bool ActiveQuestJob_IsOneShipRemainingForNextWave();
  static bool ActiveQuestJob_IsMissionAttackTown();
  static std::vector<int> ActiveQuestJob_GetMissionEnemyShips(int wave);
  static int ActiveQuestJob_GetMissionEnemyShipsWavesCount();
  static eParty ActiveQuestJob_GetMissionEnemyParty();
  static eAI ActiveQuestJob_GetMissionEnemyAIBehaviour();
  static void ActiveQuestJob_ShowIntermediateDialog(int num);

  static bool ActiveQuestJob_IsMissionSailToTown(int area);
  static eParty ActiveQuestJob_GetEscortedParty();
  static std::vector<int> ActiveQuestJob_GetEscortedShips();
  static std::vector<std::string> ActiveQuestJob_GetEscortedShipsNames();
  static int ActiveQuestJob_GetMissionFindTreasureDifficulty();
  static int ActiveQuestJob_GetRandomSeedFromQuest();
  static void ActiveQuestJob_FoundTreasureOnIsland();
  static bool ActiveQuestJob_FailedTreasureOnIsland();
};
