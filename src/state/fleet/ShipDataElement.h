#pragma once

#include "engine/Engine.h"
#include "state/fleet/eShipType.h"
#include "state/fleet/eUpgrade.h"

class Manifest;
enum class batteryDirection;

/// One row of the ship-type table: a variant of a class as it leaves the yard, before upgrades.
struct ShipDataElement {
  int id = 0;
  eShipType type = eShipType::cutter;
  eShipPurpose purpose = eShipPurpose::civil;
  Vec3 speed{};          ///< Running knots, close-hauled knots, turning factor.
  float steamSpeed = 0;  ///< Knots.
  float deadAngle = 20;  ///< Half-width of the no-go zone in degrees.
  int Crew = 0;
  int hull = 15;  ///< Of one side.
  int sail = 10;  ///< Of the fore or the aft sails.
  int cargo = 8;
  int portFee = 1;
  std::array<int, 4> guns{};           ///< By batteryDirection.
  std::vector<eUpgrade> upgrade;       ///< Built in.
  std::vector<eUpgrade> blockUpgrade;  ///< Never to be had.
  std::string modelName;
  float addHeadHeight = 0;
  float barrelPosY = 0;  ///< Metres from the waterline to the deck.

  bool HasUpgrade(eUpgrade id) const;
  bool HasBlockedUpgrade(eUpgrade id) const;

  int GetGunsCount(batteryDirection side) const { return guns[static_cast<size_t>(side)]; }
  /// Both broadsides, and the bow and stern guns when asked for and not blocked.
  int GetTotalGunsCount(bool front, bool back) const;
  int GetInitialTotalGunsCount() const;

  /// With the upgrades of `item`, which may be null.
  float GetDeadAngle(const Manifest* item) const;
  float GetDeadAngleCos(const Manifest* item) const;
  int GetBuildPrice() const;
  /// The height of the ship's side, which counts in a boarding fight.
  int GetBroadsideRatio() const;
  std::string GetBroadsideRatioText() const;
};
