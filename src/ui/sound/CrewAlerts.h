#pragma once

#include "engine/Engine.h"
#include "ui/sound/eSoundFX.h"

class Manifest;
class Ship;

/// What the crew keep an eye on: each hull side and sail sector in per cent, and the four kinds of shot.
struct ShipCondition {
  static ShipCondition Of(const Manifest& ship);

  /// The calls for the damage taken since `before`, in the order in which they are made.
  std::vector<eSoundFX> DamageAlerts(const ShipCondition& before) const;

  int uid = 0;
  int hull = 100, hullLeft = 100;
  int sail = 100, sailBack = 100;
  std::array<int, 4> ammunition{};
};

/// The calls that the crew of the player's ship make unasked, at sea: damage, empty shot lockers, a
/// barrel trap nearby, and thirst. It lives on the `SoundManager`.
class CrewAlerts : public Component {
private:
  void Start() override;

  Task WatchCondition();
  Task CallEmptyLockers(Ref<Ship> ship, ShipCondition before);
  Task WatchForBarrels();
  Task WatchForThirst();
};
