/*
 * Plays crew calls about the player's ship from three independent tasks, so that a long wait in
 * one does not hold up the others. The first compares snapshots of hull, sails and ammunition and
 * calls when a value has crossed a mark since the last one. The other two look at the present
 * state at intervals, for barrels nearby and for unused rum. All three stay quiet while there is
 * no ship or the player is in a base or town.
 */
#include "ui/sound/CrewAlerts.h"

#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/sound/SoundChance.h"
#include "ui/sound/SoundManager.h"

COMPONENT(CrewAlerts);

namespace {

constexpr float kConditionSeconds = 0.5f;
constexpr float kEmptyLockerSeconds = 2;
constexpr float kBarrelSeconds = 1;
constexpr float kBarrelDistance = 40;

// Per cent.
constexpr int kHullLeaking = 20;
constexpr int kHullFailing = 10;
constexpr int kSailsTorn = 60;
constexpr int kSailsInRags = 35;

// The position in this table is also the index into `ShipCondition::ammunition`.
constexpr std::array<std::pair<eCargo, eSoundFX>, 4> kLockers{{{eCargo::ball, eSoundFX::zero_canonballs},
                                                               {eCargo::chainball, eSoundFX::zero_chainballs},
                                                               {eCargo::crewball, eSoundFX::zero_grapeshots},
                                                               {eCargo::explball, eSoundFX::zero_bombs}}};

Ship* ShipAtSea() {
  Ship* ship = ShipControl::GetShip();
  return ship && ship->manifest && !Player::IsInBaseOrTown() ? ship : nullptr;
}

// Rounds down, so 209 of 1000 reads 20 and 5 of 1000 reads 0. A maximum of 0 gives 0 instead of a
// division by zero.
int Percent(int value, int maximum) { return maximum > 0 ? value * 100 / maximum : 0; }

int Stock(const Manifest& ship, eCargo goods) { return ship.hold ? ship.hold->GetCount(goods) : 0; }

}  // namespace

ShipCondition ShipCondition::Of(const Manifest& ship) {
  const int fullHull = ShipData::GetHull(ship);
  const int fullSail = ShipData::GetSail(ship);
  ShipCondition condition{ship.uid, Percent(ship.GetHull(), fullHull), Percent(ship.GetHullLeft(), fullHull),
                          Percent(ship.GetSail(), fullSail), Percent(ship.GetSailBack(), fullSail)};
  for (size_t i = 0; i < kLockers.size(); ++i) condition.ammunition[i] = Stock(ship, kLockers[i].first);
  return condition;
}

std::vector<eSoundFX> ShipCondition::DamageAlerts(const ShipCondition& before) const {
  // True only for the step across the mark: from 25 to 20 counts for a mark of 20, from 20 to 15
  // does not. This keeps a call from repeating at each comparison.
  const auto fell = [&](int ShipCondition::*part, int mark) { return before.*part > mark && this->*part <= mark; };
  const auto hullFell = [&](int mark) {
    return fell(&ShipCondition::hull, mark) || fell(&ShipCondition::hullLeft, mark);
  };
  const auto front = &ShipCondition::sail;
  const auto back = &ShipCondition::sailBack;

  std::vector<eSoundFX> alerts;
  // Only the graver hull call is made: a drop from 25 to 8 crosses both marks but gives just the
  // one for 10.
  if (hullFell(kHullFailing))
    alerts.push_back(eSoundFX::ship_damage_10);
  else if (hullFell(kHullLeaking))
    alerts.push_back(eSoundFX::ship_damage_20);
  if (fell(front, 0)) alerts.push_back(eSoundFX::front_sail_destroyed);
  if (fell(back, 0)) alerts.push_back(eSoundFX::back_sail_destroyed);
  // The sail calls are not exclusive. A front sail that drops from 70 to 30 gives
  // `repair_front_sail` and then `repair_sails`.
  if (fell(front, kSailsInRags)) alerts.push_back(eSoundFX::repair_front_sail);
  if (fell(back, kSailsInRags)) alerts.push_back(eSoundFX::repair_back_sail);
  if (fell(front, kSailsTorn) || fell(back, kSailsTorn)) alerts.push_back(eSoundFX::repair_sails);
  return alerts;
}

void CrewAlerts::Start() {
  StartTask(WatchCondition());
  StartTask(WatchForBarrels());
  StartTask(WatchForThirst());
}

Task CrewAlerts::WatchCondition() {
  std::optional<ShipCondition> snapshot;
  while (true) {
    const Ref<Ship> ship = ShipAtSea();
    // Two snapshots are compared only if they belong to the same ship, or a change of ship would
    // sound like damage.
    if (ship && snapshot && snapshot->uid == ship->manifest->uid) {
      for (const eSoundFX alert : ShipCondition::Of(*ship->manifest).DamageAlerts(*snapshot)) SoundManager::Play(alert);
      co_await CallEmptyLockers(ship, *snapshot);
    }
    // Without a ship there is no snapshot either, lest what was sold in port be cried out at sea.
    snapshot.reset();
    // The ship is tested again because it may have gone while the lockers were called.
    if (ship) snapshot = ShipCondition::Of(*ship->manifest);
    co_await Seconds(kConditionSeconds);
  }
}

// Takes the snapshot by value, since it is needed across the waits.
Task CrewAlerts::CallEmptyLockers(Ref<Ship> ship, ShipCondition before) {
  for (size_t i = 0; i < kLockers.size(); ++i) {
    // Calls only for a locker that had stock before and has none now. The stock is read afresh on
    // each pass, so one refilled during an earlier wait is passed over.
    if (before.ammunition[i] <= 0 || Stock(*ship->manifest, kLockers[i].first) > 0) continue;
    co_await Seconds(kEmptyLockerSeconds);
    if (!ship) co_return;
    SoundManager::Play(kLockers[i].second);
  }
}

Task CrewAlerts::WatchForBarrels() {
  while (true) {
    const Ship* ship = ShipAtSea();
    if (ship && ShipsManager::IsBarrelInDist(ship->object->Position(), kBarrelDistance))
      SoundManager::Play(eSoundFX::barrels_warning);
    co_await Seconds(kBarrelSeconds);
  }
}

Task CrewAlerts::WatchForThirst() {
  // The first reminder may come after 30 to 90 seconds, later ones at intervals of 120 to 180.
  co_await Seconds(float(SoundChance().Range(30, 90)));
  while (true) {
    // A plain pointer will do, as it is fetched anew after each wait and not kept across one.
    const Ship* ship = ShipAtSea();
    if (ship && ship->mode == eShipMode::sail && !ship->UsesRum() && Stock(*ship->manifest, eCargo::rum) > 0)
      SoundManager::Play(eSoundFX::rum);
    co_await Seconds(float(SoundChance().Range(120, 180)));
  }
}
