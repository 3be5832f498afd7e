/*
 * Keeps the tables of ships, barrels and cargo pickups and answers searches by walking them. A
 * search pairs a small test, such as IsFoe, with one of the templates First, Count, All, Nearest
 * or BestAligned. The ship table is static and may hold empty slots: Add fills the first one,
 * Remove empties a slot without shifting the others, and the templates pass over nulls. OnCreated
 * has to run before ships are added, because it replaces the whole table; StartYielded closes the
 * gaps later.
 */
#include "ships/ShipsManager.h"

#include "match/MultiplayerGame.h"
#include "sea/command/ShipControl.h"
#include "sea/weapons/BarrelTrap.h"
#include "ships/Ship.h"
#include "ships/flotsam/CargoPickup.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"

COMPONENT(ShipsManager);

namespace {

using Ships = ShipsManager::Ships;

constexpr size_t kInitialSlots = 128;
constexpr float kMapBlockedWithin = 275;  // metres
constexpr float kConsortBoardingRange = 50;
constexpr float kBoardingSpeed = 2;  // metres a second
constexpr float kAlongsideBeams = 1.7f;
// Cosine of 60 degrees between the two keels; the sign is dropped, so that ships on opposite
// courses count as well.
constexpr float kAlongsideAlignment = 0.5f;
constexpr int kFarthestEnemy = 100000;

/// A field of view, or of fire.
struct Arc {
  // Cosine of the widest angle off the line of sight; a ship has to exceed it, so a larger number
  // means a narrower arc.
  float alignment;
  float range;
};
constexpr Arc kTownFortArc{0.85f, 400};
constexpr Arc kBaseFortArc{0.77f, 600};
constexpr Arc kGunsArc{0.71f, 275};
// No cosine is as low as -2, so that even a ship right astern passes.
constexpr Arc kAnywhere{-2, INFINITY};

Vec3 Position(const Component& thing) { return thing.object->Position(); }

bool MatchAllows(eParty party, eParty enemy) {
  return !MultiplayerGame::instance || MultiplayerGame::instance->ArePartiesEnemies(party, enemy);
}

// The party's friend still counts as hostile here; IsFoe leaves her out.
bool IsHostile(const Ship& ship, eParty toParty) {
  return ship.party != toParty && ship.party != eParty::whiteFlag && MatchAllows(toParty, ship.party);
}

/// Whom a ship of that party fights: not her friends either.
bool IsFoe(const Ship& ship, eParty toParty) {
  return IsHostile(ship, toParty) && ship.party != Party::GetFriend(toParty);
}

bool IsHostileToPlayer(const Ship& ship) {
  return ship.party != eParty::player && ship.party != eParty::whiteFlag &&
         ship.party != Party::GetFriend(eParty::player);
}

// The manifest is read only when cargo ships are to be left out, so only then must it be bound.
bool IsCounted(const Ship& ship, bool onlyAlive, bool includeCargo) {
  return (!onlyAlive || ship.IsAlive()) && (includeCargo || !ShipData::IsCargo(ship.manifest->typeID));
}

// Goes by the party she had before the white flag, since by now she may fly that flag or her
// captor's.
bool WasEnemyAndFloats(const Ship& ship, eParty party) {
  return ship.partyBeforeWhiteFlag != party && IsCounted(ship, true, false) &&
         MatchAllows(party, ship.partyBeforeWhiteFlag);
}

template <class T, class Test>
T* First(const std::vector<Ref<T>>& list, Test passes) {
  for (T* item : list) {
    if (item && passes(*item)) return item;
  }
  return nullptr;
}

template <class Test>
int Count(Test passes) {
  int count = 0;
  for (const Ship* ship : ShipsManager::ships) count += ship && passes(*ship);
  return count;
}

// Returns a list of its own, so that a caller can empty slots of the table while he walks the
// result.
template <class Test>
Ships All(Test passes) {
  Ships found;
  for (Ship* ship : ShipsManager::ships) {
    if (ship && passes(*ship)) found.push_back(ship);
  }
  return found;
}

// Compares squares, and strictly: a range of 50 gives a bound of 2500, a ship at 30 metres lowers
// it to 900, and a later one at 40, with 1600, is passed over. Of two equally near the first in
// the table wins. A ship that lies at `pos` herself is found unless the test shuts her out.
template <class Test>
Ship* Nearest(Vec3 pos, float range, Test passes) {
  Ship* nearest = nullptr;
  float bound = Square(range);
  for (Ship* ship : ShipsManager::ships) {
    if (!ship || !passes(*ship)) continue;
    if (const float distance = DistanceSquared(pos, Position(*ship)); distance < bound) {
      nearest = ship;
      bound = distance;
    }
  }
  return nearest;
}

// Prefers the smallest angle, not the least distance. `arc` is a copy whose alignment rises with
// each better ship: after one at 0.8, another at 0.75 loses even if she is nearer. `dir` must have
// length 1, or the dot product is no cosine.
template <class Test>
Ship* BestAligned(Vec3 pos, Vec3 dir, Arc arc, Test passes) {
  Ship* best = nullptr;
  for (Ship* ship : ShipsManager::ships) {
    if (!ship || !passes(*ship)) continue;
    const Vec3 offset = Position(*ship) - pos;
    const float alignment = Dot(dir, Normalize(offset));
    if (alignment > arc.alignment && LengthSquared(offset) < Square(arc.range)) {
      best = ship;
      arc.alignment = alignment;
    }
  }
  return best;
}

template <class T>
void Drop(std::vector<Ref<T>>& list, const T* gone) {
  std::erase_if(list, [&](const T* item) { return !item || item == gone; });
}

}  // namespace

