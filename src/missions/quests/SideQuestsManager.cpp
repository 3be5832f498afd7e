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
