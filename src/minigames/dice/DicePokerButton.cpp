/*
 * Looks once a second whether the build, the place and the player's skill all allow the game, and
 * saves the career before the table's level is loaded.
 */
#include "minigames/dice/DicePokerButton.h"

#include "frame/platform/Platform.h"
#include "frame/startup/LoadingLevel.h"
#include "state/Player.h"

COMPONENT(DicePokerButton, FIELDS(entry), MESSAGES(SitDown));

bool DicePokerButton::IsAllowed() {
  const bool forbidden = Platform::iOS || (Platform::macOsStandalone && !Platform::steam);
  return !forbidden && Player::IsInTown() && Player::upgrade.Has(eSkill::dicePoker);
}

void DicePokerButton::SitDown() {
  Player::Save();
  LoadingLevel::LoadLevel("DicePoker", false);
}

Task DicePokerButton::Watch() {
  // Ends by itself once `entry` is gone.
  while (entry) {
    entry->SetActive(IsAllowed());
    co_await Seconds(1);
  }
}
