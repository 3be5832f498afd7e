// Planks the starboard half of a hull.
#include "models/ships/ShipMeshes.h"

using namespace Finishes;

namespace {

constexpr float kBootTopLevel = 0.3f;  // the bottom's coating shows this far above the water
// Half the height of the painted band round a row of ports when there are gun decks. It exceeds
// the 0.39 m half height of a port, so colour shows above and below the lids.
constexpr float kStripeHalfMetres = 0.52f;
constexpr float kStemHalfMetres = 0.16f;
constexpr Color kCopper = Hex(0xA8623C);
constexpr Color kTallow = Hex(0xCFC5A8);
constexpr Color kWeed = Hex(0x3F5A34);

// Draws from the centre line at x = 0 out to starboard, with stations running from 0 at the stern
// to 1 at the bow and levels in metres above the water. It only borrows the layout and the
// Joinery, so it must not outlive them.
class HullPlanker {
public:
  HullPlanker(const ShipLayout& layout, Joinery& joinery)
      : ship(layout), hull(layout.hull), design(layout.design), b(joinery) {}

  void Build() {
    PlankSide();
    for (const HullShape::Deck& deck : hull.Decks()) LayDeck(deck);
    // Each break joins a deck to the one abaft it, so the loop starts at 1 and a ship with a
    // single deck has none.
    for (size_t i = 1; i < hull.Decks().size(); ++i) CloseBreak(hull.Decks()[i - 1], hull.Decks()[i]);
    FitWales();
    CutPorts();
    // A junk's bow is square and already closed by the strakes, so it takes an eye in place of a
    // stem and head.
    if (design.bow == BowStyle::junk)
      PaintEye();
    else
      BuildHead();
    if (b.fine && design.Has(Feature::shields)) HangShields();
  }

private:
  /// The levels of the rows of ports that the livery follows, lowest first.
  std::vector<float> PortLevels() const {
    if (design.gunDecks == 0) return {hull.deck + 0.42f * design.bulwark};
    std::vector<float> levels;
    // Tier 0 is the top one, so counting down yields rising levels. PlankSide and FitWales rely on
    // that order when they take front() as the lowest row.
    for (int tier = design.gunDecks - 1; tier >= 0; --tier) levels.push_back(hull.TierLevel(tier));
    return levels;
  }
  float StripeHalf() const { return design.gunDecks > 0 ? kStripeHalfMetres : 0.36f * design.bulwark; }
  Color Accent(Pattern pattern = Pattern::planks) const { return Finish(design.accent, pattern); }

  // Lines over the same stretch have the same stations, so any two of them can be joined by a
  // Strip. `proud` moves the points out along the hull's normal.
  Path Line(float from, float to, float level, float proud = 0) const {
    Path line;
    for (const float station : hull.Stations(from, to, b.fine)) {
      const Vec3 point = hull.Point(station, level);
      line.push_back(proud == 0 ? point : point + hull.Normal(station, level) * proud);
    }
    return line;
  }

  /// A band of the side between two levels, carried across the stern and a square bow.
  void Strake(float from, float to, float low, float high, Color finish) {
    // Drops slivers and also bands of negative height, which PlankSide asks for whenever it has
    // already planked past a requested top.
    if (high - low < 0.02f) return;
    const std::vector<float> stations = hull.Stations(from, to, b.fine);
    const int first = b.VertexCount();
    for (const float level : {low, high})
      for (const float station : stations) {
        const Vec3 point = hull.Point(station, level);
        // The shade climbs from 0.72 at 0.2 m below the water to full colour at 1.4 m above it. It
        // is set for each vertex, so it blends up the strake.
        b.Paint(Shaded(finish, Lerp(0.72f, 1, (level + 0.2f) / 1.6f)));  // wet and weathered low down
        // Texture coordinates are metres along and up the ship, so the planks keep their scale and
        // line up from one strake to the next.
        b.Vertex(point, hull.Normal(station, level), {point.z, level});
      }
    b.Stitch(first, int(stations.size()), true);
    // The exact comparisons work because callers pass a literal 0 or 1 for a stretch that reaches
    // the end, and Stations keeps both ends unchanged.
    if (from == 0) CloseEnd(0, low, high, Shaded(finish, 0.85f));
    if (to == 1 && design.bow == BowStyle::junk) CloseEnd(1, low, high, finish);
  }

