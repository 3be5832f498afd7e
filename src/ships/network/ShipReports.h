// The three texts in which the devices of a match tell each other about ships, as values. Each is parsed whole: a
// text that is short, or holds anything that is no number or out of range, gives nothing.
#pragma once

#include "engine/Engine.h"
#include "ships/ShipEnums.h"
#include "state/factions/eParty.h"

/// Where a ship is, from her owner about three times a second. Numbers travel as whole hundredths.
struct PositionReport {
  int id = 0;
  int respawns = 0;
  float x = 0;  ///< Without the floating origin.
  float z = 0;
  float heading = 0;
  float speed = 0;
  eSailState sails = eSailState::none;

  std::string Write() const;
  static std::optional<PositionReport> Parse(std::string_view text);
};

/// What a ship fired and how she stands, from her owner.
struct EventReport {
  struct Condition {
    int crew = 0;
    int hull = 0;
    int hullLeft = 0;
    int sail = 0;
    int sailBack = 0;
    eParty hitBy = eParty::num;
  };

  int id = 0;
  int side = -1;  ///< A batteryDirection, if she has ever fired.
  int ammo = -1;  ///< An eCargo, if she fires now.
  bool fire = false;
  std::vector<int> cannons;
  bool doubleShot = false;
  bool mortar = false;
  int targetId = -1;
  eParty targetParty = eParty::num;
  float targetAngle = 0;  ///< Off her bow; lets a copy that lies a little askew correct her aim.
  std::optional<Condition> condition;

  std::string Write() const;
  static std::optional<EventReport> Parse(std::string_view text);
};

/// What a player did to his copy of someone else's ship.
struct ClientDamageReport {
  /// Points already taken from the copy while her owner was paused.
  struct Paused {
    int crew = 0;
    int hull = 0;
    int hullLeft = 0;
    int sail = 0;
    int sailBack = 0;
    bool sink = false;
  };
  /// Damage before rounding, the hull's shelter and the set of the sails.
  struct Raw {
    float hull = 0;
    float hullLeft = 0;
    bool fromCollision = false;
    float crewDirect = 0;
    float crewRight = 0;
    float crewLeft = 0;
    float sail = 0;
    float sailBack = 0;
    std::array<int, 4> cannons{};  ///< Knocked out, by batteryDirection.

    bool Any() const;
  };

  eParty party = eParty::num;
  int id = 0;
  int respawns = 0;
  std::optional<Paused> paused;
  std::optional<Raw> raw;

  std::string Write() const;
  static std::optional<ClientDamageReport> Parse(std::string_view text);
};

/// Rising cannon indexes as 32-bit words between spaces: 0, 5 and 33 make "33 2".
std::string GetNetFireCannonsBits(const std::vector<int>& cannonsIdx);
std::optional<std::vector<int>> GetNetFireCannons(std::string_view bits);
