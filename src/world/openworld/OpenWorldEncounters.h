#pragma once

#include "engine/Engine.h"

class Ship;

/// Fills the sea ahead of the player in the open world with passing ships, reefs, flotsam and a wreck, and clears away
/// what he has left behind, stragglers of his own fleet included.
class OpenWorldEncounters : public Component {
public:
  std::vector<Ref<Object>> wreckPrefab;

  /// Removes the ship of that slot if she is far away, or brings one if it is empty.
  void OtherShip(int index);
  /// The same for the one wreck; it needs a shore to lie on.
  void GenerateWreck();

private:
  void OnCreated() override;
  void Update() override;

  void BringShips();
  void GenerateReef();
  void BringCrate();
  void BringSurvivor();
  bool TryCreateAtAngle(Vec3 from, float degrees);
  void CreateWreck(Vec3 pos);
  void CheckShips() const;
  void CheckPlayerShips();
  void CheckChart();

  // Ships to come before the next of each kind. The whalers' goes on from voyage to voyage, whoever is at sea.
  static inline int whalerCounter = 4;
  int ghostShipCounter = 0;
  bool isOffChart = false;  ///< He has been told that the wind takes him back.

  std::array<Ref<Ship>, 3> otherShipArr;
  std::vector<Ref<Object>> reef;
  Ref<Object> floatingCrate, survivor, wreck;
  // When each is next due.
  double shipTime = 0, checkShipTime = 0;
  double gTime = 0;   ///< Reefs and crates.
  double suTime = 0;  ///< Survivors.
};
