/*
 * Fills the map's description window for a place or for a ship away on a mission of her own.
 * OffersFor turns a place and the player's state into a set of flags, and Show writes title and
 * text and switches the buttons by them. The callers set the remaining controls after Show, since
 * it hides the return button. The ship last shown is remembered for the message that calls her
 * back.
 */
#include "world/map/DescriptionWindow.h"

#include "engine/render/Text.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/factions/Reputation.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(DescriptionWindow,
          FIELDS(locationName, locationDescr, buttonStart, buttonSwitchToTown, buttonAttackTown, buttonNoAttackTown,
                 buttonSelectTownAsNewBase, buttonReturnFromIndependentMission, buttonNoMapPort, checkboxSailOptimal),
          MESSAGES(ReturnShipFromIndependentMission));

namespace {

bool MaySailTo(const Location& place) {
  const bool onQuest = Player::job.GetJobType() == eJob::sideQuest;
  // Refused ahead of the grounds below, which would otherwise let him sail peacefully into the
  // town he is to attack.
  if (onQuest && SideQuestsManager::ActiveQuestJob_IsMissionAttackTown(place.area)) return false;
  if (place.In(Player::area) && Player::attackTown && !Player::attackTownVictory) return false;
  // An outlaw is let in to see who has work for him.
  return Player::CanSailTo(place.area, place.party) || (onQuest && place.In(Player::job.GetArea())) ||
         SideQuestsManager::IsEnabledQuestsGiverTown(place.area);
}

/// A ship bought with money that goes down drifts to the first base, whoever holds it.
bool IsInEnemyHands(const Location& place) {
  // A base under siege counts as well, even while it is still the player's own.
  return place.In(Player::special.GetBaseUnderSiege()) ||
         (place.type == eLoc::isBase && !Player::IsOwnBase(place.area));
}

bool HasShipsToSwitchTo(const Location& place) {
  return !place.In(Player::area) && Player::GetNumberOfShipsInArea(place.area) > 0 && Player::IsInBaseOrTown() &&
         !IsInEnemyHands(place);
}

bool IsOpenToAttack(const Location& place, bool jobSaysSo) {
  if (place.type != eLoc::town || place.hiddenTown || Player::IsTownConquered(place.area)) return false;
  if (place.In(Player::area) && Player::attackTown) return false;
  // A job lifts only the ban on attacking the home party's towns; the required task and the checks
  // above hold regardless.
  return Player::task >= eTask::level2 && (place.party != Player::homeParty || jobSaysSo);
}

/// Empty for a nation that has nothing left to close to him.
std::string PriceOfAttack(const Location& town) {
  // A quest may be about somebody who holds the town against her nation.
  const eParty enemy = SideQuestsManager::ActiveQuestJob_IsMissionAttackTown(town.area)
                           ? SideQuestsManager::ActiveQuestJob_GetMissionEnemyParty()
                           : town.party;
  // Below smuggler there is nothing more to lose, so no warning is due. A reputation of exactly
  // smuggler still gets one.
  if (!Party::IsNation(enemy) || Player::GetReputation(enemy) < Reputation::smuggler) return "";
  return "\n\n" + Trl::GetFormat("tMapAttackPrice", Trl::Get("tPartyOf_" + EnumName(enemy)));
}

std::string Errand(const Manifest& ship, const IndependentMissionShip& away) {
  static constexpr std::array kKeys{"tPerformingIndependentMissionSafeTradeDescr",
                                    "tPerformingIndependentMissionRiskyTradeDescr",
                                    "tPerformingIndependentMissionPiracyDescr"};
  // The keys are picked by the mission type's number, so their order has to match that enum; `at`
  // throws on a type beyond the three.
  std::string text = Trl::GetFormat(kKeys.at(size_t(away.missionType)),
                                    Player::GetIndependentMissionEarningsWeekly(ship, away.missionType, false),
                                    Player::GetIndependentMissionEarningsWeekly(ship, away.missionType, true),
                                    Player::day - away.startDay, away.totalEarningsGold);
  // A return day of 0 or less means that she has not been called back yet.
  if (away.returnDay <= 0) return text;
  const std::string port = Map::GetLocationName(Player::GetReturnFromIndependentMissionArea(away));
  // Shows at least one day: on day 17 a return on day 20 reads 3, and on day 20 itself it reads 1
  // instead of 0.
  const int daysLeft = std::max(away.returnDay - Player::day, 1);
  return text + "\n\n" + Trl::GetFormat("tReturningFromIndependentMissionInfo", port, daysLeft);
}

}  // namespace

