#pragma once

#include "world/treasure/TreasurePuzzle.h"

class SideQuestsManager;
class Window_Quest;

/// The scene ashore on a treasure island: it sets out the puzzle that belongs to the map in hand or to the quest,
/// shows its clues, and pays for a hole dug in the right place.
class TreasureIsland : public Component {
public:
  static inline Ref<TreasureIsland> instance;

  /// By eObstacle: the models, and their icons.
  std::vector<Ref<Object>> prefab, icon;
  /// By direction.
  std::vector<Ref<Object>> iconC;
  /// The strip of clues runs from the first, which holds them, to the second.
  Ref<Object> iconStart, iconEnd;
  /// Copied round the edge of the grid.
  Ref<Object> boundaryStake;
  std::vector<Ref<Object>> ui;
  Ref<Object> windowLeaveLevelQuestion, windowNotFound, windowFound;
  Ref<Text> foundText;
  /// These two stand in for the sea scene's.
  Ref<Window_Quest> windowQuest;
  Ref<SideQuestsManager> sideQuestsManager;
  bool foundTreasure = false;

  const TreasurePuzzle& Puzzle() const { return *puzzle; }
  /// The point of the ground at that place.
  static Vec3 OnGround(Vec3 pos) { return WithY(pos, GetH(pos)); }
  static float GetH(Vec3 pos);
  void Dig(TreasurePuzzle::Cell cell);
  void ShowUI(bool show) const;
  void StartSearch() const { ShowUI(true); }
  Task CloseIsland();

private:
  void OnCreated() override;
  void Start() override;

  void ChooseSeed();
  void ShowClues() const;
  void PlaceObstacles() const;
  std::string OpenChest() const;

  int seed = 1;  ///< Also the difficulty.
  std::optional<TreasurePuzzle> puzzle;
};