  void CloseEnd(float station, float low, float high, Color finish) {
    b.Paint(finish);
    // The flat panel runs from the centre line to the side. The factor is -0.5 at the stern and
    // 0.5 at the bow, so it faces away from the ship.
    b.Panel(
        {hull.Centre(station, low), hull.Point(station, low), hull.Point(station, high), hull.Centre(station, high)},
        kForward * (station - 0.5f));
  }

  // Planks from the keel upwards in bands, with `level` holding the height reached so far. The
  // calls must stay in rising order for each colour to get its band.
  void PlankSide() {
    float level = -hull.draft;
    const auto plankUpTo = [&](float top, Color finish) {
      Strake(0, 1, level, top, finish);
      // A top below the current level leaves it unchanged, so bands neither overlap nor go back
      // down.
      level = std::max(level, top);
    };
    const bool coppered = design.bow == BowStyle::head || design.bow == BowStyle::clipper;
    const Color bottom = Finish(design.Has(Feature::weed) ? kWeed : coppered ? kCopper : kTallow, Pattern::planks);
    // The extra row of vertices lets the fine hull follow the curve of the bottom, which a single
    // band would flatten.
    if (b.fine) plankUpTo(-0.65f * hull.draft, bottom);
    plankUpTo(design.Has(Feature::weed) ? 0.3f * hull.deck : kBootTopLevel, bottom);

    const Color plain = Finish(Coat::hull, Pattern::planks), painted = Finish(Coat::side, Pattern::planks);
    const bool striped = design.livery == Livery::stripe || design.livery == Livery::panels;
    const bool broad = design.livery == Livery::broad;
    const std::vector<float> ports = PortLevels();
    // A broad band starts 1.15 m below the lowest ports but no lower than 0.9 m; the other
    // liveries start at the lower edge of the first stripe.
    const float lowestPaint = broad ? std::max(ports.front() - 1.15f, 0.9f) : ports.front() - StripeHalf();
    // These rows change no colour and only bend the side better. With the level at 0.3, the paint
    // at 1.03 and the tuck at 2.2, one row goes in at 0.665 and the next line adds nothing.
    if (b.fine) plankUpTo(std::max(level, std::min(hull.tuck, (level + lowestPaint) / 2)), plain);
    if (b.fine && hull.tuck < lowestPaint) plankUpTo(hull.tuck, plain);
    plankUpTo(lowestPaint, plain);
    for (const float port : ports) {
      // Fills the gap below this row's stripe. Ports at 1.55 and 3.45 with a half stripe of 0.52
      // give stripes from 1.03 to 2.07 and from 2.93 to 3.97, and this call planks the 0.86 m
      // between them.
      plankUpTo(port - StripeHalf(), broad ? painted : plain);
      const bool ribbon = design.livery == Livery::ribbons && design.gunDecks == 0;
      plankUpTo(port + StripeHalf(), striped || broad ? painted : ribbon ? Accent() : plain);
    }
    if (design.gunDecks > 0) plankUpTo(hull.deck + 0.25f, broad ? painted : plain);
    plankUpTo(hull.rail, design.gunDecks > 0 && design.livery != Livery::plain ? Accent() : plain);
    // Storey 0 stands on the rail and each later one on top of the last, a `step` higher.
    for (size_t i = 0; i < design.aft.size(); ++i) PlankCastle(0, design.aft[i], int(i));
    for (size_t i = 0; i < design.fore.size(); ++i) PlankCastle(1 - design.fore[i], 1, int(i));
  }