void ShipsManager::OnCreated() {
  inst = this;
  ships.assign(kInitialSlots, nullptr);
  shipsSetFireAfterCrewDied = 0;
}

Task ShipsManager::StartYielded() {
  // Once the fleets are in, no search need walk the empty slots.
  co_await Seconds(1);
  // With no ship present the empty slots stay. Otherwise the table is replaced, and an index into
  // the old one no longer holds.
  if (Ships present = All([](const Ship&) { return true; }); !present.empty()) ships = std::move(present);
}

Ship* ShipsManager::SpawnShip(int typeID, Vec3 pos, float heading) {
  Object* spawned = ShipData::SpawnShip(typeID, WithY(pos, 0));
  spawned->Rotate(0, heading, 0);
  spawned->SetActive(true);
  return &spawned->Require<Ship>();
}

// A ship must be added once only, for nothing looks for her first and Count would count her twice.
// One who takes a freed slot may come before older ships in the order of the searches.
void ShipsManager::Add(Ship* ship) {
  for (Ref<Ship>& slot : ships) {
    if (!slot) {
      slot = ship;
      return;
    }
  }
  ships.push_back(ship);
}

void ShipsManager::Remove(Ship* ship) {
  ShipControl::RemoveShip(ship);
  for (Ref<Ship>& slot : ships) {
    // Emptied and not erased, so that a loop over the table in progress is not upset.
    if (slot == ship) slot = nullptr;
  }
}

void ShipsManager::RemovePartyShips(eParty party) {
  // A copy is walked, as Remove changes the table under way.
  for (Ship* ship : GetAllShipsOfParty(party)) {
    Remove(ship);
    ship->Remove();
  }
}

void ShipsManager::AddBarrel(BarrelTrap* barrel) { barrels.push_back(barrel); }

void ShipsManager::RemoveBarrel(BarrelTrap* barrel) { Drop(barrels, barrel); }

void ShipsManager::AddCargoPickup(CargoPickup* pickup) { cargoPickups.push_back(pickup); }

void ShipsManager::RemoveCargoPickup(CargoPickup* pickup) { Drop(cargoPickups, pickup); }

void ShipsManager::RecreateCargoPickups() {
  for (CargoPickup* pickup : cargoPickups) SetActive(pickup, true);
}

Ships ShipsManager::GetAllShipsOfParty(eParty party) {
  return All([&](const Ship& ship) { return ship.party == party; });
}

Ships ShipsManager::GetAllNonNetPlayerShips() {
  return All([](const Ship& ship) { return !Party::IsNetPlayer(ship.party); });
}

// Relies on the order of the enum's values; with `party1` above `party2` the count is 0.
int ShipsManager::GetNumberShipsOfPartyRange(eParty party1, eParty party2) {
  return Count([&](const Ship& ship) { return party1 <= ship.party && ship.party <= party2; });
}

int ShipsManager::GetNumberOfPartyShips(eParty party, bool onlyAlive, bool includeCargo) {
  return Count([&](const Ship& ship) { return ship.party == party && IsCounted(ship, onlyAlive, includeCargo); });
}

int ShipsManager::GetNumberOfNonNetPlayerShips(bool onlyAlive, bool includeCargo) {
  return Count(
      [&](const Ship& ship) { return !Party::IsNetPlayer(ship.party) && IsCounted(ship, onlyAlive, includeCargo); });
}

bool ShipsManager::IsEnemyShip(eParty party, const Ships& exceptShips) {
  return CountEnemyShips(party, exceptShips) > 0;
}

int ShipsManager::CountEnemyShips(eParty party, const Ships& exceptShips) {
  return Count([&](const Ship& ship) {
    return IsHostile(ship, party) && !First(exceptShips, [&](const Ship& excepted) { return &excepted == &ship; });
  });
}

int ShipsManager::CountAliveEnemyWhiteFlagOrCapturedShips(eParty party) {
  return Count([&](const Ship& ship) {
    const bool beaten = ship.party == eParty::whiteFlag || ship.party == party;
    // A ship that was the asker's own before does not count, nor does a dead one or a cargo ship.
    // `num` is ruled out first, so that the match is not asked about it.
    return beaten && ship.partyBeforeWhiteFlag != eParty::num && WasEnemyAndFloats(ship, party);
  });
}

