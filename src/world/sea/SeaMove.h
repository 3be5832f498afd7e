#pragma once

#include "engine/Engine.h"

class Ship;

/// The surface of the sea. Its mesh is fine only near the middle, so it keeps up with the player's ship, a tile at a
/// time, and lowers its waves for each jump. It also keeps the clock and the origin that the water's shaders go by.
class SeaMove : public Component {
public:
  float size = 50;  ///< Of a tile.
  float speed = 1;  ///< Of the drift, in metres a second.

  /// The player's ship, or the one that an observer watches. May be null.
  static Ship* FollowedShip();

private:
  enum class Jump { still, sinking, rising };

  void Update() override;
  void LateUpdate() override;
  void Heave();
  void Follow(Ship& ship);
  void MoveToTile();

  glm::ivec2 myTile{0, 0};
  glm::ivec2 shipTile{0, 0};
  float offsetX = 0;  ///< The drift within the tile.
  float yMul = 1;     ///< Scales the height of the waves.
  Jump jump = Jump::still;
  float time = 1;  ///< Real seconds, less the pauses: the sea does not race when the game is sped up.
  float dt = 0;
  Ref<Ship> prevShip;
};
