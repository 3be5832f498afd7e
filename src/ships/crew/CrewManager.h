#pragma once

#include "engine/Engine.h"

class Ship;

/// The figures on a ship's deck: a helmsman, a hand at every deck gun and the model's own sailors.
/// They thin out as the crew falls. It sits on the object that holds the steering wheel.
class CrewManager : public Component {
public:
  static constexpr int kMaterialCount = 7;

  Ref<Ship> ship;
  bool standingCrew = true;  ///< Lets some gunners stand upright.

  std::vector<Ref<Object>> sailors;  ///< Those at the end are the first to go.
  Ref<Object> helmsman;
  Ref<Object> root;

  /// The clothes of a figure, from 0 to `kMaterialCount` - 1.
  static std::shared_ptr<Material> SailorMaterial(int index);
  /// Dresses every part of a figure in clothes drawn at random.
  static void DressAtRandom(Object& figure);

  void UpdateCrew();
  void UpdateVisibility();

private:
  void OnCreated() override;
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  Task StartYielded();

  void PlaceHelmsman();
  void PlaceGunners();
  Object* PlaceGunner(const Object& gun);
  void GatherDeckSailors();
  void Shuffle();

  /// How the last gunner on any ship was turned: -1, 0 or 1.
  static inline int sailorAngle = 0;

  int crew = -1;  ///< The crew count on show.
  bool ready = false;
  double time = 0;  ///< Of the next update.
};
