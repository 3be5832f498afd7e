#include "missions/scripts/Watchers.h"

#include "missions/scripts/Referee.h"
#include "sea/command/Consorts.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/ai/ShipAI.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/hints/Said.h"
#include "ui/text/Trl.h"

COMPONENT(Mission_ship);
COMPONENT(Mission_MapDefeat, FIELDS(closesMap));

namespace {

/// The chart stays closed while the ships of the scene appear.
constexpr float kSettlingSeconds = 4;
constexpr int kLooksOfLongChase = 40;
constexpr float kAdviseAgainSeconds = 180;

const Ship* NearestEnemy() {
  const Ship* own = ShipControl::GetShip();
  return own ? ShipsManager::FindNearestShipEnemyParty(own) : nullptr;
}

/// The nearest enemy wants no more of the fight, and makes off.
bool IsEnemyFleeing() {
  constexpr float kUnderWay = 1;  // metres a second
  const Ship* enemy = NearestEnemy();
  return enemy && enemy->aiShip && enemy->aiShip->type == eAI::escape && enemy->currentSpeed > kUnderWay;
}

/// For whoever may not leave because of an enemy who keeps running, as the key of a text.
std::string_view ChaseAdvice() {
  if (Referee::MayLeave() || !IsEnemyFleeing()) return {};
  if (ShipsManager::IsEnemyNear(*ShipControl::GetShip())) return "tMsgLongChase";
  return Consorts::Have(eAI::attack) ? "tMsgConsortChases" : "";
}

bool IsAnyStrangerAttacking() {
  return std::ranges::any_of(ShipsManager::GetShips(), [](const Ship* ship) {
    const bool stranger = ship && ship->party != eParty::player && ship->party != eParty::whiteFlag;
    return stranger && ship->aiShip && ship->aiShip->type == eAI::attack;
  });
}

}  // namespace

Task Mission_ship::Idle() {
  co_await Referee::UntilWon();
  Mission_UI::SetVictoryText(Trl::Get("tConvoyBeaten"));
  Mission_UI::Victory();
  Mission_UI::EnableMap();
}

Task Mission_MapDefeat::Idle() {
  co_await NextFrame();
  if (closesMap) Mission_UI::DisableMap();
  co_await Frames(Referee::kSettlingFrames);
  co_await Seconds(kSettlingSeconds);

  while (!IngameUI::IsVisible() || ShipControl::HasShips()) {
    if (closesMap) OpenMapWhenClear();
    co_await Seconds(1);
  }
  Mission_UI::Defeat();
}

void Mission_MapDefeat::OpenMapWhenClear() {
  const bool clear = Referee::MayLeave();
  clear ? Mission_UI::EnableMap() : Mission_UI::DisableMap();
  // She may be the faster ship, and nobody has to chase her for ever.
  if (clear && wasClose && IsEnemyFleeing() && !Said::Before("tMsgGotAway"))
    Message::Tell(Trl::Get("tMsgGotAway"), Referee::MayLeave);
  wasClose = !clear;
  AdviseOnChase();
}

void Mission_MapDefeat::AdviseOnChase() {
  const std::string_view advice = ChaseAdvice();
  looksAtHerStern = advice.empty() || IsAnyStrangerAttacking() ? 0 : looksAtHerStern + 1;
  if (looksAtHerStern >= kLooksOfLongChase && !Said::Before(advice, kAdviseAgainSeconds))
    Message::Tell(Trl::Get(advice), [=] { return ChaseAdvice() == advice; });
}