  void PlankCastle(float from, float to, int storey) {
    const float low = hull.rail + design.step * float(storey), high = low + design.step;
    // The frieze takes the top 0.55 of the storey but at most 0.6 m: a step of 1 gives 0.55 m, a
    // step of 2 gives 0.6 m.
    const float frieze = high - std::min(0.55f * design.step, 0.6f);
    Strake(from, to, low, frieze, Finish(design.livery == Livery::panels ? Coat::side : Coat::hull, Pattern::planks));
    Strake(from, to, frieze, high, Accent(design.Has(Feature::gilding) ? Pattern::carving : Pattern::planks));
    if (!b.fine) return;
    Moulding(from, to, frieze, 0.05f, Finish(design.Has(Feature::gilding) ? Coat::gilt : Coat::side));
    if (design.livery == Livery::panels) PaintPennons(from, to, low + 0.08f, frieze - 0.05f);
  }

  /// The row of painted triangles of the old navies.
  void PaintPennons(float from, float to, float low, float high) {
    // One triangle for about every 1.1 m; the minimum of one keeps the division below from meeting
    // zero on a short castle.
    const int count = std::max(1, RoundToInt((to - from) / hull.Span(1.1f)));
    b.Paint(Accent(Pattern::plain));
    for (int i = 0; i < count; ++i) {
      const auto at = [&](float share) { return Lerp(from, to, (float(i) + share) / float(count)); };
      b.Triangle(Proud(at(0), low), Proud(at(0.5f), high), Proud(at(1), low));
    }
  }

  // Lifts a point off the planking along its normal, so that what is painted on the side does not
  // lie in the same plane as the planks.
  Vec3 Proud(float station, float level, float metres = 0.035f) const {
    return hull.Point(station, level) + hull.Normal(station, level) * metres;
  }

  void Moulding(float from, float to, float level, float halfHeight, Color finish) {
    const float proud = 0.04f + 0.45f * halfHeight;
    const Path top = Line(from, to, level + halfHeight, proud);
    b.Paint(finish);
    b.Strip(Line(from, to, level - halfHeight, proud), top, kRight);
    // Thick mouldings get a sloping top whose back edge lies 3 cm inside the planking, so no gap
    // shows from above.
    if (b.fine && halfHeight > 0.1f) b.Strip(top, Line(from, to, level + halfHeight + 0.04f, -0.03f), kUp);
  }

  void FitWales() {
    const bool ribbons = design.livery == Livery::ribbons;
    const Color wale = Finish(ribbons ? Coat::side : Coat::rim);
    const std::vector<float> ports = PortLevels();
    // The coarse hull keeps these wales only for ribbons, where they carry the livery's colour.
    if (b.fine || ribbons)
      for (const float port : ports)
        Moulding(0, 1, port - StripeHalf() - 0.12f, design.gunDecks > 0 ? 0.12f : 0.08f, wale);
    if (!b.fine) return;
    // The main wale lies midway between the bottom's coating and the lowest stripe, and is left
    // out when that is too near the water: a stripe starting at 1.03 gives 0.665 and no wale, one
    // at 1.5 gives 0.9 and a wale.
    const float mainWale = 0.5f * (ports.front() - StripeHalf() + kBootTopLevel);
    if (mainWale > 0.75f) Moulding(0, 1, mainWale, 0.13f, Finish(Coat::rim));
    if (design.gunDecks > 0)
      Moulding(0, 1, hull.deck + 0.25f, 0.05f, design.Has(Feature::gilding) ? kGilt : Finish(Coat::side));
  }

