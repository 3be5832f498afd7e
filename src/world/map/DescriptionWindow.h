#pragma once

#include "engine/Engine.h"

class Location;
class Manifest;

/// The sheet beside the map that describes the chosen place, or a ship that is away on her own, and offers what can
/// be done about it.
class DescriptionWindow : public Component {
public:
  /// Which of the buttons a place gets.
  struct Offers {
    bool sail = false;
    bool switchToTown = false;
    bool attack = false;
    /// The town could be attacked by a better-armed fleet.
    bool attackDenied = false;
    bool takeAsBase = false;

    bool operator==(const Offers&) const = default;
  };

  Ref<Text> locationName;
  Ref<Object> locationDescr;
  Ref<Object> buttonStart, buttonSwitchToTown, buttonAttackTown, buttonNoAttackTown, buttonSelectTownAsNewBase;
  Ref<Object> buttonReturnFromIndependentMission;
  /// Covers the start button while the fleet is not fit to leave port.
  Ref<Object> buttonNoMapPort;
  Ref<Object> checkboxSailOptimal;

  static Offers OffersFor(const Location& place);
  void ShowPlace(Location& place) const;
  void ShowShipOnIndependentMissionDescription(const Manifest& ship);
  void ReturnShipFromIndependentMission() const;

private:
  void Show(const std::string& title, const std::string& text, const Offers& offers) const;

  int currentIndependentMissionShipUID = 0;
};
