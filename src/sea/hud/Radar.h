#pragma once

#include "engine/Engine.h"

class Ship;

/// A dial with north at the top: the ship's heading, the wind with its no-go zone, and the other ships on the rim.
class Radar : public Component {
public:
  /// The player's ships, surrendered ones and smugglers, all others, and all others that carry cargo.
  std::array<Ref<Object>, 4> templates;
  Ref<Object> ship, wind;
  std::array<Ref<Object>, 2> deadAngle;

private:
  void Start() override;
  void Update() override;
  void Rebuild();
  void PlaceIcons(const Ship& own);

  std::vector<Ref<Ship>> ships;
  std::vector<Ref<Object>> icons;  ///< One for each of `ships`.
  double time = 0;                 ///< Of the next rebuild.
};
