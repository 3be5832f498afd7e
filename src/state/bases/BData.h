#pragma once

#include "state/bases/eBuilding.h"
#include "state/cargo/eCargo.h"

#include <memory>
#include <string>

class Manifest;
using ManifestPtr = std::shared_ptr<Manifest>;

/// The table of base buildings, read from content/tables/buildings.xml: what each costs, needs and yields in a week.
/// The screens take the gold or the rubies themselves.
class BData {
public:
  BData() = delete;

  static std::string GetName(eBuilding type);
  /// The kind that must stand in the base first, or `num`.
  static eBuilding PrevRequired(eBuilding type);

  // ---- Prices ----

  static bool IsPaidInRubies(eBuilding type);
  /// The later the base, the dearer its buildings.
  static float CostMul();
  static int BCost(eBuilding type);
  /// The price of going from `level` to the next.
  static int UCost(eBuilding type, int level);
  static bool CanUpgrade(eBuilding type, int level);

  // ---- Building ----

  /// The caller adds the new building to the fleet.
  static ManifestPtr Construct(eBuilding type);
  static void Upgrade(Manifest& building);
  static void Demolish(Manifest& building);

  // ---- Production ----

  static int Production(eBuilding type);
  static int Production(const Manifest& building);
  /// The production if it belongs in that column of the overview: gold, sailcloth, cotton, wood, rum, shot.
  static int ProdAmountOfType(const Manifest& building, int column);
  /// The percentage of the current week that has passed.
  static int Progress(const Manifest& building);
  static bool IsCargoProducedInBuilding(eCargo type);
  /// Settles the finished weeks and returns the gold of the goods that the base's merchants sold.
  static int Process(Manifest& building);
  static int GetShipyardRecycleCargoCount(const Manifest& shipyard, eCargo item, int count);
};