  void LayDeck(const HullShape::Deck& deck) {
    // On a raised deck this equals the top of the castle planking, because deck and castle both
    // rise by `step` for each storey.
    const float rail = deck.level + design.bulwark;
    Path edge, innerTop, capOuter, capInner;
    // All four paths gain one point per station, which keeps them equal in length for the strips
    // below.
    for (const float station : hull.Stations(deck.from, deck.to, b.fine)) {
      edge.push_back(hull.Inside(station, deck.level));
      innerTop.push_back(hull.Inside(station, rail));
      capOuter.push_back(Proud(station, rail, 0.08f) + kUp * 0.06f);
      capInner.push_back(innerTop.back() + kUp * 0.06f);
    }
    PlankDeck(edge);
    const Color lining = Finish(design.bow == BowStyle::head ? kRedLead : kOak, Pattern::panelling);
    b.Paint(lining);
    b.Strip(edge, Shifted(innerTop, kUp * 0.06f), -kRight);
    b.Paint(Finish(Coat::rim));
    b.Strip(capOuter, capInner, kUp);
    if (b.fine) b.Strip(Shifted(capOuter, kUp * -0.16f), capOuter, kRight);
    if (deck.from == 0) LineEnd(0, deck.level, lining);
    if (deck.to == 1 && design.bow == BowStyle::junk) LineEnd(1, deck.level, lining);
  }

  /// The planks run straight, and lie darker in the shelter of the bulwark.
  void PlankDeck(const Path& edge) {
    const int first = b.VertexCount();
    // Insets are metres in from the side, listed from the centre line outwards. The 99 is more
    // than any half breadth, so the clamp below puts that row at x = 0.
    const std::vector<float> insets = b.fine ? std::vector<float>{99, 0.8f, 0} : std::vector<float>{99, 0};
    for (const float inset : insets) {
      // Only the row at the side is dark, so the shadow fades over 0.8 m on a fine deck and over
      // the whole half breadth on a coarse one.
      b.Paint(Shaded(Finish(Coat::deck, Pattern::deckPlanks), inset > 0 ? 0.95f : 0.68f));
      for (const Vec3& point : edge) {
        const float x = std::max(point.x - inset, 0.0f);
        b.Vertex(WithX(point, x), kUp, {point.z, x});
      }
    }
    const int row = int(edge.size());
    for (int i = 0; i + 1 < int(insets.size()); ++i) b.Stitch(first + i * row, row, false);
  }

  /// The inner face and the cap of the bulwark across a square end.
  void LineEnd(float station, float level, Color lining) {
    const float rail = level + design.bulwark;
    const Vec3 foot = hull.Inside(station, level), top = hull.Inside(station, rail) + kUp * 0.06f;
    const Vec3 outer = hull.Point(station, rail) + kUp * 0.06f;
    b.Paint(lining);
    // The sign is the reverse of CloseEnd's, so this face looks inboard. Inside() has already
    // moved it in from the end by the bulwark's thickness.
    b.Panel({WithX(foot, 0), foot, top, WithX(top, 0)}, kForward * (0.5f - station));
    b.Paint(Finish(Coat::rim));
    b.Panel({WithX(top, 0), top, outer, WithX(outer, 0)}, kUp);
  }