DescriptionWindow::Offers DescriptionWindow::OffersFor(const Location& place) {
  // While he picks a base as his reward, that is the only offer, and all the other flags stay
  // false.
  if (SideQuestsManager::IsSelectingExtraBaseAsReward()) return {.takeAsBase = true};
  Offers offers{.sail = MaySailTo(place)};
  const bool jobIsToAttack = Player::job.IsJobAttackTown() && place.In(Player::job.GetArea());
  // A job to attack this town skips the tests of IsOpenToAttack and of the fleet. If he is already
  // in its area, that holds only in the open world; otherwise the branches below decide.
  if (jobIsToAttack && (!place.In(Player::area) || Player::openWorld)) {
    offers.attack = true;
  } else if (HasShipsToSwitchTo(place)) {
    // This branch is taken even when a job forbids the switch, so a place where his ships lie is
    // then offered neither for switching nor for attack.
    offers.switchToTown = !Player::job.Has();
  } else if (IsOpenToAttack(place, jobIsToAttack)) {
    // Exactly one of the two is set: without a sufficient fleet the window shows the denied button
    // in place of the attack.
    offers.attack = Player::HaveFleetToAttackTown(true);
    offers.attackDenied = !offers.attack;
  }
  return offers;
}

void DescriptionWindow::ShowPlace(Location& place) const {
  const Offers offers = OffersFor(place);
  // The price is added only when the attack itself is on offer, not when it is denied for want of
  // a fleet.
  Show(place.GetName(), offers.attack ? place.description + PriceOfAttack(place) : place.description, offers);
  SetActive(checkboxSailOptimal, place.showOptimal && !offers.takeAsBase);
  SetActive(buttonNoMapPort, !offers.takeAsBase);
}

void DescriptionWindow::ShowShipOnIndependentMissionDescription(const Manifest& ship) {
  const IndependentMissionShip* away = Player::FindShipOnIndependentMissionFromUID(ship.uid);
  if (!away) return;
  // ReturnShipFromIndependentMission takes no argument and finds the ship by this, so it must be
  // set before the button can be pressed.
  currentIndependentMissionShipUID = ship.uid;
  Map::instance->ShowDescriptionWindow(true);
  Show(ShipData::GetTypeName(ship.typeID) + " - " + ship.myName, Errand(ship, *away), {});
  SetActive(checkboxSailOptimal, false);
  SetActive(buttonNoMapPort, false);
  // Has to come after Show, which hides this button. A ship already on her way back cannot be
  // called again.
  SetActive(buttonReturnFromIndependentMission, Player::IsInBaseOrTown() && away->returnDay <= 0);
}

void DescriptionWindow::ReturnShipFromIndependentMission() const {
  Player::ReturnShipFromIndependentMission(currentIndependentMissionShipUID);
  Map::instance->ShowDescriptionWindow(false);
}

void DescriptionWindow::Show(const std::string& title, const std::string& text, const Offers& offers) const {
  UI::SetText(locationName, title);
  locationDescr->Send("PrepareText", text);
  SetActive(buttonStart, offers.sail);
  SetActive(buttonSwitchToTown, offers.switchToTown);
  SetActive(buttonAttackTown, offers.attack);
  SetActive(buttonNoAttackTown, offers.attackDenied);
  SetActive(buttonSelectTownAsNewBase, offers.takeAsBase);
  // Hidden by default, so that the button of a ship shown earlier does not linger beside a place.
  SetActive(buttonReturnFromIndependentMission, false);
}
