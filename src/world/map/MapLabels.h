#pragma once

#include "engine/Engine.h"

class Location;

/// Writes on the open map: the name under each place, the goods of the day above a town, and the rings that draw the
/// eye. It sits on the sheet, and all that it makes lies on the sheet too.
class MapLabels : public Component {
public:
  // What it copies. All are switched off.
  Ref<Object> textLocation, textLocationBkg, cargoIcon;
  /// The rings of a mission, of a base to fight for, and of where the player is asked to go.
  std::array<Ref<Object>, 3> particlePrefab;
  Ref<Object> chooseBasePrompt;  ///< Shown while the player picks a town as his reward.

  /// Replaces what is there. `pointedOut` may be null.
  void Fill(const Location* pointedOut);
  void Clear();

private:
  enum class Ring { mission, battle, goal };

  void Annotate(Location& place, bool pointedOut);
  void ShowTreasureIsland(const Location* pointedOut);
  void AddLabel(const Location& place, const std::string& caption, Color color);
  /// Below its place, or where the others leave room for it.
  void PlaceBetweenOthers(const Text& label);
  void AddGoodsOfTheDay(const Location& town);
  void AddRing(const Location& place, Ring ring);
  Object* Add(const Object& pattern, const Location& place, float rise);

  Ref<Object> notes;
  std::vector<Bounds> taken;  ///< On the sheet, by the fleet, flags, prices and names.
};
