#pragma once

#include "engine/Engine.h"

class Ship;
enum class eParty;

/// One gun of a battery, on deck or behind a port. It fires along its forward axis, a moment after the order.
class Cannon : public Component {
public:
  Ref<Object> pos;  ///< Marks the muzzle.
  Vec3 muzzle;      ///< Serves without a marker, which spares a three-decker a hundred objects.
  Ref<Object> shoot;
  Ref<Object> shootDistant;
  Ref<Object> shootLow;  ///< Cheap effects, taken in turn, for the big batteries.
  Ref<Object> shootLow2;
  Ref<Object> cannonFly;
  bool inWall = false;  ///< Its port stays when the gun is lost.
  std::shared_ptr<Mesh> closeMesh;
  std::shared_ptr<Mesh> openMesh;

  float addAngle = 0;  ///< Degrees of yaw, which converge the salvo.
  float delay = 0;     ///< Seconds from the order to the shot.
  bool lowResShoot = false;
  Ref<Ship> ship;
  float damageMul = 1;
  Ref<Object> ammoPrefab;  ///< The shot in the barrel.
  bool exist = true;

  /// For generated ships: the effects that every gun has.
  void FitStandardEffects();
  void SetShip(Ship* owner);
  void SetDelay(float seconds) { delay = seconds; }
  void SetDamgeMul(float factor) { damageMul = factor; }

  void LoadAmmo(Object* shot) { ammoPrefab = shot; }
  void Unload() { ammoPrefab = nullptr; }
  bool HasAmmo() const { return ammoPrefab; }
  /// `elevation` and `shootOffset`, which is extra yaw, are in degrees.
  Task Fire(float elevation, bool ammoDouble, eParty party, float shootOffset);

  bool Exist() const { return exist; }
  void DestroyNow();
  /// With a blast that throws it overboard.
  void DestroyFly();
  void MountCannon();
  void UpdateMesh();

private:
  void OnCreated() override;
  Vec3 MuzzlePosition() const;
  void LaunchBall(const Object& shot, float elevation, float shootOffset) const;
  void Flash();
};
