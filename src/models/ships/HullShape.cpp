/*
 * Turns a ship's design into a smooth surface that can be sampled at any station, 0 at the stern
 * to 1 at the bow, and any level in metres above the water. Point combines the section, the plan,
 * the sheer and the overhangs, and Normal and Inside are derived from it. The constructor fixes
 * the main heights and cuts the length into decks; after that the queries only read them.
 */
#include "models/ships/HullShape.h"

#include <span>

namespace {

constexpr float kWidestStation = 0.48f;
constexpr float kLowestStation = 0.42f;
constexpr float kWaterlineShare = 0.92f;  // of the design's length
constexpr float kTopTierDropMetres = 0.95f;
constexpr float kLowestPortMetres = 1.55f;
constexpr float kTierSpacingMetres = 1.9f;

// Closest together near the ends, where the plan curves fastest. They must stay in rising order,
// because Stations copies them as they stand.
constexpr float kFineStations[] = {0.012f, 0.04f, 0.09f, 0.16f, 0.25f, 0.36f, 0.48f, 0.6f,
                                   0.7f,   0.78f, 0.85f, 0.9f,  0.94f, 0.97f, 0.99f};
constexpr float kCoarseStations[] = {0.06f, 0.22f, 0.48f, 0.72f, 0.87f, 0.96f};

}  // namespace

// The later members are computed from `design` and `deck`, so the class must declare those two
// first: members are initialised in order of declaration.
HullShape::HullShape(ShipDesign lines, float deckHeight)
    : design(std::move(lines)),
      deck(deckHeight),
      rail(deck + design.bulwark),
      draft(design.beam * 0.3f),
      tuck(std::min(0.5f * deck, 2.2f)) {
  std::vector<float> breaks{0};
  breaks.insert(breaks.end(), design.aft.rbegin(), design.aft.rend());
  for (const float length : design.fore) breaks.push_back(1 - length);
  breaks.push_back(1);
  for (size_t i = 0; i + 1 < breaks.size(); ++i) {
    // The waist has as many stretches abaft it as there are after castles, and each stretch away
    // from it is one step higher. Castles of 0.3 and 0.15 aft and 0.2 forward give breaks 0, 0.15,
    // 0.3, 0.8, 1 and steps 2, 1, 0, 1. Both lists must run from longest to shortest.
    const int steps = std::abs(int(i) - int(design.aft.size()));
    decks.push_back({breaks[i], breaks[i + 1], deck + design.step * float(steps)});
  }
}

/// The breadth at a level, as a share of the beam.
float HullShape::Section(float level) const {
  const float widest = std::min(0.35f * deck, 1.8f);
  if (level < widest) {
    // Depth is 0 at the widest level and 1 at the keel, where the breadth falls to nothing.
    const float depth = Clamp01((widest - level) / (widest + draft));
    return std::pow(1 - std::pow(depth, 2.8f), 0.6f);
  }
  const float rise = (level - widest) / (rail - widest);
  // The side has drawn in by the full tumblehome at the rail; above it the castles go on narrowing
  // in a straight line.
  return 1 - design.tumblehome * (rise < 1 ? std::pow(rise, 1.4f) : 1 + 0.7f * (rise - 1));
}

/// The breadth at a station, as a share of the greatest at that level.
float HullShape::Plan(float station, float level) const {
  if (station > kWidestStation) {
    const float run = InverseLerp(kWidestStation, 1, station);
    // A larger exponent keeps the breadth further forward, so the bow is fuller at the rail than
    // at the waterline.
    const float flare = 1.05f + 0.55f * Clamp(level / rail, -0.5f, 1);
    const float bluntness = Lerp(1, 0.55f, InverseLerp(1.5f, 3.3f, design.fullness));
    const float stemWidth = design.bow == BowStyle::junk ? 0.46f * SmoothStep(-1, rail, level) : 0;
    return Lerp(stemWidth, 1, std::pow(1 - std::pow(run, design.fullness * flare), bluntness));
  }
  const float run = InverseLerp(kWidestStation, 0, station);
  if (design.stern == SternStyle::round)
    return Lerp(design.transom * SmoothStep(0.7f * deck, rail + 0.5f, level), 1, std::sqrt(1 - std::pow(run, 5.0f)));
  const float sternWidth = design.transom * SmoothStep(-0.6f, tuck, level);
  return Lerp(sternWidth, 1, 1 - std::pow(run, Lerp(3.4f, 2.3f, level / tuck)));
}

float HullShape::Sheer(float station) const {
  return design.sheer.x * Square(InverseLerp(kLowestStation, 1, station)) +
         design.sheer.y * Square(InverseLerp(kLowestStation, 0, station));
}

float HullShape::Lengthwise(float station, float level) const {
  // Cuts the stem back under water only, by 1.2 times the draft at the keel.
  const float forefoot = 1.2f * Square(std::min(level, 0.0f)) / draft;
  const float bowOverhang = design.stem * level - forefoot;
  const float sternOverhang = design.counter * std::max(level, 0.0f) + 0.4f * Clamp(level, 0, tuck);
  // The fourth powers keep both overhangs near the ends: amidships each has only a sixteenth of
  // its effect.
  return (station - 0.5f) * design.length * kWaterlineShare + bowOverhang * std::pow(station, 4.0f) -
         sternOverhang * std::pow(1 - station, 4.0f);
}

Vec3 HullShape::Point(float station, float level) const {
  // The share of sheer, a * (2 - a), is 0 at the waterline, 0.75 halfway up and 1 from the deck
  // upwards, so the waterline stays level.
  const float aboveWater = Clamp01(level / deck);
  return {design.beam / 2 * Section(level) * Plan(station, level),
          level + Sheer(station) * aboveWater * (2 - aboveWater), Lengthwise(station, level)};
}

Vec3 HullShape::Normal(float station, float level) const {
  // At either end the clamp leaves a one-sided difference. The order of the cross product makes
  // the normal point outwards.
  const Vec3 along = Point(std::min(station + 0.01f, 1.0f), level) - Point(std::max(station - 0.01f, 0.0f), level);
  const Vec3 up = Point(station, level + 0.15f) - Point(station, level - 0.15f);
  return Normalize(Cross(up, along));
}

Vec3 HullShape::Inside(float station, float level) const {
  const float end = Span(kBulwarkMetres);
  const Vec3 point = Point(Clamp(station, end, 1 - end), level);
  return WithX(point, std::max(point.x - kBulwarkMetres, 0.0f));
}

float HullShape::DeckLevel(float station) const {
  // A station exactly on a break belongs to the deck abaft it.
  for (const Deck& stretch : decks)
    if (station <= stretch.to) return stretch.level;
  return decks.back().level;
}

float HullShape::TierLevel(int tier) const {
  const float top = deck - kTopTierDropMetres;
  // Tiers lie 1.9 m apart unless that would sink the lowest below 1.55 m: three tiers under a deck
  // at 5.5 come to 4.55, 3.05 and 1.55. The inner minimum of 1 avoids dividing by zero.
  const float room = (top - kLowestPortMetres) / float(std::max(design.gunDecks - 1, 1));
  return top - float(tier) * std::min(room, kTierSpacingMetres);
}

std::vector<float> HullShape::Stations(float from, float to, bool fine) const {
  std::vector<float> stations{from};
  for (const float station : fine ? std::span<const float>(kFineStations) : std::span<const float>(kCoarseStations))
    if (station > from + 0.005f && station < to - 0.005f) stations.push_back(station);
  stations.push_back(to);
  return stations;
}
