// Proves that every ship type can be built.
#include "Checks.h"
#include "engine/Engine.h"

namespace {

void CheckShips() {
  std::set<std::string> ids;
  for (const XmlElement& row : TableRows("ships")) {
    const std::string id = row.Get("id");
    // The second of the pair is false for an id seen before. Such a row still has its design
    // looked up.
    if (!ids.insert(id).second) Log::Error("{}: {} is the id of another ship type", row.place.ToString(), id);
    if (!Templates::Load("Ships/" + id))
      Log::Error("{}: ship type {} has no design in tables/ship_designs.xml", row.place.ToString(), id);
  }
}

// Lets main find the check by this name.
const bool kRegistered = Checks::Add("ships", CheckShips);

}  // namespace
