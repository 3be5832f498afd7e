/*
 * Works out where a ship's guns and deck fittings stand, from the lines of her hull and the gun
 * counts of her type. The broadside is divided between covered tiers and open decks, while bow and
 * stern guns stand on deck or, where that is too high, behind ports in the hull. The fittings come
 * last and compete for the centre line through `Claim`, which records each stretch it grants in
 * `taken`.
 */
#include "models/ships/ShipLayout.h"

#include "sea/batteryDirection.h"
#include "state/fleet/ShipDataElement.h"

namespace {

constexpr float kOpenDeckShare = 0.45f;  // of the guns of one covered tier
constexpr float kCarriageMetres = 1.05f;
constexpr float kChaserSpacingMetres = 1.3f;
constexpr float kHighDeckMetres = 3.7f;    // chasers on it would fire over a small ship
constexpr float kPortProudMetres = 0.08f;  // clear of the wales

/// The middle of the `index`th of `count` equal parts of 0..1.
float Share(int index, int count) { return (float(index) + 0.5f) / float(count); }

float YawOf(Vec3 direction) { return std::atan2(direction.x, direction.z) * kRadToDeg; }

}  // namespace

// Members are initialised in the order of their declaration, which matters here: `design` refers
// into `hull`, and `rig` and `gunScale` read `design`.
ShipLayout::ShipLayout(const ShipDesign& lines, const ShipDataElement& row)
    : hull(lines, row.barrelPosY), design(hull.design), rig(design.Rig()), gunScale(std::min(design.bulwark, 1.0f)) {
  ArmBroadside(row.GetGunsCount(batteryDirection::right));
  ArmBow(row.GetGunsCount(batteryDirection::front));
  ArmStern(row.GetGunsCount(batteryDirection::back));
  FurnishDeck(!row.HasBlockedUpgrade(eUpgrade::mortar1));
}

void ShipLayout::ArmBroadside(int count) {
  // With 20 guns and two gun decks, 20 * 0.45 / 2.45 rounds to 4 in the open. Without gun decks
  // the fraction is 1 and all of them are.
  const int inTheOpen = RoundToInt(float(count) * kOpenDeckShare / (float(design.gunDecks) + kOpenDeckShare));
  int below = count - inTheOpen;
  for (int tier = design.gunDecks - 1; tier >= 0; --tier) {
    // Works downwards, so a remainder ends up in the lowest tier: 17 guns on two tiers give 8
    // above and 9 below.
    const int guns = below / (tier + 1);
    ArmTier(tier, guns);
    below -= guns;
  }
  ArmOpenDecks(inTheOpen);
}

void ShipLayout::ArmTier(int tier, int count) {
  const float level = hull.TierLevel(tier);
  // Alternate tiers are staggered, so that no frame is cut by two ports.
  const float stagger = (tier % 2 ? 0.2f : -0.2f) / float(std::max(count, 1));
  for (int i = 0; i < count; ++i) {
    const float station = 0.09f + 0.81f * (Share(i, count) + stagger);
    const Vec3 normal = hull.Normal(station, level);
    broadside.push_back(
        {hull.Point(station, level), YawOf(normal), true, std::asin(normal.y) * kRadToDeg, station, level});
  }
}

/// The stretches of open deck that carry guns. A ship with a gun deck keeps her waist and poop clear.
std::vector<HullShape::Deck> ShipLayout::GunPlatforms() const {
  const float margin = hull.Span(0.5f);
  const bool castlesOnly = design.gunDecks > 0 && !design.aft.empty();
  std::vector<HullShape::Deck> platforms;
  for (HullShape::Deck deck : hull.Decks()) {
    const int steps = RoundToInt((deck.level - hull.deck) / design.step);
    // Guns stand on the main deck and one step above it, no higher.
    if (steps > 1 || (castlesOnly && steps == 0)) continue;
    deck.from = std::max(deck.from + margin, 0.1f);
    deck.to = std::min(deck.to - margin, design.fullness > 2.4f ? 0.88f : 0.8f);
    const float paddle = hull.Span(PaddleRadius() + 0.6f);
    // A deck that runs past the paddle wheel is split around it: the after part is added here, the
    // forward part below.
    if (design.Has(Feature::paddles) && deck.from < kPaddleStation && deck.to > kPaddleStation) {
      platforms.push_back({deck.from, kPaddleStation - paddle, deck.level});
      deck.from = kPaddleStation + paddle;
    }
    if (deck.to > deck.from) platforms.push_back(deck);
  }
  return platforms;
}

