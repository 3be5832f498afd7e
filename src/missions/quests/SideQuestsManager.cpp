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

bool SideQuestsManager::IsDisabledBaseSiege() {
  // TODO
  return false;
}

void SideQuestsManager::ActiveQuestJob_Clear() {
  // TODO
}

std::string SideQuestsManager::ActiveQuestJob_Check() {
  // TODO
  return {};
}

std::string SideQuestsManager::ActiveQuestJob_LocationText() {
  // TODO
  return {};
}

bool SideQuestsManager::ActiveQuestJob_IsOnMission() {
  // TODO
  return false;
}

bool SideQuestsManager::ActiveQuestJob_IsMissionCapture() {
  // TODO
  return false;
}

bool SideQuestsManager::ActiveQuestJob_IsMissionSailToTown() {
  // TODO
  return false;
}

bool SideQuestsManager::ActiveQuestJob_IsOneShipRemainingForNextWave() {
  // TODO
  return false;
}

bool SideQuestsManager::ActiveQuestJob_IsMissionAttackTown() {
  // TODO
  return false;
}

std::vector<int> SideQuestsManager::ActiveQuestJob_GetMissionEnemyShips(int) {
  // TODO
  return {};
}

int SideQuestsManager::ActiveQuestJob_GetMissionEnemyShipsWavesCount() {
  // TODO
  return 0;
}

eParty SideQuestsManager::ActiveQuestJob_GetMissionEnemyParty() {
  // TODO
  return {};
}

eAI SideQuestsManager::ActiveQuestJob_GetMissionEnemyAIBehaviour() {
  // TODO
  return {};
}

void SideQuestsManager::ActiveQuestJob_ShowIntermediateDialog(int) {
  // TODO
}

bool SideQuestsManager::ActiveQuestJob_IsMissionSailToTown(int) {
  // TODO
  return false;
}

eParty SideQuestsManager::ActiveQuestJob_GetEscortedParty() {
  // TODO
  return {};
}

std::vector<int> SideQuestsManager::ActiveQuestJob_GetEscortedShips() {
  // TODO
  return {};
}

std::vector<std::string> SideQuestsManager::ActiveQuestJob_GetEscortedShipsNames() {
  // TODO
  return {};
}

int SideQuestsManager::ActiveQuestJob_GetMissionFindTreasureDifficulty() {
  // TODO
  return 0;
}

int SideQuestsManager::ActiveQuestJob_GetRandomSeedFromQuest() {
  // TODO
  return 0;
}

void SideQuestsManager::ActiveQuestJob_FoundTreasureOnIsland() {
  // TODO
}

bool SideQuestsManager::ActiveQuestJob_FailedTreasureOnIsland() {
  // TODO
  return false;
}
