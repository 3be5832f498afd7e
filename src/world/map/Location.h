#pragma once

#include "engine/Engine.h"

enum class eCargo;
enum class eParty;
enum class eTask;

ENUM(eLoc, mission, town, isBase, multiplayer, treasureIsland);
ENUM(eLocSize, random, small, med, big, capital);

/// A place on the world map. Its `area` is its identity everywhere: below 100 a base, 100 to 199
/// a town, 200 to 999 a spot at sea, 1000 and above a hidden port.
class Location : public Component {
public:
  std::string lName = "Town";
  std::string description;
  eLoc type = eLoc::mission;
  eParty party{};
  eLocSize size = eLocSize::random;
  int area = 0;
  bool premium = false;
  bool hiddenTown = false;
  eTask minTask{};
  eParty originalParty{};  ///< The owner before the player conquered it.

  bool In(int a) const { return area == a; }
  bool IsVisible() const;
  std::string GetName();
  /// The flag to show: the player's over their own bases.
  eParty GetParty() const;
  void ChangeTownParty(eParty p);
  void RestoreOriginalParty() { party = originalParty; }

  // The goods of the day; `eCargo::num` for none.
  eCargo GetExpensiveCargo() const;
  eCargo GetCheapCargo() const;

  // Creating the place's scenery in the sea scene.
  void StartMission();
  void StartMissionMulti(int mType);
};
