#pragma once

#include "engine/Engine.h"

class BarrelTrap;
class CargoPickup;
class Ship;
enum class eParty;

/// The register of the ships, barrels and pickups in the sea scene, and the answer to every question about who is
/// near whom. A ship enters on her first frame and leaves when she begins to sink. Searches keep the order of the
/// table, so that they come out alike for all players of a match.
class ShipsManager : public Component {
public:
  using Ships = std::vector<Ref<Ship>>;

  static inline Ref<ShipsManager> inst;
  /// May hold empty slots.
  static inline Ships ships;
  static inline std::vector<Ref<BarrelTrap>> barrels;
  static inline std::vector<Ref<CargoPickup>> cargoPickups;
  static inline int shipsSetFireAfterCrewDied = 0;

  // Entering and leaving.

  /// The caller binds her papers; she enters the table by herself.
  static Ship* SpawnShip(int typeID, Vec3 pos, float heading);
  static void Add(Ship* ship);
  /// Also takes her from under the player's command.
  static void Remove(Ship* ship);
  static void RemovePartyShips(eParty party);
  static void AddBarrel(BarrelTrap* barrel);
  static void RemoveBarrel(BarrelTrap* barrel);
  static void AddCargoPickup(CargoPickup* pickup);
  static void RemoveCargoPickup(CargoPickup* pickup);
  /// Puts back the pickups that were taken.
  static void RecreateCargoPickups();
  static void OnShipSetFireAfterCrewDied() { ++shipsSetFireAfterCrewDied; }
  static int GetCountOfShipSetFireAfterCrewDied() { return shipsSetFireAfterCrewDied; }

  // Lists and counts.

  static const Ships& GetShips() { return ships; }
  static const Ships& GetAllShips() { return ships; }
  static Ships GetAllShipsOfParty(eParty party);
  static Ships GetAllNonNetPlayerShips();
  /// Both ends are included.
  static int GetNumberShipsOfPartyRange(eParty party1, eParty party2);
  static int GetNumberOfPartyShips(eParty party, bool onlyAlive, bool includeCargo);
  static int GetNumberOfNonNetPlayerShips(bool onlyAlive, bool includeCargo);

  // Enemies. For the first three a party's friend counts as one too.

  static bool IsEnemyShip(eParty party, const Ships& exceptShips = {});
  static int CountEnemyShips(eParty party, const Ships& exceptShips = {});
  static int CountAliveEnemyWhiteFlagOrCapturedShips(eParty party);
  static bool IsEnemyShipInArea();
  /// Of the player, and so close to this ship of his that his chart is closed.
  static bool IsEnemyNear(const Ship& ship);
  /// No enemy is close to any of the player's ships.
  static bool CanOpenMap();

  // Searches; null when nothing is found.

  static Ship* FindNearestShipEnemyParty(const Ship* ship);
  /// Within reach of the guns that point there.
  static Ship* FindEnemyBefore(const Ship& ship, Vec3 dir);
  static Ship* FindNearestShip(Vec3 pos, float range);
  static Ship* GetWhiteFlagShipInDist(const Ship* ship, float distance);
  /// The other ship that lies most nearly along `dir`, at any distance.
  static Ship* FindNearestShipInDirection(const Ship* ship, Vec3 pos, Vec3 dir);
  /// The nearest prize or consort that lies almost still.
  static Ship* FindShipToBoard(const Ship* ship, float range = 90);
  /// The first enemy that lies alongside.
  static Ship* FindShipToFight(const Ship* ship);
  static Ship* FindShipToAIFight(const Ship* ship) { return FindShipToFight(ship); }
  static Ship* FindFortTarget(Vec3 pos, Vec3 dir);
  static Ship* FindBaseFortTarget(Vec3 pos, Vec3 dir);
  static Ship* FindMultiplayerShip(eParty party, int multiplayerID);
  static BarrelTrap* FindMultiplayerBarrel(int barrelMultiplayerID);
  static CargoPickup* FindMultiplayerCargoPickup(int multiplayerID);
  static bool IsBarrelInDist(Vec3 pos, float distance);

private:
  void OnCreated() override;
  void Start() override { StartTask(StartYielded()); }
  Task StartYielded();
};
