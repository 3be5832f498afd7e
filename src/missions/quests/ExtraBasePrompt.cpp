/*
 * Shows the notice exactly when the reward is an extra base, checked at each enabling.
 */
#include "missions/quests/ExtraBasePrompt.h"

#include "missions/quests/SideQuestsManager.h"

COMPONENT(ExtraBasePrompt, FIELDS(notice));

void ExtraBasePrompt::OnEnabled() { SetActive(notice, SideQuestsManager::IsSelectingExtraBaseAsReward()); }
