// What the map's description window says about a place.
#pragma once

#include <string>
#include <vector>

#include "state/fleet/Fleet.h"

class Location;

namespace PlaceDescription {

/// What the place is, the voyage of `miles` that leads there, and the ships that wait in it.
std::string Of(const Location& place, int miles);
/// Whom any departure leaves behind for want of hands, in port or adrift; empty for nobody.
std::string LeftBehind();
std::vector<ManifestPtr> ShipsWaitingAt(const Location& place);
/// Whether a voyage that starts now would end in the dark, if the fleet did not wait for the morning.
bool EndsAtNight(int miles);
/// "1 day 6 hours"; empty for none.
std::string Duration(int hours);

}  // namespace PlaceDescription
