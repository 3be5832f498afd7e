#pragma once

#include "models/ships/Joinery.h"
#include "models/ships/ShipDesign.h"

/// The lines of a hull. A place on its starboard side is given by a station, from 0 at the stern to 1
/// at the bow, and a level: the height above the water that its plank has amidships.
class HullShape {
public:
  static constexpr float kBulwarkMetres = 0.22f;  ///< Thickness.

  /// A stretch of the open deck between two breaks.
  struct Deck {
    float from, to;
    float level;
  };

  HullShape(ShipDesign lines, float deckHeight);

  const ShipDesign design;
  const float deck;  ///< The level of the main deck.
  const float rail;  ///< The level of its rail.
  const float draft;
  /// The level at which the stern has its full width.
  const float tuck;

  Vec3 Point(float station, float level) const;
  Vec3 Normal(float station, float level) const;
  /// On the inner face of the planking.
  Vec3 Inside(float station, float level) const;
  Vec3 Centre(float station, float level) const { return WithX(Point(station, level), 0); }

  /// From stern to bow.
  const std::vector<Deck>& Decks() const { return decks; }
  float DeckLevel(float station) const;
  float RailLevel(float station) const { return DeckLevel(station) + design.bulwark; }
  /// On the centre line of the open deck.
  Vec3 OnDeck(float station) const { return Centre(station, DeckLevel(station)); }
  /// The level of the ports of a covered tier, counted from the top.
  float TierLevel(int tier) const;

  /// A length as a difference of stations.
  float Span(float metres) const { return metres / design.length; }
  /// Stations that draw a fair curve between two others, closer together where the hull turns.
  std::vector<float> Stations(float from, float to, bool fine) const;

private:
  float Section(float level) const;
  float Plan(float station, float level) const;
  float Sheer(float station) const;
  float Lengthwise(float station, float level) const;

  std::vector<Deck> decks;
};
