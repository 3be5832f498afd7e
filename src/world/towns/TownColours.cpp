/*
 * Looks up the town's original party among the customs and hands the colours of the first match to
 * the shaders as global values.
 */
#include "world/towns/TownColours.h"

#include "engine/render/Graphics.h"
#include "world/areas/Location_GenerateTownIsland.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

RECORD(TownColours::Custom, FIELDS(party, roof, wall));
COMPONENT(TownColours, FIELDS(customs));

namespace {

void Paint(const TownColours::Custom& custom) {
  Graphics::globals.SetColor("_LocalRoof", custom.roof);
  Graphics::globals.SetColor("_LocalWall", custom.wall);
}

}  // namespace

void TownColours::Start() {
  const Location* town = Map::GetLocation(Location_GenerateTownIsland::SeedFor(*object));
  if (!town) return;
  const auto custom = std::ranges::find(customs, town->originalParty, &Custom::party);
  if (custom != customs.end()) Paint(*custom);
}

// Both colours are clear by default. A town without a custom sets nothing at its start, so without
// this it would inherit the last town's colours.
void TownColours::OnDisabled() { Paint({}); }
