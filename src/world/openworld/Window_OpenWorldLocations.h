#pragma once

#include "engine/Engine.h"

class Location;

/// The offer to dock at the port or the treasure island that the fleet has come close to in the open world. The same
/// button enters a town that has just been fought for, and ends a raid in a port-attack match.
class Window_OpenWorldLocations : public Component {
public:
  static inline Ref<Window_OpenWorldLocations> instance;
  static inline Ref<Location> location;

  Ref<Object> button;
  Ref<Text> text;

  static void AllowDockingAfterTownBattle();
  void SetSail();

private:
  void OnCreated() override { instance = this; }
  void Start() override;
  void Update() override;

  void LookForFinish() const;
  void LookForPort() const;
  void LookForTreasureIsland();
  /// No caption hides the button.
  void Offer(const std::optional<std::string>& caption) const;

  double time = 0;  ///< Of the next look.
  bool treasureIsland = false;
  bool allowDockingAfterTownBattle = false;
};
