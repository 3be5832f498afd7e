#pragma once

class Location;

/// History as it befalls the towns: as the years pass they change hands, by content/tables/town_history.xml.
class TownsParty {
public:
  TownsParty() = delete;

  /// Gives the town its rightful owner at today's date.
  static void UpdateParty(Location& town);
};