void ShipLayout::ArmOpenDecks(int count) {
  const std::vector<HullShape::Deck> platforms = GunPlatforms();
  float room = 0;
  for (const HullShape::Deck& deck : platforms) room += deck.to - deck.from;
  for (const HullShape::Deck& deck : platforms) {
    // Each deck takes its share of the guns still left over the room still left, so rounding loses
    // none. For 5 guns on stretches of 0.3 and 0.2, the first gets 3 and the last 2 / 0.2 * 0.2 =
    // 2.
    const int guns = RoundToInt(float(count) * (deck.to - deck.from) / room);
    room -= deck.to - deck.from;
    count -= guns;
    for (int i = 0; i < guns; ++i) {
      const float station = Lerp(deck.from, deck.to, Share(i, guns));
      const float level = deck.level + 0.52f * gunScale;
      // The side is measured at the height of the gun, where it may be narrower than at the deck,
      // but the carriage stands on the deck.
      const Vec3 port = WithY(hull.Inside(station, level), hull.Point(station, deck.level).y);
      broadside.push_back({port - kRight * kCarriageMetres * gunScale, 90, false, 0, station, level});
    }
  }
}

void ShipLayout::ArmBow(int count) {
  if (hull.OnDeck(1).y > kHighDeckMetres) return ArmEnd(bowGuns, count, 1, hull.tuck);
  // The guns stand as far forward as the narrowing deck has room for.
  const float halfWidth = float(count) * kChaserSpacingMetres * gunScale / 2;
  // Steps aft until the deck is wide enough for the row, at most to about 0.8. Two guns at full
  // scale need 1.3 m to each side and stand 0.65 m off the centre line.
  float station = 0.97f;
  while (station > 0.8f && hull.Inside(station, hull.DeckLevel(station)).x < halfWidth) station -= 0.01f;
  for (int i = 0; i < count; ++i) {
    const Vec3 offset{halfWidth * (2 * Share(i, count) - 1), 0, -kCarriageMetres * gunScale};
    bowGuns.push_back({.position = hull.OnDeck(station) + offset});
  }
}

void ShipLayout::ArmStern(int count) {
  if (hull.OnDeck(0).y > kHighDeckMetres) return ArmEnd(sternGuns, count, 0, 0.85f * hull.tuck);
  const Vec3 corner = hull.Inside(0, hull.DeckLevel(0));
  for (int i = 0; i < count; ++i) {
    const float x = 0.85f * corner.x * (2 * Share(i, count) - 1);
    sternGuns.push_back({WithX(corner, x) + kForward * 0.8f * gunScale, 180});
  }
}

/// Behind ports to both sides of the stem or the sternpost, from there outwards.
void ShipLayout::ArmEnd(std::vector<Gun>& guns, int count, float end, float level) {
  const float yaw = end == 1 ? 0 : 180, overhang = end == 1 ? design.stem : design.counter + 0.4f;
  for (int i = 0; i < count; ++i) {
    // Pairs from the middle outwards, port side first: -0.65, 0.65, -1.95, 1.95 m.
    const float side = i % 2 ? 1 : -1, x = kChaserSpacingMetres * (0.5f + float(i / 2));
    // Moves towards midships until the hull is wide enough for this port.
    float station = end;
    while (hull.Point(station, level).x < x) station = Lerp(station, 0.5f, 0.005f);
    // The station is untouched only if the flat end itself is wide enough, so exact comparison is
    // right. The port then leans with the overhang; otherwise it takes the normal of the side,
    // mirrored for port.
    const bool square = station == end;
    const Vec3 wall =
        square ? Normalize(Vec3(0, -overhang, end == 1 ? 1 : -1)) : hull.Normal(station, level) * Vec3(side, 1, 1);
    guns.push_back({.position = WithX(hull.Point(station, level), side * x) + wall * kPortProudMetres,
                    .yaw = yaw,
                    .inWall = true,
                    .lean = std::asin(wall.y) * kRadToDeg,
                    .turn = DeltaAngle(yaw, YawOf(wall))});
  }
}

