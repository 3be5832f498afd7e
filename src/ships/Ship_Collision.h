#pragma once

#include "engine/Engine.h"
#include "ships/ShipEnums.h"

class Ship;
enum class eParty;

/// A hit zone of a ship: her hull, her bow or her sails. Every shot and barrel reaches her through one.
class Ship_Collision : public Component {
public:
  hpType type = hpType::hull;
  Ref<Ship> ship;

  /// Shot passes through the ships of its own side.
  bool CanHit(eParty byParty) const;
  /// Chain shot harms only canvas, and canvas takes a tenth of any other hit.
  void Hit(float damage, hpType kind, eParty byParty);
  Ship* GetShip() const { return ship; }
  /// The ship whose zone a cast has struck, two levels up; null for anything else.
  static Ship* ShipOf(const Collider& zone);

private:
  void Start() override;
};
