#include "missions/quests/SideQuestsManager.h"

COMPONENT(SideQuestsManager);

std::string SideQuestsManager::GetSaveString() {
  // TODO
  return "0";
}

void SideQuestsManager::LoadFromString(std::string_view) {
  // TODO
}

void SideQuestsManager::ClearAllMembers() {
  // TODO
}

bool SideQuestsManager::IsLockedPortugalParole() {
  // TODO
  return false;
}

bool SideQuestsManager::ActiveQuestJob_IsMissionEscort() {
  // TODO
  return false;
}

bool SideQuestsManager::ActiveQuestJob_OnVictory() {
  // TODO
  return false;
}

bool SideQuestsManager::ActiveQuestJob_OnDefeat() {
  // TODO
  return false;
}

bool SideQuestsManager::IsSelectingExtraBaseAsReward() {
  // TODO
  return false;
}

void SideQuestsManager::OnSelectedExtraBaseAsReward(int) {
  // TODO
}

int SideQuestsManager::GetShowGiverTownOnMap() {
  // TODO
  return -1;
}

bool SideQuestsManager::IsEnabledQuestsGiverTown(int) {
  // TODO
  return false;
}

bool SideQuestsManager::ActiveQuestJob_IsMissionFindTreasure() {
  // TODO
  return false;
}

bool SideQuestsManager::ActiveQuestJob_IsMissionAttackTown(int) {
  // TODO
  return false;
}

std::string SideQuestsManager::ActiveQuestJob_DescriptionText() {
  // TODO
  return "";
}