bool ShipsManager::IsEnemyShipInArea() { return First(ships, IsHostileToPlayer); }

bool ShipsManager::IsEnemyNear(const Ship& ship) {
  return Nearest(Position(ship), kMapBlockedWithin, IsHostileToPlayer);
}

bool ShipsManager::CanOpenMap() {
  return !First(ships, [](const Ship& ship) { return ship.party == eParty::player && IsEnemyNear(ship); });
}

Ship* ShipsManager::FindNearestShipEnemyParty(const Ship* ship) {
  Ship* nearest = nullptr;
  // In whole metres, so that of two enemies about as near the first is taken.
  int bound = kFarthestEnemy;
  for (Ship* other : ships) {
    if (!other || !IsFoe(*other, ship->party)) continue;
    if (const float distance = Distance(Position(*ship), Position(*other)); distance < float(bound)) {
      nearest = other;
      // An enemy at 120.7 metres sets the bound to 120: one at 120.3 does not replace her, one at
      // 119.9 does.
      bound = TruncateToInt(distance);
    }
  }
  return nearest;
}

Ship* ShipsManager::FindEnemyBefore(const Ship& ship, Vec3 dir) {
  return BestAligned(Position(ship), dir, kGunsArc, [&](const Ship& other) { return IsFoe(other, ship.party); });
}

Ship* ShipsManager::FindNearestShip(Vec3 pos, float range) {
  return Nearest(pos, range, [](const Ship&) { return true; });
}

Ship* ShipsManager::GetWhiteFlagShipInDist(const Ship* ship, float distance) {
  if (!ship) return nullptr;
  return Nearest(Position(*ship), distance, [](const Ship& other) { return other.party == eParty::whiteFlag; });
}

Ship* ShipsManager::FindNearestShipInDirection(const Ship* ship, Vec3 pos, Vec3 dir) {
  if (!ship) return nullptr;
  return BestAligned(pos, dir, kAnywhere, [&](const Ship& other) { return &other != ship; });
}

Ship* ShipsManager::FindShipToBoard(const Ship* ship, float range) {
  if (!ship) return nullptr;
  // A stranger has to fly the white flag. A consort must lie within 50 metres besides `range`:
  // with the usual 90, a prize at 80 metres is found and a consort at 60 is not.
  return Nearest(Position(*ship), range, [&](const Ship& other) {
    if (&other == ship || !other.IsAlive() || other.currentSpeed >= kBoardingSpeed) return false;
    if (other.party != ship->party) return other.party == eParty::whiteFlag;
    return DistanceSquared(Position(*ship), Position(other)) < Square(kConsortBoardingRange);
  });
}

Ship* ShipsManager::FindShipToFight(const Ship* ship) {
  if (!ship) return nullptr;
  return First(ships, [&](const Ship& other) {
    const bool enemy = other.party != ship->party && other.party != eParty::whiteFlag &&
                       other.party != Party::GetFriend(eParty::player);
    // Two ships 10 and 8 metres wide count as alongside when their centres are less than 1.7 * 18
    // = 30.6 metres apart.
    const float reach = kAlongsideBeams * (ship->sizeV.x + other.sizeV.x);
    return enemy && other.IsAlive() && DistanceSquared(Position(*ship), Position(other)) < Square(reach) &&
           std::abs(Dot(ship->object->Forward(), other.object->Forward())) > kAlongsideAlignment;
  });
}

Ship* ShipsManager::FindFortTarget(Vec3 pos, Vec3 dir) {
  return BestAligned(pos, dir, kTownFortArc, [](const Ship& ship) {
    return MultiplayerGame::instance ? Party::IsNetPlayer(ship.party) : ship.party == eParty::player;
  });
}

Ship* ShipsManager::FindBaseFortTarget(Vec3 pos, Vec3 dir) {
  return BestAligned(pos, dir, kBaseFortArc,
                     [](const Ship& ship) { return IsHostileToPlayer(ship) && ship.party != Player::homeParty; });
}

// The id counts only together with the party, which may be the one she sails under or her true
// one.
Ship* ShipsManager::FindMultiplayerShip(eParty party, int multiplayerID) {
  return First(ships, [&](const Ship& ship) {
    return ship.multiplayerID == multiplayerID && (ship.party == party || ship.TrueParty() == party);
  });
}

BarrelTrap* ShipsManager::FindMultiplayerBarrel(int barrelMultiplayerID) {
  return First(barrels, [&](const BarrelTrap& barrel) { return barrel.multiplayerID == barrelMultiplayerID; });
}

CargoPickup* ShipsManager::FindMultiplayerCargoPickup(int multiplayerID) {
  return First(cargoPickups, [&](const CargoPickup& pickup) { return pickup.multiplayerID == multiplayerID; });
}

bool ShipsManager::IsBarrelInDist(Vec3 pos, float distance) {
  return First(barrels,
               [&](const BarrelTrap& barrel) { return DistanceSquared(pos, Position(barrel)) < Square(distance); });
}