  /// The bulkhead where the deck steps, with its rail and the sweep of the side down to the lower deck.
  void CloseBreak(const HullShape::Deck& abaft, const HullShape::Deck& afore) {
    const float station = abaft.to, low = std::min(abaft.level, afore.level), high = std::max(abaft.level, afore.level);
    // 1 when the after deck is the higher and -1 when the forward one is, so `out` points over the
    // lower deck and the same code serves both ends of the ship.
    const float facing = Sign(abaft.level - afore.level);
    const Vec3 out = kForward * facing, foot = hull.Inside(station, low), top = hull.Inside(station, high);
    b.Paint(Shaded(Finish(Coat::side, Pattern::panelling), 0.8f));
    b.Panel({WithX(foot, 0), hull.Point(station, low), hull.Point(station, high), WithX(top, 0)}, out);

    const float lowRail = low + design.bulwark, highRail = high + design.bulwark;
    const Vec3 crest = hull.Point(station, highRail), knee = hull.Point(station, lowRail);
    const Vec3 toe = hull.Point(station + facing * hull.Span(1.3f * design.step), lowRail);
    const Path sweep =
        Trace(b.fine ? 3 : 1, [&](float t) { return Bend(crest, Lerp(knee, (crest + toe) / 2.0f, 0.3f), toe, t); });
    // The knee is repeated to the length of the sweep, which turns each strip into a fan that
    // fills the corner under the curve.
    const Path corner(sweep.size(), knee);
    const Vec3 inboard = -kRight * HullShape::kBulwarkMetres;
    b.Paint(Finish(Coat::hull));
    b.Strip(corner, sweep, kRight);
    b.Strip(Shifted(corner, inboard), Shifted(sweep, inboard), -kRight);
    if (!b.fine) return;
    b.Paint(Finish(design.Has(Feature::gilding) ? Coat::gilt : Coat::rim));
    b.Strip(Shifted(sweep, {0.08f, 0.06f, 0}), Shifted(sweep, inboard + kUp * 0.03f), kUp + out);
    RailOff(top, out);
    if (design.step < 1.1f) return;
    b.Paint(kDarkOak);
    // The door starts at the centre line and covers only this half, 0.44 m wide, from the lower
    // deck to 0.88 of the bulkhead's height.
    b.Panel(WithX(Lerp(foot, top, 0.44f), 0) + kRight * 0.22f + out * 0.05f, kRight * 0.22f,
            WithX(top - foot, 0) * 0.44f, out);
    const Vec3 pane = WithX(Lerp(foot, top, 0.45f), 1) + out * 0.05f, rise = WithX(top - foot, 0) * 0.4f;
    b.Window({pane, pane + kRight * 0.6f, pane + kRight * 0.6f + rise, pane + rise}, out);
  }

  /// A balustrade along the edge of a raised deck, stopping short of the ladder at the side.
  void RailOff(Vec3 edge, Vec3 out) {
    // One metre at the side is left free for the ladder. A half breadth of 4 gives a rail 3 m long
    // with five posts, 0.6 m apart.
    const float width = edge.x - 1, height = 0.8f * design.bulwark;
    if (width < 0.5f) return;
    const Vec3 start = WithX(edge, 0) - out * 0.1f;
    b.Paint(Finish(Coat::rim)).Beam(start + kUp * height, start + Vec3(width, height, 0), {0.16f, 0.09f});
    const int posts = std::max(1, RoundToInt(width / 0.6f));
    b.Paint(Finish(Coat::side));
    for (int i = 1; i <= posts; ++i) {
      const Vec3 foot = start + kRight * (width * float(i) / float(posts) - 0.06f);
      b.Tube(foot, foot + kUp * height, 0.07f, 0.045f, 3, false);
    }
  }

  /// The guns on the open decks fire through plain openings; those below bring their own lids.
  void CutPorts() {
    b.Paint(kGloom);
    for (const ShipLayout::Gun& gun : ship.broadside) {
      if (gun.inWall) continue;
      // `along` is a share of the ship's length and `up` is in metres, since points are addressed
      // by station and level. At a scale of 1 the opening is 0.66 m by 0.5 m.
      const float along = hull.Span(0.33f * ship.gunScale), up = 0.25f * ship.gunScale;
      const float aft = gun.station - along, fore = gun.station + along, low = gun.level - up, high = gun.level + up;
      // Standing 0.1 m out clears even the main wale, which is 0.04 + 0.45 * 0.13 = 0.0985 m
      // proud.
      b.Panel({Proud(aft, low, 0.1f), Proud(fore, low, 0.1f), Proud(fore, high, 0.1f), Proud(aft, high, 0.1f)}, kRight);
      const auto within = [&](float station, float level) { return hull.Inside(station, level) - kRight * 0.07f; };
      // The same opening seen from the deck, 7 cm inboard of the lining so that the lining does
      // not hide it.
      if (b.fine) b.Panel({within(aft, low), within(fore, low), within(fore, high), within(aft, high)}, -kRight);
    }
  }

