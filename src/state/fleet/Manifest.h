#pragma once

#include "engine/Engine.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/SaveSailSymbol.h"
#include "state/player/Upgrade.h"

class Manifest;
class Ship;
struct ShipDataElement;
enum class batteryDirection;
enum class eAI;
using ManifestPtr = std::shared_ptr<Manifest>;

ENUM(eManifest, building, ship);

/// The papers of a ship or of a base building: all about it that outlives a scene. The fleet, the live ship and the
/// screens share one item through a ManifestPtr; the live ship reads its numbers here and writes its damage back.
/// Enemies have one too, which is never added to the fleet.
class Manifest : public std::enable_shared_from_this<Manifest> {
public:
  std::string myName = "name";
  bool activeShip = false;  ///< Leaves port with the player.
  bool toldToStay = false;  ///< And goes on staying when she gets hands. Not saved.
  int area = 0;
  int uid = 0;
  eManifest type = eManifest::building;
  int typeID = 0;  ///< The ship type id, or the eBuilding.

  int crew = -1;
  int sail = -1;  ///< The fore sails.
  int sailBack = -1;
  int hull = -1;  ///< The right side.
  int hullLeft = -1;
  std::array<int, 4> guns{};             ///< By batteryDirection.
  std::array<int, 4> batteryAmmoType{};  ///< An eCargo by batteryDirection; -1 is double round shot.
  Upgrade upgrade;

  int color = 1;
  /// Hull 0-3, rigging 4-5, sails 6, in the longer lists the cabin 7-9, and last the gun carriages.
  std::optional<std::vector<Color>> customColors;
  std::optional<std::vector<SaveSailSymbol>> sailSymbols;

  std::shared_ptr<CargoHold> hold;  ///< Of the buildings only the warehouse has one.
  std::shared_ptr<CargoHold> holdCopyAtStart;

  int b_day = 0;  ///< The day up to which a building's production is settled.
  int b_level = 1;
  int b_slot = 0;

  std::string inAppPurchaseInfo;
  bool useInMultiplayer = false;
  int multiplayerID = 0;

  Ref<Ship> ship;           ///< The live ship, while a scene shows it.
  eAI aiType;               ///< Starts as `stay`.
  bool isShipBook = false;  ///< The ship book's exhibit, which is never saved.
  int throwBarrelDir = 0;

  Manifest();
  Manifest(const Manifest&) = delete;
  Manifest& operator=(const Manifest&) = delete;

  // ---- Making one ----

  /// A new, fully fitted ship in the current area, its hold filled as befits its kind.
  static ManifestPtr NewShip(int shipTypeID);
  void Init(eManifest kind, int kindID);
  void RestoreBuildingName();
  /// Puts the live ship into the scene, turned by `heading` degrees.
  void SpawnShip(Vec3 pos, float heading);
  /// Takes the live ship, if there is one, out of the scene.
  void DespawnShip();

  bool IsShip() const { return type == eManifest::ship; }
  bool In(int inArea) const { return area == inArea; }

  // ---- Condition ----

  int GetCrew() const { return crew; }
  void SetCrew(int value) { crew = value; }
  int GetSail() const { return sail; }
  void SetSail(int value) { sail = value; }
  int GetSailBack() const { return sailBack; }
  void SetSailBack(int value) { sailBack = value; }
  int GetHull() const { return hull; }
  void SetHull(int value) { hull = value; }
  int GetHullLeft() const { return hullLeft; }
  void SetHullLeft(int value) { hullLeft = value; }

  /// The player takes her along, or leaves her in port.
  void Order(bool toSail);
  bool HasSailCrew() const;
  /// Keeps an undermanned ship in port.
  void CheckCrew();
  bool IsShipDamaged() const;
  /// A week's wear on a ship with too few hands to look after her.
  void Maintanence();
  /// Running knots, close-hauled knots and turning factor, with this ship's upgrades.
  Vec3 CalcMaxSpeed(int shipTypeID) const;
  Vec3 CalcMaxSpeed(const ShipDataElement& row) const;
  void UpdateCargoSize();

  // ---- Prices ----

  int PortFee() const;
  float GetUpgradePriceMul() const;
  int GetFlatSellPrice() const;
  int GetSellPrice() const;
  int GetBuyPrice() const;

  // ---- Guns ----

  int GetTotalGunsCount() const { return guns[0] + guns[1] + guns[2] + guns[3]; }
  int GetGunsCount(batteryDirection side) const { return guns[static_cast<size_t>(side)]; }
  /// Empty gun places give cargo room.
  void SetGuns(batteryDirection side, int count);
  bool HasBattery(batteryDirection side) const;
  /// Chasers go with the fitting that carries them.
  void RemoveGunsWithoutBattery();
  /// Mounts one gun, on the first side with room when none is named; false when there is no room.
  bool AddCannon();
  bool AddCannon(batteryDirection side);
  void SetBatteryAmmo(batteryDirection side, eCargo ammo, bool doubleShot);
  eCargo GetBatteryAmmo(batteryDirection side, bool& doubleShot) const;

  // ---- Upgrades and paint ----

  void AddUpgrade(eUpgrade id);
  void RemoveUpgrade(eUpgrade id);
  void AddRandomUpgrades();
  void AddAllUpgrades();
  void SetCustomColors(std::optional<std::vector<Color>> colors);
  void SetSailSymbols(std::optional<std::vector<SaveSailSymbol>> symbols);

  // ---- The save field, which also travels to other players ----

  std::string GetSaveString();
  std::string GetSaveStringShip();
  std::string GetSaveStringBuilding() const;
  /// False, with nothing changed, when the field is malformed.
  bool LoadFromString(std::string_view field);
  /// Red in the lowest byte, alpha in the highest.
  static int ColorToInt(Color color);
  static Color IntToColor(int packed);
};
