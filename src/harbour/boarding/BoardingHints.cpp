#include "harbour/boarding/BoardingHints.h"

#include "harbour/boarding/Ship_UI_Fight.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

namespace {

constexpr float kExplainSeconds = 6;
constexpr float kRemindSeconds = 15;
constexpr float kNeverAgain = 1e6f;
constexpr float kSternway = -0.3f;  ///< She lies with her bow to the wind.
constexpr float kNearRing = 1.5f;   ///< Times its radius: she is being brought alongside.

/// He has come near an enemy, but not side to side.
bool PassesTooWide(const Ship& ship) {
  constexpr float kNearMetres = 45;
  const Ship* enemy = ShipsManager::FindNearestShipEnemyParty(&ship);
  return enemy && enemy->IsAlive() && !ShipsManager::FindShipToFight(&ship) &&
         Distance(ship.object->Position(), enemy->object->Position()) < kNearMetres;
}

}  // namespace

void BoardingHints::ExplainDefiance(const Ship& ship) {
  // Who has the skill sees a fight button where the board button is missing.
  if (Player::upgrade.Has(eSkill::hooks)) {
    if (PassesTooWide(ship)) Explain("tBoardGrapnels", kNeverAgain);
    return;
  }
  Ship* enemy = ShipsManager::FindShipToFight(&ship);
  if (!enemy || !Explain(enemy->GetCrewCount() == 0 ? "tBoardDeserted" : "tBoardNotStruck", kNeverAgain)) return;
  defiant = enemy;
  toldOfStriking = false;
  defiantUntil = Time::Now() + kExplainSeconds;
}

void BoardingHints::WatchDefiant() {
  if (Time::Now() >= defiantUntil) return;
  const bool inReach = defiant && defiant->IsAlive() && !Ship_UI_Fight::fight;
  const bool struck = inReach && defiant->party == eParty::whiteFlag;
  if (inReach && struck == toldOfStriking) return;
  toldOfStriking = struck;
  defiantUntil = struck ? Time::Now() + kExplainSeconds : 0;
  struck ? Message::Show(Trl::Get("tBoardStruck"), kExplainSeconds) : End();
}

void BoardingHints::End() {
  for (const char* key : {"tBoardNotStruck", "tBoardDeserted", "tBoardGrapnels", "tBoardStruck", "tBoardTooFast",
                          "tBoardDriftedOut", "tBoardOutsideRing"}) {
    Message::Hide(Trl::Get(key));
  }
}

void BoardingHints::ExplainApproach(const Ship& ship, bool isStill, float distance, float reach) {
  if (distance < reach) {
    // With her sails furled she is about to lie still by herself.
    if (ship.sailState != eSailState::none) Explain("tBoardTooFast", kNeverAgain);
  } else if (distance < reach * kNearRing && isStill) {
    // Whoever waits here does not know what for.
    Explain(ship.currentSpeed < kSternway ? "tBoardDriftedOut" : "tBoardOutsideRing", kRemindSeconds);
  }
}

bool BoardingHints::Explain(const char* key, float secondsToNext) {
  // The first salvage has a lesson of its own on that line.
  if (!MUI_data::Get(eCheck::showHelpers) || !IngameUI::IsVisible() || Player::task == eTask::welcome) return false;
  double& silentUntil = explained[key];
  if (Time::Now() < silentUntil) return false;
  silentUntil = Time::Now() + secondsToNext;
  Message::Show(Trl::Get(key), kExplainSeconds);
  return true;
}