  void BuildHead() {
    const Vec3 tip = ShipMeshes::HeadTip(hull), side = kRight * kStemHalfMetres;
    // These heights match the ones HeadTip starts from, so the top of the stem and the tip belong
    // together; change both at once.
    const float top = design.bow == BowStyle::plain ? hull.RailLevel(1) + 0.3f : 0.92f * hull.deck;
    const int steps = b.fine ? 6 : 3;
    // The stem is sunk 0.15 m into the hull so that no gap opens where the two meet.
    const Path stem = Trace(steps, [&](float t) { return hull.Point(1, Lerp(-0.8f, top, t)) - kForward * 0.15f; });
    const Vec3 heel = stem.front() + kForward * 0.6f;
    const float hollow = design.bow == BowStyle::plain ? 0.5f : design.bow == BowStyle::head ? 0.6f : 0.85f;
    const Vec3 throat = hull.Point(1, top * hollow) + kForward * 0.7f;
    const Path cutwater = Trace(steps, [&](float t) { return Bend(heel, throat, tip, t); });
    b.Paint(Finish(Coat::hull, Pattern::planks));
    b.Strip(Shifted(stem, side), Shifted(cutwater, side), kRight);
    b.Paint(Finish(Coat::rim));
    b.Strip(cutwater, Shifted(cutwater, side), kForward);
    b.Panel({stem.back(), tip, tip + side, stem.back() + side}, kUp);

    if (design.bow == BowStyle::head) FitHeadRails(tip + side);
    if (design.bow == BowStyle::beak) BuildBeak(tip + side);
    if (design.bow == BowStyle::clipper || design.bow == BowStyle::spur) {
      const Vec3 root = Proud(0.96f, top - 0.1f, 0.1f);
      const Path board = Trace(3, [&](float t) { return Bend(root, stem.back() + side * 2.0f, tip + side * 1.2f, t); });
      b.Paint(Accent(Pattern::carving));
      b.Strip(Shifted(board, kUp * -0.35f), board, kRight);
    }
  }

  void FitHeadRails(Vec3 tip) {
    const int rails = !b.fine ? 1 : design.gunDecks > 0 ? 3 : 2;
    const float gap = 0.11f * hull.deck, radius = 0.045f + 0.011f * hull.deck;
    b.Paint(design.Has(Feature::gilding) ? kGilt : Finish(Coat::side));
    std::vector<Path> paths;
    for (int i = 0; i < rails; ++i) {
      const Vec3 root = Proud(0.945f + 0.012f * float(i), hull.deck + 0.5f - 1.7f * gap * float(i));
      const Vec3 end = tip + Vec3(0, 0.3f - 0.5f * gap * float(i), -0.3f - 0.3f * float(i));
      // The middle control point lies below the lower of the two ends, so the rail dips before it
      // rises to the tip.
      const Vec3 sag = WithY(Lerp(root, end, 0.55f), std::min(root.y, end.y) - 1.8f * gap);
      paths.push_back(Trace(b.fine ? 5 : 2, [&](float t) { return Bend(root, sag, end, t); }));
      b.Tube(paths.back(), radius * 1.2f, radius, b.Sides(4));
    }
    // The brackets index points 1 to 3 of each rail, and a coarse rail, traced in two steps, is
    // too short for that.
    if (!b.fine) return;
    b.Paint(Finish(Coat::rim));
    for (size_t i = 1; i <= 3; ++i)
      b.Tube({paths.front()[i], paths.back()[i], WithX(paths.back()[i], 0) - kUp * gap}, radius, radius, 3);
  }

