#pragma once

#include "world/treasure/TreasurePuzzle.h"

/// The player's figure on a treasure island. He faces the way the camera looks, shows with arrows how far he would
/// get, and walks or digs when a button tells him.
class IslandSailor : public Component {
public:
  Ref<Object> arrowPrefab;
  /// Gets "Walk" and "Stop".
  Ref<Object> character;
  TreasurePuzzle::Cell posM;  ///< Where he stands, or where his walk will end.

  Task Move();
  void Dig();
  void Restart();
  /// Takes one of the world's level axes, after the walk if he is on one.
  void UpdateDir(Vec3 d);
  bool IsWalking() const { return move; }

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;

  TreasurePuzzle::Cell Step() const { return {RoundToInt(dir.x), RoundToInt(dir.z)}; }
  void StandOnCell();
  void UpdateArrows() const;
  void ClearArrows() const;

  std::vector<Ref<Object>> arrows;
  Vec3 dir = kRight;
  Vec3 nextDir = kRight;
  bool move = false;
};
