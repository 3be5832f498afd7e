#pragma once

#include "engine/Engine.h"

class Manifest;

/// The figures of a ship as she leaves the yard, written out for the dealer and the ship book.
struct ShipFigures {
  explicit ShipFigures(const Manifest& ship);

  std::string hull, sails, crew, cargo, cannons, broadside;
  std::string speed, sideSpeed;
  /// The whole width of the no-go zone; for a steamer, her speed under steam.
  std::string deadAngle;
};
