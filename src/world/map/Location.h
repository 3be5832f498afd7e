#pragma once

#include "engine/Engine.h"

class Mission;
enum class eCargo;
enum class eParty;
enum class eTask;

ENUM(eLoc, mission, town, isBase, multiplayer, treasureIsland);
ENUM(eLocSize, random, small, med, big, capital);

/// A place on the world map. Its `area` is its identity everywhere: below 100 a base, 100 to 199
/// a town, 200 to 999 a spot at sea, 1000 and above a hidden port. Treasure islands count from 1 on their own.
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
  eParty originalParty{};            ///< The owner before the player conquered it.
  std::shared_ptr<Mission> mission;  ///< What waits at a mission spot.
  bool showOptimal = false;          ///< A voyage here would end at night.

  bool In(int a) const { return area == a; }
  bool IsPort() const { return type == eLoc::town || type == eLoc::isBase; }
  /// It lies in a section of the chart that the player owns.
  bool IsPresent() const;
  std::string GetName();
  /// In the world, where it follows the scroll and the zoom.
  Vec3 Pos() const { return WithZ(object->Position(), 0); }
  /// On the sheet, where it does not.
  Vec2 ChartPos() const { return object->LocalPosition(); }

  // Owners.

  /// The flag to show: the player's over their own bases.
  eParty GetParty() const;
  void ChangeTownParty(eParty p);
  void RestoreOriginalParty() { party = originalParty; }
  /// For a town that a quest has granted.
  void BecomeExtraBase();

  // The goods of the day; `eCargo::num` for none.

  eCargo GetExpensiveCargo() const;
  eCargo GetCheapCargo() const;

  // Its icon.

  /// Works out its owner, its mission and whether it shows; at most once a frame.
  void UpdateOnEnable();
  void Show();
  void Hide() { SetVisible(false); }
  bool IsVisible() const { return visible; }
  /// Whether the captain knows of it. While he chooses a base, his chart shows less.
  bool IsCharted() const;
  void PrepareDescription();
  /// Makes it the destination and fills the description window.
  void Click();

  // Creating the place's scenery in the sea scene.

  void StartMission();
  void StartMissionMulti(int mType);

private:
  void OnCreated() override;
  void OnEnabled() override { UpdateOnEnable(); }

  void ReportWrongKind() const;
  std::shared_ptr<Mission> FindMission() const;
  bool ShouldShow() const;
  bool ShouldShowSpot() const;
  void SetVisible(bool on);

  int refreshedFrame = -1;
  bool visible = false;
};
