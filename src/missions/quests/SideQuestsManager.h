#pragma once

#include "engine/Engine.h"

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
};
