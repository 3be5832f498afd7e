/*
 * Applies a table of dated changes of ownership to one town at a time.
 */
#include "state/factions/TownsParty.h"

#include "state/factions/eParty.h"
#include "state/story/GameDate.h"
#include "world/map/Location.h"

/// A town passing to a nation.
struct TownPartyData {
  int area = 0;
  int month = 1;
  int year = 0;
  eParty party = eParty::num;
};
RECORD(TownPartyData, FIELDS(area, month, year, party));

void TownsParty::UpdateParty(Location& town) {
  static const std::vector<TownPartyData> TownsToChange = ReadTable<TownPartyData>("town_history");
  // Every change already reached is applied in table order and the last one wins, so a town's
  // entries must stand in order of date.
  for (const TownPartyData& change : TownsToChange) {
    if (town.In(change.area) && GameDate::HasReached(change.year, change.month)) town.ChangeTownParty(change.party);
  }
}