  /// The long, boarded platform of a galleon.
  void BuildBeak(Vec3 tip) {
    const Vec3 root = hull.Point(0.965f, 0.72f * hull.deck), side = kUp * 0.2f * hull.deck;
    const Path floor = Trace(3, [&](float t) { return Bend(root, Lerp(root, tip, 0.6f) - kUp * 0.5f, tip, t); });
    Path top, centre;
    for (size_t i = 0; i < floor.size(); ++i) {
      // The side loses 0.18 of its height at each point. The figure is tied to the three steps of
      // `floor`: with many more the height would turn negative.
      top.push_back(floor[i] + side * (1 - 0.18f * float(i)));
      centre.push_back(WithX(floor[i], 0));
    }
    b.Paint(Accent(Pattern::carving));
    b.Strip(floor, top, kRight);
    b.Paint(kOak);
    b.Strip(floor, top, -kRight);
    b.Paint(Finish(kGloom, Pattern::grating));
    b.Strip(centre, floor, kUp);
    b.Paint(Finish(Coat::hull));
    b.Strip(Shifted(centre, kUp * -0.6f), floor, kRight);
    if (b.fine) b.Paint(Finish(Coat::side)).Tube(top, 0.11f, 0.08f, 4);
  }

  void Disc(float station, float level, float radius, float proud, Color finish) {
    const Vec3 centre = Proud(station, level, proud), normal = hull.Normal(station, level);
    const Quat facing = LookRotation(-normal);
    Path outline;
    // The sign of the step and that of the normal in `facing` together set the winding of the
    // outline, so changing one alone turns the disc round.
    for (int i = 0; i < 8; ++i) outline.push_back(centre + facing * (Euler(0, 0, -45.0f * float(i)) * kUp * radius));
    b.Paint(finish).Polygon(outline);
  }

  /// A junk needs eyes to see her way.
  void PaintEye() {
    const float level = 0.72f * hull.deck, radius = 0.017f * design.length;
    Disc(0.93f, level, radius, 0.22f, kWhiteLead);
    // The pupil stands 5 cm further out than the white, so it is drawn in front, and slightly
    // forward so that the eye looks ahead.
    Disc(0.934f, level, 0.5f * radius, 0.27f, kGloom);
  }

  void HangShields() {
    const Color colours[] = {Accent(Pattern::plain), kWhiteLead, Finish(Coat::gilt)};
    // There is one deck for each after castle before the waist, so their count is the waist's
    // index.
    const HullShape::Deck& waist = hull.Decks()[design.aft.size()];
    const int count = RoundToInt((waist.to - waist.from) / hull.Span(1.15f));
    // The first and last places stay empty, to keep shields off the breaks; fewer than three
    // places give no shields.
    for (int i = 1; i + 1 < count; ++i) {
      const float station = Lerp(waist.from, waist.to, (float(i) + 0.5f) / float(count));
      if (station > 0.85f) break;
      Disc(station, hull.rail + (design.gunDecks > 0 ? -0.35f : 0.05f), 0.36f, 0.14f, colours[i % 3]);
    }
  }

  const ShipLayout& ship;
  const HullShape& hull;
  const ShipDesign& design;
  Joinery& b;
};

}  // namespace

std::shared_ptr<Mesh> ShipMeshes::HalfHull(const ShipLayout& ship) {
  return Joinery::Make([&](Joinery& b) { HullPlanker(ship, b).Build(); });
}

// Except on a junk, the sides meet at x = 0 at station 1, so the tip lies on the centre line and
// BuildHead adds the stem's half thickness itself. A 40 m ship with a head gets a tip 3.28 m ahead
// of the stem.
Vec3 ShipMeshes::HeadTip(const HullShape& hull) {
  const Vec3 stem = hull.Point(1, 0.92f * hull.deck);
  const float length = hull.design.length;
  switch (hull.design.bow) {
    case BowStyle::head: return stem + Vec3(0, 0.05f * hull.deck, 0.082f * length);
    case BowStyle::beak: return stem + Vec3(0, -0.02f * hull.deck, 0.16f * length);
    case BowStyle::clipper: return stem + Vec3(0, 0.6f, 0.065f * length);
    case BowStyle::spur: return stem + Vec3(0, 0.7f, 0.15f * length);
    case BowStyle::plain:
    case BowStyle::junk: break;
  }
  return hull.Point(1, hull.RailLevel(1) + 0.3f) + kForward * 0.25f;
}
