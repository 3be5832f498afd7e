#pragma once

#include "engine/Engine.h"
#include "sea/batteryDirection.h"
#include "ships/ShipEnums.h"
#include "state/cargo/eCargo.h"

class Cannon;
class Ship;
enum class eParty;

/// The guns of one side of a ship, which load together from her hold and fire as one rippling salvo. The object faces
/// the way they fire; the cannons are its children, spread along its x axis and drawn as one mesh.
class CannonBattery : public Component {
public:
  batteryDirection dir = batteryDirection::right;
  float maxDelay = 10;  ///< Seconds that a full crew takes to reload.

  Ref<Ship> ship;
  std::vector<Ref<Cannon>> cannon;
  eCargo ammoType = eCargo::ball;
  bool doubleAmmo = false;  ///< Remembered for every kind of shot, but in force only for round shot.
  float delay = 3;          ///< Seconds of reloading left.
  int cannonsCount = 3;     ///< Mounted and loaded.
  bool noAmmo = false;
  float size = 6;  ///< The length that the guns cover, and its middle.
  float center = 0;

  /// Mounts the first `count` guns, or all when it is negative, and loads them.
  void Init(Ship* owner, int count, eCargo shot, bool doubleShot);
  /// Turns a copy of the starboard battery into the port one.
  void FlipX();
  Ship* GetShip() const { return ship; }

  // Ammunition. Every change starts the reload again.

  void Load();
  void Unload();
  void SetAmmo(eCargo shot);
  void SetDouble(bool on);
  void NextAmmo();
  eCargo GetAmmo() const { return ammoType; }
  bool IsDouble() const { return doubleAmmo && ammoType == eCargo::ball; }
  bool NoAmmo() const { return noAmmo; }
  int GetCannonsCount() const { return cannonsCount; }
  bool Ready() const { return delay <= 0; }
  float LoadPercent() const { return 1 - delay / maxDelay; }
  /// The templates of the four kinds of shot, by eCargo.
  static std::array<Object*, 4> GetAmmoPrefabs();

  // Firing.

  /// Metres.
  float GetRange() const;
  /// Half the width of the salvo's fan, in degrees.
  float GetAngleOffset() const { return size * 0.2f; }
  /// Returns the indexes of the guns that fired.
  std::vector<int> Fire();
  /// Replays the salvo of a ship that another device owns.
  void NetFire(const std::vector<int>& firedCannons, int ammoT, bool doubleA, bool onlyRemoveAmmo, int fireAtTargetId,
               eParty fireAtTargetParty, float fireAtTargetRelAngle);

  // Losses and repairs.

  /// Blows that gun overboard, or a random one when `idx` is negative. Returns its index, or -1.
  int Hit(int idx);
  void RemoveOneCannon();
  void RemoveAllCannons();
  bool HealCannon();
  void HealAllCannons();
  bool HasDamagedCannons() const;
  int GetExistingCannons() const;

private:
  void OnCreated() override;
  void Update() override;

  void SpreadSalvo();
  void FallBackToPlentifulShot();
  void UnloadGun(Cannon& gun);
  void ChangeAmmo(eCargo shot, bool doubleShot);
  int ShotPerGun() const { return IsDouble() ? 2 : 1; }
  float Elevation() const;
  float AimCorrection(int targetId, eParty targetParty, float sentAngle) const;
  Task CreateFireSmokes();
  void OnGunsChanged();
  void Redraw();

  double time = 0;  ///< Of the next look at the ship's mode.
  eShipMode batteryMode = eShipMode::sail;
};