void ShipLayout::FurnishDeck(bool withMortar) {
  // The order of claims below is their priority, since each takes room from the later ones. The
  // masts are entered without a check because they cannot move; an optional fitting that finds no
  // room is left out.
  for (const MastDesign& mast : rig.Mast) taken.push_back({mast.at, 1.3f});
  // The wheel stands before a mizzen mast, which would otherwise fill the helmsman's view.
  const float mizzen = rig.Mast.back().at;
  // Needs 3.6 m between the mast and the break of the after deck, enough for the wheel's 2 m
  // centred 2.6 m ahead.
  const bool roomBefore = mizzen < 0.3f && (design.aft.empty() || mizzen + hull.Span(3.6f) < design.aft.front());
  const float helmWish = roomBefore ? mizzen + hull.Span(2.6f) : 0.11f;
  // A ship must have a helm, so it falls back on the wished place, which is then not entered in
  // `taken`.
  helm = Claim(2, helmWish).value_or(Berth{helmWish, 0}).station;

  if (design.Has(Feature::paddles)) funnel = Claim(3, kPaddleStation);

  if (design.Has(Feature::pagoda) || design.Has(Feature::deckhouse))
    house = Claim(0.11f * design.length, design.Has(Feature::pagoda) ? 0.05f : 0.6f);
  if (design.Has(Feature::whaleboats)) tryworks = Claim(3, 0.62f);
  if (design.Has(Feature::boat)) boat = Claim(Clamp(0.15f * design.length, 3.4f, 8), 0.6f);
  if (withMortar) mortar = Claim(2, 0.72f);
  for (const float near : {0.45f, 0.72f, 0.32f})
    if (const auto hatch = Claim(Clamp(0.07f * design.length, 1.6f, 3.2f), near)) hatches.push_back(*hatch);
  if (design.length > 25) capstan = Claim(1.8f, 0.36f);
  for (const float near : {0.55f, 0.8f})
    if (const auto store = Claim(1.3f, near)) stores.push_back(*store);
}

std::optional<ShipLayout::Berth> ShipLayout::Claim(float metres, float near) {
  // Tries the wished station, then 0.01 forward, 0.01 aft, 0.02 forward and so on up to 0.29, so a
  // tie goes to the forward place.
  for (int step = 0; step < 30; ++step)
    for (const float direction : {1.0f, -1.0f}) {
      const Berth berth{near + direction * 0.01f * float(step), metres};
      if (IsFree(berth)) return taken.emplace_back(berth);
    }
  return std::nullopt;
}

bool ShipLayout::IsFree(Berth wanted) const {
  const float from = wanted.station - hull.Span(wanted.metres / 2), to = wanted.station + hull.Span(wanted.metres / 2);
  // Both ends must lie on the same deck level, or the fitting would straddle a step.
  if (from < 0.03f || to > 0.88f || hull.DeckLevel(from) != hull.DeckLevel(to)) return false;
  return std::ranges::none_of(taken, [&](Berth other) {
    // Leaves 0.2 m between neighbours: a 2 m helm and a 1.3 m mast need 1.85 m between their
    // centres.
    return std::abs(other.station - wanted.station) < hull.Span((other.metres + wanted.metres) / 2 + 0.2f);
  });
}
