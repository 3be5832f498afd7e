// The rows of content/tables/places.xml.
#pragma once

#include "state/factions/eParty.h"
#include "state/story/eTask.h"
#include "world/map/Location.h"

struct PlaceRow {
  int area = 0;
  eLoc type = eLoc::mission;
  std::string name;
  eParty party = eParty::player;
  eLocSize size = eLocSize::random;
  bool premium = false;
  bool hidden = false;
  eTask minTask = eTask::welcome;
  Vec2 at;  ///< Degrees north and east.

  Vec2 ChartPosition() const;
  /// Where it lies on the texture "chart/coast".
  Vec2 TexturePosition() const;
};

/// What one chart adds to the world when the player buys it.
struct SectionRow {
  std::vector<PlaceRow> place;
};

const std::vector<SectionRow>& ChartSections();
