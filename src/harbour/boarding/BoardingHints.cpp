#include "harbour/boarding/BoardingHints.h"

#include "harbour/boarding/Ship_UI_Abordage.h"
#include "harbour/boarding/Ship_UI_Fight.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/hints/Said.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

namespace {

constexpr float kRemindSeconds = 15;
constexpr float kSternway = -0.3f;  ///< She lies with her bow to the wind.
constexpr float kNearRing = 1.5f;   ///< Times its radius: she is being brought alongside.

/// He has come near an enemy, but not side to side.
bool PassesTooWide(const Ship& ship) {
  constexpr float kNearMetres = 45;
  const Ship* enemy = ShipsManager::FindNearestShipEnemyParty(&ship);
  return enemy && enemy->IsAlive() && !ShipsManager::FindShipToFight(&ship) &&
         Distance(ship.object->Position(), enemy->object->Position()) < kNearMetres;
}

void Explain(const char* key, Message::Test isTrue, float secondsToNext = INFINITY) {
  // The first salvage and the first fight have lessons of their own on that line.
  if (Player::task == eTask::welcome || Player::task == eTask::destroyPirateShip) return;
  if (!MUI_data::Get(eCheck::showHelpers) || !IngameUI::IsVisible()) return;
  if (!Said::Before(key, secondsToNext)) Message::Tell(Trl::Get(key), std::move(isTrue));
}

bool HasNoButton() { return !Ship_UI_Abordage::buttonVisible; }

}  // namespace

void BoardingHints::ExplainDefiance(const Ship& ship) {
  // Who has the skill sees a fight button where the board button is missing.
  if (Player::upgrade.Has(eSkill::hooks)) {
    if (PassesTooWide(ship)) Explain("tBoardGrapnels", [] { return !Ship_UI_Fight::fight; });
    return;
  }
  if (Ship* enemy = ShipsManager::FindShipToFight(&ship)) {
    Explain(enemy->GetCrewCount() == 0 ? "tBoardDeserted" : "tBoardNotStruck",
            [resists = ShipRules::Resists(*enemy)] { return resists() && !Ship_UI_Fight::fight; });
  }
}

void BoardingHints::CallAboard(Ship& prize) {
  Message::Tell(Trl::Get("tBoardStruck"), [prize = Ref<Ship>(&prize)] {
    return prize && prize->IsAlive() && prize->party == eParty::whiteFlag && !Ship_UI_Abordage::abordage;
  });
}

void BoardingHints::ExplainApproach(const Ship& ship, bool isStill, float distance, float reach) {
  if (distance < reach) {
    // With her sails furled she is about to lie still by herself.
    if (ship.sailState != eSailState::none) Explain("tBoardTooFast", HasNoButton);
  } else if (distance < reach * kNearRing && isStill) {
    // Whoever waits here does not know what for.
    Explain(ship.currentSpeed < kSternway ? "tBoardDriftedOut" : "tBoardOutsideRing", HasNoButton, kRemindSeconds);
  }
}
