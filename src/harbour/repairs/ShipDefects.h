#pragma once

class Manifest;

/// What a ship lacks of being whole: points of both sides of the hull, of both ends of the rig, and guns.
struct ShipDefects {
  int hull = 0;
  int sails = 0;
  int guns = 0;

  static ShipDefects Of(const Manifest& ship);
  /// How many guns she can mount, with the chasers that she is fitted for.
  static int GunPlaces(const Manifest& ship);
};
