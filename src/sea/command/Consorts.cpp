#include "sea/command/Consorts.h"

#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/ai/ShipAI.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/Message.h"
#include "ui/hints/Said.h"
#include "ui/text/Trl.h"

namespace {

constexpr float kWarnAgainSeconds = 60;
constexpr float kSound = 0.7f;          // of a side's planks
constexpr float kAsternDistance = 800;  // metres
constexpr float kGunshot = 150;

/// Since the last fight, or since ever. On the open sea only those who follow keep up with him.
bool IsAnyIdle() {
  return Consorts::Have(eAI::stay) ||
         (Player::openWorld && (Consorts::Have(eAI::attack) || Consorts::Have(eAI::escape)));
}

/// So badly that the next broadsides may sink a small ship.
bool IsHoled(const Ship& ship) { return std::min(ship.HullCondition(true), ship.HullCondition(false)) < kSound; }

bool IsAstern(const Ship& ship) {
  const Ship* flagship = ShipControl::GetShip();
  return !flagship || Distance(flagship->object->Position(), ship.object->Position()) > kAsternDistance;
}

/// He loses whoever lies adrift as he leaves, and on the open sea whoever falls too far astern.
const char* AdviceOn(const Ship& ship) {
  if (ship.IsAdrift()) return ShipsManager::CanOpenMap() && !IsAstern(ship) ? "tShipAdrift" : nullptr;
  if (!Player::openWorld || !ship.IsConsort() || !IsAstern(ship)) return nullptr;
  return ship.aiShip->type == eAI::follow ? "tShipFallsAstern" : "tShipStaysBehind";
}

/// One line names them all. What is said of several has a text of its own.
std::string LineAbout(const std::vector<std::string>& ships, const std::string& key) {
  return Trl::GetFormat(ships.size() > 1 ? key + "_several" : key, Str::Join(ships, ", "));
}

void RemindOfTheLost() {
  std::map<std::string, std::vector<std::string>> lost;  // by the advice
  for (const Ship* ship : ShipsManager::GetShips()) {
    const char* advice = ship ? AdviceOn(*ship) : nullptr;
    if (advice) lost[advice].push_back(ship->manifest->myName);
  }
  constexpr float kThisFrame = 0.001f;  // or the next line, with one ship more, would stand beside it for a moment
  for (const auto& [advice, ships] : lost) Message::Remind(LineAbout(ships, advice), kThisFrame);
}

/// She would attack, but one of her broadsides has nothing to fire.
bool LacksShot(const Ship& ship) {
  const auto isEmpty = [&](batteryDirection side) {
    const CannonBattery* guns = ship.GetActiveBattery(side);
    return guns && guns->NoAmmo();
  };
  return ship.IsConsort() && ship.aiShip->type == eAI::attack &&
         (isEmpty(batteryDirection::right) || isEmpty(batteryDirection::left));
}

std::string LineAboutShot() {
  std::vector<std::string> ships;
  for (const Ship* ship : ShipsManager::GetShips()) {
    if (ship && LacksShot(*ship)) ships.push_back(ship->manifest->myName);
  }
  return LineAbout(ships, "tConsortNoShot");
}

/// Infinite without one.
float DistanceToEnemy(const Ship& ship) {
  const Ship* enemy = ShipsManager::FindNearestShipEnemyParty(&ship);
  return enemy ? Distance(enemy->object->Position(), ship.object->Position()) : INFINITY;
}

}  // namespace

Task Consorts::Watch(Ref<Object> ring, Ref<Object> orders) {
  if (IsAnyIdle()) Message::Tell(Trl::Get("tConsortsStay"), IsAnyIdle);
  for (const Ship* ship : ShipControl::GetShips()) {
    if (ship) WarnIfOutOfShot(*ship, 0);
  }
  for (bool hasSeenOrders = false; orders; co_await NextFrame()) {
    hasSeenOrders |= orders->IsActive();
    SetActive(ring, !hasSeenOrders && IsAnyIdle());
    RemindOfTheLost();
  }
}

void Consorts::WarnIfHoled(Ship& ship, const char* text) {
  // What is said in a fight ends with it: once no enemy is left, or near.
  const float reach = DistanceToEnemy(ship) + kGunshot;
  const auto isInDanger = [her = Ref<Ship>(&ship), orders = ship.aiShip->type, reach] {
    return her && her->IsConsort() && IsHoled(*her) && orders != eAI::escape && her->aiShip->type == orders &&
           DistanceToEnemy(*her) <= reach;
  };
  const Manifest& papers = *ship.manifest;
  if (!isInDanger() || Said::Before(text + papers.myName, kWarnAgainSeconds)) return;
  Message::Tell(Trl::GetFormat(text, ShipData::GetTypeName(papers.typeID), papers.myName), isInDanger);
}

void Consorts::WarnIfOutOfShot(const Ship& ship, float secondsSince) {
  if (!LacksShot(ship)) return;
  const std::string line = LineAboutShot();
  if (!Said::Before(line, secondsSince)) Message::Tell(line, [=] { return LineAboutShot() == line; });
}

bool Consorts::Have(eAI orders) {
  return std::ranges::any_of(ShipControl::GetShips(), [=](const Ship* ship) {
    return ship && ship->IsConsort() && ship->aiShip->type == orders;
  });
}
