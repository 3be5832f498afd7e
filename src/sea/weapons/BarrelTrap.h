#pragma once

#include "engine/Engine.h"
#include "state/factions/eParty.h"

class Ship;

/// A barrel thrown over the side. Powder floats until a ship other than its thrower, or a cannon ball, touches it;
/// oil sets the sea on fire where it lands. In a match only the thrower's device decides when it goes off.
class BarrelTrap : public Component {
public:
  /// Set just before a barrel is made.
  static inline eParty fireParty = eParty::player;

  float damage = 10;
  Ref<Object> fx;  ///< The ripples around powder, or the fire that oil leaves.
  Ref<Object> warning;
  bool oil = false;

  bool readySwim = false;  ///< It has landed.
  bool isClient = false;
  int multiplayerID = 0;
  eParty party = eParty::num;
  Ref<Ship> throwerShip;

  static Object* Prefab();
  static Object* PrefabExtra();
  static Object* PrefabRacing();
  static Object* PrefabExtraRacing();
  static Object* PrefabOil();

  /// For a barrel that is laid rather than thrown.
  void NoFly() { noFly = true; }
  void InitThrower(Ship* ship);
  void InitMultiplayer(bool client, int barrelMultiplayerID);
  int GetMultiplayerID() const { return multiplayerID; }
  void OnRemoteExploded(bool bumWater);

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;
  void OnTriggerEnter(Collider& other) override;
  void OnDestroyed() override;

  float Scatter() const;
  Task Fly();
  void Land();
  void SpillOil();
  void Bum();
  void BumWater() const;

  bool noFly = false;
  float offset = 5;  ///< Its phase in the swell.
};
