/*
 * Judges an object by place, mode and game state, then destroys, hides or shows it. Update makes
 * the first check once checkDelaySec has passed, and repeats it more than 0.2 seconds apart if
 * CanChange finds a condition that can vary. UpdateShow asks BelongsHere first, whose failure is
 * final, and then ConditionsHold, whose failure hides the object or, with destroyForAllConditions,
 * destroys it.
 */
#include "ui/conditions/ShowGameCondition.h"

#include "frame/platform/Platform.h"
#include "sea/MatchQueries.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "ui/UI.h"
#include "ui/conditions/GameConditionResult.h"
#include "world/openworld/OpenWorld.h"

COMPONENT(ShowGameCondition,
          FIELDS(showInBase, showInTown, showInMission, deleteInOpenWorld, showOnlyInMultiplayer, notShowInMultiplayer,
                 showOnlyIfShipyardAvailable, showOnlyIfWarehouseAvailable, showOnlyIfMoreShipsAvailable,
                 showOnlyIfMoreManifestsAvailable, showOnlyIfDamagedCurrentShip, showOnlyIfHaveShip,
                 showOnlyIfCallbackObject, showOnlyIfCallbackFunction, showOnlyIfCallbackParam,
                 notShowIfMultiplayerObserver, showOnlyIfKeyboardAvailable, notShowIfKeyboardAvailable,
                 showIfTaskGreaterOrEqual, checkDelaySec, destroyForAllConditions),
          MESSAGES(UpdateShowCondition, OnPrepareScreenshot));

namespace {

constexpr float kSecondsBetweenChecks = 0.2f;

/// One that has struck is no longer his.
bool HasLivingShip() {
  const Ship* ship = ShipControl::GetShip();
  return ship && ship->IsAlive() && ship->party != eParty::whiteFlag;
}

}  // namespace

void ShowGameCondition::OnCreated() {
  // An object that any failed condition would destroy is judged at once, without waiting for the
  // delay.
  if (destroyForAllConditions) UpdateShow(true);
}

// Set ahead of the clock: started at 10 with a delay of 1.5, the object has waited -0.5 at 11, and
// Update holds off until the number reaches 0.
void ShowGameCondition::Start() { lastCheckTime = Time::Real() + checkDelaySec; }

void ShowGameCondition::OnEnabled() {
  // Makes the next Update check without the usual wait, as the state may have changed while the
  // component was off. Before the first check this would cut the delay short.
  if (!firstCheck) lastCheckTime = 0;
}

void ShowGameCondition::Update() {
  const float waited = Time::Real() - lastCheckTime;
  // The first check ignores CanChange, so fixed conditions are judged too.
  if (firstCheck ? waited < 0 : waited <= kSecondsBetweenChecks || !CanChange()) return;
  firstCheck = false;
  lastCheckTime = Time::Real();
  UpdateShow(false);
}

void ShowGameCondition::OnPrepareScreenshot() {
  if (CanChange()) UpdateShow(false);
}

void ShowGameCondition::UpdateShow(bool atCreation) {
  if (!BelongsHere()) return object->Destroy();
  const bool show = ConditionsHold();
  if (!show && destroyForAllConditions) return object->Destroy();
  // At creation the object can only be destroyed; hiding is left to later checks.
  if (!atCreation) EnableCollidersAndRenderers(show);
}

bool ShowGameCondition::BelongsHere() const {
  if (deleteInOpenWorld && OpenWorld::Active()) return false;
  // During a match the first flag decides, otherwise the second.
  if (MultiplayerGame::instance ? notShowInMultiplayer : showOnlyInMultiplayer) return false;
  // One matching place is enough, and a mission is anywhere outside base and town.
  return (showInBase && Player::IsInBase()) || (showInTown && Player::IsInTown()) ||
         (showInMission && !Player::IsInBaseOrTown());
}

bool ShowGameCondition::ConditionsHold() const {
  if (showOnlyIfShipyardAvailable && !Player::GetShipyardManifestInThisBase()) return false;
  if (showOnlyIfWarehouseAvailable && !Player::GetWarehouseManifestInThisBase()) return false;
  if (showOnlyIfMoreShipsAvailable && Player::GetNumberOfCreatedShipsInThisArea() < 2) return false;
  if (showOnlyIfMoreManifestsAvailable && Player::GetNumberOfManifestsInThisArea() < 2) return false;
  if (showOnlyIfDamagedCurrentShip && !IsDamagedCurrentShip()) return false;
  if (showOnlyIfHaveShip && !HasLivingShip()) return false;
  if (showOnlyIfCallbackObject && !CheckShowOnlyIfCallback()) return false;
  if (notShowIfMultiplayerObserver && IsWatchingMatch()) return false;
  if (showOnlyIfKeyboardAvailable && !Platform::keyboardAvailable()) return false;
  if (notShowIfKeyboardAvailable && Platform::keyboardAvailable()) return false;
  return Player::task >= showIfTaskGreaterOrEqual;
}

bool ShowGameCondition::CanChange() const {
  // Place, mode and keyboard flags are not listed, so an object with only those is checked once by
  // Update. A new condition that can vary during play has to be added here as well as in
  // ConditionsHold.
  return showIfTaskGreaterOrEqual > eTask::welcome || showOnlyIfShipyardAvailable || showOnlyIfWarehouseAvailable ||
         showOnlyIfMoreShipsAvailable || showOnlyIfMoreManifestsAvailable || showOnlyIfDamagedCurrentShip ||
         showOnlyIfHaveShip || showOnlyIfCallbackObject || notShowIfMultiplayerObserver;
}

bool ShowGameCondition::CheckShowOnlyIfCallback() const {
  // The result starts as false, so the object stays hidden unless the receiver sets it.
  GameConditionResult question{.param = showOnlyIfCallbackParam};
  showOnlyIfCallbackObject->Send(showOnlyIfCallbackFunction, question);
  return question.result;
}

bool ShowGameCondition::IsDamagedCurrentShip() {
  const Ship* ship = ShipControl::GetShip();
  // Having no ship, or one without a manifest, counts as undamaged.
  return ship && ship->manifest && ship->manifest->IsShipDamaged();
}

void ShowGameCondition::Verify() const {
  // With all three unset BelongsHere is false everywhere, and the first check would destroy the
  // object.
  if (!showInBase && !showInTown && !showInMission) {
    ReportProblem("shown nowhere: set showInBase, showInTown or showInMission");
  }
  UI::VerifyMessage(*this, showOnlyIfCallbackObject, showOnlyIfCallbackFunction);
}
