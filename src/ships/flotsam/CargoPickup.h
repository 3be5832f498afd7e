#pragma once

#include "engine/Engine.h"
#include "state/cargo/eCargo.h"

/// Stores afloat in a match, for the first player's ship that sails over them.
class CargoPickup : public Component {
public:
  eCargo cargoType = eCargo::ball;
  int cargoAmount = 0;
  int multiplayerID = 0;
  int multiplayerPickupIdx = 0;  ///< Which of the match's sites it lies at.
  bool isClient = false;
  Ref<Object> fx;
  Ref<Object> warning;

  static Object* Prefab();
  static Object* PrefabRoyale();

  void InitCargo(eCargo cargo, int amount);
  void InitMultiplayer(bool client, int id, int pickupIdx);
  int GetMultiplayerID() const { return multiplayerID; }
  int GetMultiplayerPickupIdx() const { return multiplayerPickupIdx; }
  /// Another player took it.
  void OnRemotePicked() { Vanish(); }

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;
  void OnTriggerEnter(Collider& other) override;
  void OnDestroyed() override;
  void Vanish();

  float offset = 5;  ///< Its phase in the swell.
};
