#pragma once

#include "sea/weapons/Cannon.h"
#include "sea/weapons/CannonBall.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/ai/ShipAI.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "support/EngineTest.h"
#include "world/weather/Weather.h"

/// Open water with the wind blowing along +z, and a plain box of a ship with four guns a side, so that no test
/// depends on the lines of a real model.
class ShipTest : public EngineTest {
protected:
  static constexpr int kKetch = 304;

  ShipTest();

  /// A ketch with 100 of each kind of shot, fully started, whose captain gives no orders.
  Ship* Launch(eParty party, Vec3 position = kZero, float heading = 0,
               const std::function<void(Manifest&)>& fitOut = nullptr);
  /// Deals a hit on her starboard side.
  static void Strike(Ship& ship, float damage, hpType kind, eParty byParty = eParty::british);
  void Reload(const Ship& ship);
  static CannonBattery& Starboard(const Ship& ship) { return *ship.GetBattery(batteryDirection::right); }
};
