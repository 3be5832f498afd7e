/*
 * Builds the spars, sails, shrouds and flags of a ship as objects under one root, and marks them
 * with the segment, level and hooks that the rope builder works from. The measurements of the
 * masts are worked out first, because stays and staysails need those of a neighbour. Then come the
 * bowsprit, each mast with its sails, and last a staff for the ensign if no gaff has taken it.
 * Places are given either in the ship's frame, for parts under the root, or in the raked frame of
 * a mast's step, and MastPlan converts from the second to the first.
 */
#include "models/ships/RigModel.h"

#include "engine/render/Renderer.h"
#include "models/ships/SailMeshes.h"
#include "ships/flags/Flag.h"
#include "ships/rigging/RigBuilder.h"
#include "ships/rigging/RigElement.h"
#include "ships/rigging/RopesBuilder.h"
#include "ships/rigging/Yard.h"
#include "ships/sails/Sail.h"
#include "state/fleet/ShipDataElement.h"

using namespace Finishes;

namespace {

constexpr std::string_view kWood = "Materials/wood_rig";
constexpr Color kMast = Finish(Coat::mast), kSpar = Finish(Coat::spar);
constexpr int kTopLevel = int(RigLevel::fourth);
constexpr float kHeadroomMetres = 2.1f;
constexpr float kRatlineMetres = 0.45f;
constexpr float kPennantSightMetres = 170;
constexpr float kYardTaper = 0.76f;  // each yard's length over that of the one below

RigElement& Mark(Object& object, RigSegment segment, int level, RigType type, SailType sailType = SailType::none) {
  RigElement& element = *object.Add<RigElement>();
  element.segment = segment;
  element.level = RigLevel(level);
  element.type = type;
  element.sailType = sailType;
  return element;
}

// The position is in the frame of the element's own object. Resizing to the same length again
// keeps the hooks that were added before, so one element can be given several.
void AddHook(RigElement& element, RopeHook which, Vec3 localPosition) {
  Object* hook = Object::Create("hook_" + EnumName(which), element.object);
  hook->SetLocalPosition(localPosition);
  element.hook.resize(size_t(RopeHook::num));
  element.hook[size_t(which)] = hook;
}

/// Thickest in the middle.
void TurnSpar(Joinery& b, Vec3 from, Vec3 to, float radius) {
  const Vec3 middle = (from + to) / 2.0f;
  b.Paint(kSpar);
  // From afar one straight tube of three sides will do. The fine spar is two tubes that start at
  // the middle and taper to half the radius at the ends.
  if (!b.fine) {
    b.Tube(from, to, b.Pole(radius), b.Pole(radius), 3, false);
    return;
  }
  for (const Vec3& end : {from, to}) b.Tube(middle, end, radius, 0.5f * radius, 5, false);
}

/// The measurements of one mast, in metres up from its foot at the level of the main deck.
struct MastPlan {
  // The members are initialised in the order of their declaration: `radius` reads `height` and
  // `floor` reads `foot`, so those must stay declared first.
  MastPlan(const ShipLayout& ship, size_t index)
      : design(ship.rig.Mast[index]),
        segment(RigSegment(index + 1)),
        foot(ship.hull.Centre(design.at, ship.hull.deck)),
        rake(Euler(-design.rake, 0, 0)),
        height(design.height * ship.design.length * ship.design.spars),
        radius(0.06f + 0.0095f * height),
        floor(ship.hull.OnDeck(design.at).y - foot.y) {
    // Indexed by the number of square yards, so a mast with more than five must state its own
    // `lower`.
    constexpr float kUsualLower[] = {0.66f, 0.78f, 0.46f, 0.38f, 0.33f, 0.29f};
    const float lower = design.lower > 0 ? design.lower : kUsualLower[design.square];
    const float top = design.square > 3 ? 0.87f : 0.83f;
    // Each gap between yards is 0.72 of the one below. Three yards get the shares 0, 0.58 and 1,
    // so on a mast of 30 m they hang at 11.4, 19.2 and 24.9 m. The first share is set outright,
    // since the formula would divide zero by zero for a single yard.
    for (int i = 0; i < design.square; ++i) {
      const float share =
          i == 0 ? 0 : (1 - std::pow(0.72f, float(i))) / (1 - std::pow(0.72f, float(design.square - 1)));
      yards.push_back(height * Lerp(lower, top, share));
      // A section ends a little above its yard, so there are as many sections as yards.
      heads.push_back(yards.back() + height * (i == 0 ? 0.035f : 0.02f));
    }
    // Without yards, a gaff calls for a lower mast and a topmast, and anything else stands on a
    // single pole.
    if (design.square == 0)
      heads = design.gaff > 0 ? std::vector{lower * height, 0.9f * height} : std::vector{0.9f * height};
  }

  /// Where the stays and shrouds of a level meet the mast; the levels above its sections share the truck.
  float Head(int level) const { return level < int(heads.size()) ? heads[size_t(level)] : 0.985f * height; }
  // The lowest section counts from a metre above the deck it passes through, where ropes can be
  // made fast, and the others from the head of the section below.
  float Heel(int level) const { return level == 0 ? floor + 1 : Head(level - 1); }
  float Radius(int level) const { return radius * std::pow(0.66f, float(level)); }
  /// Each section is stepped before the one below.
  Vec3 Axis(int level, float up) const { return {0, up, level > 0 && heads.size() > 1 ? 1.5f * radius : 0}; }
  // Matches the position and rotation that RigMast gives to the step. Shrouds and staysails hang
  // from the root instead, and would miss the mast if the two differed.
  Vec3 InShip(Vec3 local) const { return foot + rake * local; }
  // Also answers for levels above the mast's own yards, which the extra sail and the bounds ask
  // for.
  float YardLength(int level) const { return design.spread * height * std::pow(kYardTaper, float(level)); }

  // Refers into the ship's layout, which must outlive the plan.
  const MastDesign& design;
  RigSegment segment;
  Vec3 foot;
  Quat rake;
  float height, radius;
  float floor;  ///< Of the deck that it passes through.
  std::vector<float> yards, heads;
};

// Rigs one ship in a single call of Build. It holds references to the layout and the ship's data,
// so it is meant to live no longer than they do.
class Rigger {
public:
  Rigger(const ShipLayout& layout, const ShipDataElement& type, Object& hullObject)
      : ship(layout), hull(layout.hull), design(layout.design), row(type), root(*Object::Create("Rig", &hullObject)) {
    root.Add<RigBuilder>()->ropeWidthScale = 0.8f + 0.016f * design.length;
    root.Add<RopesBuilder>()->ropePrefab = Templates::Load("ships/Rope");
    // The plans are complete before anything is rigged, and the list must not change afterwards:
    // masts are told apart by their address in it. Its first entry is treated as the foremost mast
    // and its last as the aftermost.
    for (size_t i = 0; i < ship.rig.Mast.size(); ++i) masts.emplace_back(ship, i);
  }

  Bounds Build() {
    if (ship.rig.bowsprit > 0) RigBowsprit();
    for (const MastPlan& mast : masts) RigMast(mast);
    // Has to wait for the masts, since a gaff sail on the aftermost one flies the ensign from its
    // peak and sets the flag tested here.
    if (!ensignFlown) FlyEnsignFromStaff();
    return CanvasBounds();
  }

private:
  // The tallest, and the first in the list among equals. There must be at least one mast.
  const MastPlan& MainMast() const { return *std::ranges::max_element(masts, {}, &MastPlan::height); }
  float FlagSize() const { return 1 + 0.042f * design.length; }

  Bounds CanvasBounds() const {
    const MastPlan& main = MainMast();
    // Takes the second yard as the typical width, or the beam where that is greater or the main
    // mast has no yards.
    const float halfWidth = 0.5f * std::max(design.beam, main.design.square > 0 ? main.YardLength(1) : 0);
    return {{-halfWidth, hull.rail + 1.5f, hull.Centre(0.05f, hull.deck).z},
            {halfWidth, main.foot.y + main.height, hull.Centre(1, hull.deck).z}};
  }

  /// The height above a mast's foot that clears the heads of those on deck for some way aft of it.
  float Clearance(const MastPlan& mast, float reach) const {
    // Stops at the stern when the reach goes beyond it.
    const float aft = std::max(mast.design.at - hull.Span(reach), 0.0f);
    // If the deck at that reach lies 2 m above the mast's foot and the mast itself stands on the
    // main deck, the result is 2 - 0.4 + 2.1 = 3.7 m. The deck at the mast is the least that
    // counts.
    return std::max(hull.OnDeck(aft).y - mast.foot.y - 0.4f, mast.floor) + kHeadroomMetres;
  }

  // Returns the mark of the sail, so that the caller can add hooks, place its object or tie it to
  // an upgrade.
  RigElement& BendSail(Object& spar, RigSegment segment, int level, SailType type, std::shared_ptr<Mesh> mesh) {
    Object& object = *AddPart(spar, "sail", std::move(mesh), "Materials/" + design.canvas).object;
    // The mark starts first, so a sail that waits for an upgrade is gone before it reports to the ship.
    RigElement& element = Mark(object, segment, level, RigType::sail, type);
    Sail& sail = *object.Add<Sail>();
    // A lateen is handled like a lug sail, so that it is brailed up to its yard when the ship stops.
    sail.sailType = type == SailType::latin ? SailType::jonk : type;
    sail.mulShape = 0.88f;
    sail.mulMove = 0.12f;
    sail.forceBack = masts.size() == 1 && type == SailType::gafel;
    return element;
  }

  void Fly(Object& parent, Vec3 hoist, float size, bool personal) {
    Object& object = *AddPart(parent, "flag", Mesh::Load("flag"), "Flags/0").object;
    object.SetLocalPosition(hoist);
    object.SetLocalScale(Vec3(size));
    object.Add<Flag>()->changeMaterial = personal;
    // Any flag that is not personal counts as the ensign, and spares the ship the staff at the
    // stern.
    ensignFlown |= !personal;
  }

  void StreamPennant(Object& parent, Vec3 hoist) const {
    Renderer& pennant = AddPart(parent, "pennant", Mesh::Load("pennant"), "Flags/0");
    pennant.cullDistance = kPennantSightMetres;
    pennant.object->SetLocalPosition(hoist);
    pennant.object->SetLocalScale(Vec3(FlagSize()));
    pennant.object->Add<Flag>();
  }

  void FlyEnsignFromStaff() {
    // Leans aft by 0.3 m for each metre of height. A ship of 30 m has a flag size of 2.26, so the
    // staff rises 6.6 m and ends 2 m aft of its foot.
    const Vec3 foot = hull.OnDeck(0.01f), head = foot + Vec3(0, 1, -0.3f) * (3.2f + 1.5f * FlagSize());
    const auto staff = Joinery::Make(
        [&](Joinery& b) { b.Paint(kMast).Tube(foot, head, b.Pole(0.09f), b.Pole(0.05f), b.Sides(5), false); });
    AddPart(root, "staff", staff, kWood);
    Fly(root, head - Vec3(0, 1, -0.15f) * FlagSize(), FlagSize(), false);
  }

  // The bowsprit.

  Vec3 OnBowsprit(float share) const {
    // The heel sits just under the rail at the bow, but a high forecastle lifts it no more than
    // 0.4 m above the main rail. Share 1 is the outer end, and a negative share lies inboard of
    // the heel.
    const Vec3 heel = hull.Centre(1, std::min(hull.RailLevel(1), hull.rail + 0.4f) - 0.1f);
    return heel + Euler(-ship.rig.steeve, 0, 0) * kForward * (0.85f * ship.rig.bowsprit * design.length * share);
  }

  int OutermostHeadStay() const {
    const MastDesign& fore = masts.front().design;
    // At least 2, which keeps the division in HeadStayFoot from being by zero. The last stay in
    // the list is taken for the highest, so the list must ascend.
    return std::max({2, fore.extraStay, fore.stays.empty() ? 0 : fore.stays.back()});
  }
  Vec3 HeadStayFoot(int level) const {
    const float inmost = masts.front().design.square > 0 && masts.front().design.course ? 0.35f : 0.12f;
    // Spreads the feet evenly, counting levels from 1. With four levels and a course they stand at
    // 0.35, 0.56, 0.77 and 0.98 of the bowsprit; a course pushes the innermost one forward to make
    // room for itself.
    return OnBowsprit(Lerp(inmost, 0.98f, float(level - 1) / float(OutermostHeadStay() - 1)));
  }

  void RigBowsprit() {
    const float radius = 0.85f * masts.front().radius;
    const auto spar = Joinery::Make([&](Joinery& b) {
      const Vec3 lift = kUp * radius;
      b.Paint(kMast).Tube(OnBowsprit(-0.22f), OnBowsprit(0.62f), radius, 0.7f * radius, b.Sides(7), b.fine);
      b.Tube(OnBowsprit(0.45f) + lift, OnBowsprit(1), 0.5f * radius, 0.25f * radius, b.Sides(5), false);
      if (!b.fine) return;
      b.Paint(kSpar).Box(OnBowsprit(0.6f) + lift / 2.0f, Vec3(1.7f, 2.8f, 0.8f) * radius);
      b.Tube(OnBowsprit(0.58f), hull.Centre(1, 0.3f * hull.deck), 0.035f, 0.035f, 3, false);
    });
    RigElement& bowsprit = Mark(*AddPart(root, "bowsprit", spar, kWood).object, RigSegment::bow, 0, RigType::mast);
    // Carries hooks and no mesh, because the outer spar is already drawn as part of the bowsprit.
    RigElement& jibboom = Mark(*Object::Create("jibboom", &root), RigSegment::bow, 1, RigType::mast);
    // Levels 1 and 2 take the centre and top hooks of the bowsprit, 3 and 4 those of the jibboom.
    // A fifth level would replace the hook of the third.
    for (int level = 1; level <= OutermostHeadStay(); ++level)
      AddHook(level <= 2 ? bowsprit : jibboom, level % 2 ? RopeHook::center : RopeHook::top, HeadStayFoot(level));
    if (!ship.rig.spritsail) return;

    const Vec3 sling = OnBowsprit(0.66f) - kUp * radius;
    const float length = 0.62f * masts.front().YardLength(0);
    Object& yard = CrossYard(*bowsprit.object, RigSegment::bow, 0, length, 0);
    yard.SetLocalPosition(sling);
    // The sail may hang down no more than half the height of its sling. A yard of 9 m slung at 6 m
    // would want 4.05 m of drop and gets 3.
    const float drop = std::min(0.45f * length, 0.5f * sling.y);
    BendSail(yard, RigSegment::bow, 0, SailType::square, SailMeshes::Square(0.9f * length, 0.9f * length, drop, true));
  }

  // Masts.

  void RigMast(const MastPlan& mast) {
    Object& step = *Object::Create(EnumName(mast.segment), &root);
    step.SetLocalPosition(mast.foot);
    step.SetLocalRotation(mast.rake);
    // The loop below includes this last level, so there is a section object above the highest real
    // one for an added sail to belong to. The foremast goes on as far as the head stays need, up
    // to the top level.
    const int levels =
        std::min(std::max(int(mast.heads.size()), &mast == &masts.front() ? OutermostHeadStay() : 0), kTopLevel);
    for (int level = 0; level <= levels; ++level) RaiseSection(mast, step, level);
    if (mast.design.lug == 0) SetUpShrouds(mast);

    for (int level = 0; level < mast.design.square; ++level) RigSquareSail(mast, step, level);
    if (!row.HasBlockedUpgrade(eUpgrade::yard_Sail)) RigExtraSquareSail(mast, step);
    if (mast.design.gaff > 0) RigGaffSail(mast, step);
    if (mast.design.lateen > 0) RigLateen(mast, step);
    if (mast.design.lug > 0) RigLugSail(mast, step);
    for (const int level : mast.design.stays) RigStaysail(mast, level);
    if (mast.design.extraStay >= 0 && !row.HasBlockedUpgrade(eUpgrade::stay_Sail))
      RigStaysail(mast, mast.design.extraStay).upgrade = eUpgrade::stay_Sail;
    // The main mast flies the personal flag from its truck and the others a pennant. Level 1 of
    // the axis puts the hoist on the upper sections, which stand forward of the lower one.
    if (&mast == &MainMast())
      Fly(step, mast.Axis(1, mast.height), 0.8f * FlagSize(), true);
    else
      StreamPennant(step, mast.Axis(1, mast.height - 0.2f * FlagSize()));
  }

  void ShapeSection(Joinery& b, const MastPlan& mast, int level) const {
    const float radius = b.Pole(mast.Radius(level)), head = mast.Head(level);
    const bool last = level + 1 == int(mast.heads.size());
    // The main mast's pole runs on above its height, since the personal flag is hoisted from there
    // upwards.
    const float truck = mast.height + (&mast == &MainMast() ? 0.85f * FlagSize() : 0);
    // A section with another above it continues past its head to a cap, and the next one starts
    // 0.3 m below that head, so the two overlap as a doubling.
    const float cap = last ? head : head + 0.055f * mast.height * std::pow(0.7f, float(level));
    const auto at = [&](float up) { return mast.Axis(level, up); };
    b.Paint(kMast).Tube(at(level == 0 ? -0.3f : mast.Heel(level) - 0.3f), at(head), radius, 0.78f * radius,
                        b.Sides(level ? 6 : 8), false);
    if (last) b.Tube(at(head), at(truck), b.Pole(0.75f * radius), b.Pole(0), b.Sides(5), false);
    b.Paint(kSpar);
    if (!last) b.Tube(at(head), at(cap), 0.85f * radius, 0.8f * radius, 4, false);
    if (level == 0 && mast.design.square > 0) BuildTop(b, mast);
    if (!b.fine) return;
    b.Paint(kSpar);
    if (!last) b.Box(at(cap) + kForward * (level ? 0 : 0.7f * radius), Vec3(2, 0.7f, 3.6f) * radius);
    // Crosstrees, for the joints that have no top: a lower mast with yards got its platform from
    // BuildTop.
    if (!last && (level > 0 || mast.design.square == 0)) b.Box(at(head), {0.055f * mast.height, 0.09f, 0.3f});
    if (level > 0) return;
    b.Tube(at(mast.floor - 0.2f), at(mast.floor + 0.3f), 1.7f * radius, 1.02f * radius, 8, false);
    // The first two bands are where ropes are made fast.
    for (float up = mast.Heel(0); up < 0.85f * head; up += StayFoot(mast, 0).y - mast.Heel(0))
      b.Tube(at(up - 0.13f), at(up + 0.13f), 1.07f * radius, 1.06f * radius, 8, false);
  }

  // Shared by the platform and the upper shrouds that start from its rim, so that they meet.
  float TopRadius(const MastPlan& mast) const { return (mast.design.gaff > 0 ? 0.035f : 0.045f) * mast.height; }

  /// The platform at the head of a lower mast.
  void BuildTop(Joinery& b, const MastPlan& mast) const {
    const float radius = TopRadius(mast), head = mast.Head(0);
    if (design.Has(Feature::roundTops)) {
      b.Paint(kSpar).Lathe({{0.2f, head - 0.5f}, {0.8f * radius, head}}, b.Sides(10));
      b.Paint(Finish(design.accent)).Lathe({{0.8f * radius, head}, {radius, head + 0.7f}}, b.Sides(10));
      // The inside of the top, sloping from the rim down to the mast.
      b.Paint(kOak).Lathe({{radius, head + 0.7f}, {0, head + 0.2f}}, b.Sides(10));
    } else {
      b.Paint(kSpar).Box({0, head, -0.2f * radius}, {2 * radius, 0.16f, 1.5f * radius});
    }
  }

  void RaiseSection(const MastPlan& mast, Object& step, int level) {
    const std::string name = "section_" + EnumName(RigLevel(level));
    // Levels above the mast's sections become plain objects with a mark, so that stays and added
    // sails still find their level.
    const bool real = level < int(mast.heads.size());
    Object& section =
        real ? *AddPart(step, name, Joinery::Make([&](Joinery& b) { ShapeSection(b, mast, level); }), kWood).object
             : *Object::Create(name, &step);
    RigElement& element = Mark(section, mast.segment, level, RigType::mast);
    element.girth = 0.9f * mast.Radius(level);
    // Lug sails sweep the whole deck, so only a foremast with a bowsprit before it can be stayed.
    if (mast.design.lug > 0 && (&mast != &masts.front() || level != 1)) return;
    // A lug mast may have a single section, which makes level 1 an unreal one. It gets its top
    // hook here because the function returns before the usual place.
    if (mast.design.lug > 0) AddHook(element, RopeHook::top, mast.Axis(level, mast.Head(level)));
    AddHook(element, RopeHook::bottom, mast.Axis(level, mast.Heel(level)));
    // An unreal level keeps just the bottom hook, at the point where it meets the level below.
    if (!real) return;
    AddHook(element, RopeHook::top, mast.Axis(level, mast.Head(level)));
    // The next mast's stay would cut through a fore-and-aft sail here.
    if (level > 0 || (mast.design.gaff == 0 && mast.design.lateen == 0))
      AddHook(element, RopeHook::center, StayFoot(mast, level));
  }

  // The mast's centre hook, its bands and the lowest staysail of the mast behind use this same
  // point, three tenths of the way up the section.
  static Vec3 StayFoot(const MastPlan& mast, int level) {
    return mast.Axis(level, Lerp(mast.Heel(level), mast.Head(level), 0.3f));
  }

  // Shrouds.

  /// A gang of shrouds with its ratlines, from points below to one above. Alpha tells the shader how they converge.
  static void Rattle(Joinery& b, const Path& feet, Vec3 head) {
    const int first = b.VertexCount();
    // The upper row stops short of the head, so its points stay apart and the faces do not shrink
    // to triangles.
    for (const float rise : {0.0f, 0.94f}) {
      b.Paint({1, 1, 1, rise});
      for (size_t i = 0; i < feet.size(); ++i) {
        const Vec3 point = Lerp(feet[i], head, rise);
        // Across, the texture counts shrouds. Upwards it follows the true height and not the
        // length of the rope, which keeps the ratlines level and 0.45 m apart on slanting shrouds.
        b.Vertex(point, kRight, {float(i), point.y / kRatlineMetres});
      }
    }
    b.Stitch(first, int(feet.size()), false);
  }

  void SetUpShrouds(const MastPlan& mast) {
    // A square-rigged mast of 30 m gives 30 / 7, rounded to 4 gaps, hence 5 shrouds over 3.2 m of
    // the hull.
    const int gaps = Clamp(RoundToInt(mast.height / (mast.design.square > 0 ? 7.0f : 10.0f)), 2, 6);
    const float spread = hull.Span(0.8f * float(gaps));
    // Shrouds that no course has to clear stand farther forward, out of the way of a swinging sail.
    const bool forward = mast.design.square == 0 || !mast.design.course;
    const float from = mast.design.at + (forward ? 0.55f * spread : -hull.Span(0.2f));
    // The rail may step up within the gang. The feet share the lower side of the step, and stand
    // farther out the higher the step is: for a step of 1 m, 0.35 + 0.2 * 1.12 = 0.57 m from the
    // planking.
    const float level = std::max(hull.RailLevel(from), hull.RailLevel(from - spread));
    const float channel = std::min(hull.RailLevel(from), hull.RailLevel(from - spread)) - 0.12f;
    const Path feet = Trace(gaps, [&](float t) {
      return hull.Point(from - spread * t, channel) + kRight * (0.35f + 0.2f * (level - channel));
    });
    // In the ship's frame, because the shrouds hang from the root and do not take on the mast's
    // rake.
    const Vec3 head = mast.InShip({mast.radius, mast.Head(0), 0});

    const auto ropes = Joinery::Make([&](Joinery& b) {
      b.BothSides([&] {
        Rattle(b, feet, head);
        // Leaves the drawing of this one side; the gang from the top up to the next head needs a
        // second section.
        if (mast.design.square < 2) return;
        const float reach = TopRadius(mast);
        const Path rim = Trace(2, [&](float t) {
          return mast.InShip({0.95f * reach, mast.Head(0), (0.3f - t) * reach});
        });
        Rattle(b, rim, mast.InShip(mast.Axis(1, mast.Head(1))));
      });
    });
    RigElement& shrouds =
        Mark(*AddPart(root, "shrouds", ropes, "Materials/shrouds").object, mast.segment, 0, RigType::shrouds);
    // A boom needs room to swing, so its mast is stayed from abreast.
    const Vec3 backstay = mast.design.gaff > 0 || mast.design.lateen > 0
                              ? feet.front()
                              : hull.Point(from - spread - hull.Span(0.8f), channel) + kRight * 0.1f;
    AddHook(shrouds, RopeHook::right, backstay);
    AddHook(shrouds, RopeHook::left, WithX(backstay, -backstay.x));
    AddPart(root, "channels", Joinery::Make([&](Joinery& b) { b.BothSides([&] { FitChannel(b, feet, head); }); }),
            kWood);
  }

  /// The ledge that spreads the shrouds, with their deadeyes.
  static void FitChannel(Joinery& b, const Path& feet, Vec3 head) {
    // Leaves the coarse mesh empty, so the channels vanish at a distance while the shrouds remain.
    if (!b.fine) return;
    const Vec3 inboard = kRight * -0.2f;
    b.Paint(kSpar).Beam(feet.front() + inboard + kForward * 0.3f, feet.back() + inboard - kForward * 0.3f,
                        {0.56f, 0.1f});
    for (const Vec3& foot : feet) b.Tube(foot, foot + Normalize(head - foot) * 0.75f, 0.11f, 0.06f, 3, false);
  }

  // Square sails.

  /// A yard that turns about the origin and is slung `before` it.
  static Object& CrossYard(Object& parent, RigSegment segment, int level, float length, float before) {
    // The spar is moved forward within its mesh and the object stays on the mast's axis, so
    // bracing the yard swings it around the mast and not about its own middle.
    const Vec3 arm = kRight * length / 2.0f, sling = kForward * before;
    const auto mesh =
        Joinery::Make([&](Joinery& b) { TurnSpar(b, sling - arm, sling + arm, 0.04f + 0.0095f * length); });
    Object& yard = *AddPart(parent, "yard", mesh, kWood).object;
    RigElement& element = Mark(yard, segment, level, RigType::yard);
    AddHook(element, RopeHook::right, sling + arm * 0.96f);
    AddHook(element, RopeHook::left, sling - arm * 0.96f);
    yard.Add<Yard>()->sailType = SailType::square;
    return yard;
  }

  void PaintDevice(Renderer& sail) const {
    // Read before the material is replaced, or the colour of the cloth would be lost.
    const Color cloth = sail.SharedMaterial()->GetColor();
    sail.SetMaterial(Material::Load("Materials/devices/" + design.device));
    sail.OwnMaterial()->SetColor(cloth);
  }

  /// The yard at `up` and, unless `drop` is 0, its sail.
  RigElement& HangSquareSail(const MastPlan& mast, Object& step, int level, float up, float drop) {
    const float before = 2.2f * mast.radius, length = mast.YardLength(level);
    Object& yard = CrossYard(step, mast.segment, level, length, before);
    yard.SetLocalPosition(kUp * up);
    if (drop > 0) {
      // The foot spreads to the yard below. With yards of 20 and 15.2 m the topsail is 13.7 m wide
      // at its head and 18.6 m at its foot.
      const float foot = level == 0 ? 0.94f * length : 0.93f * mast.YardLength(level - 1);
      RigElement& sail = BendSail(yard, mast.segment, level, level == 0 ? SailType::square : SailType::trapez,
                                  SailMeshes::Square(0.9f * length, foot, drop, level == 0));
      sail.object->SetLocalPosition(kForward * (before + 0.1f));
      if (level < 2 && !design.device.empty()) PaintDevice(sail.object->Require<Renderer>());
    }
    // This is the mark of the yard, not of the sail, so an upgrade set by the caller belongs to
    // the yard, with the sail as its child.
    return yard.Require<RigElement>();
  }

  void RigSquareSail(const MastPlan& mast, Object& step, int level) {
    const float up = mast.yards[size_t(level)];
    // A sail ends 0.15 m above the yard below. The lowest leaves headroom over the deck: on a mast
    // of 30 m, 2.1 + 0.9 = 3 m. Without a course the drop is 0 and the yard stays bare.
    const float below =
        level > 0 ? mast.yards[size_t(level - 1)] + 0.15f : mast.floor + kHeadroomMetres + 0.03f * mast.height;
    HangSquareSail(mast, step, level, up, level > 0 || mast.design.course ? up - below : 0);
  }

  /// The sail that the upgrade adds: above the highest of a square-rigged mast, or a topsail on a plain fore mast.
  void RigExtraSquareSail(const MastPlan& mast, Object& step) {
    const int level = mast.design.square;
    if (level > 0 && level <= kTopLevel) {
      // On a mast of 30 m with its highest yard at 24.9 m, the new yard hangs at 28.95 m and its
      // sail drops 3.9 m.
      const float up = 0.965f * mast.height;
      HangSquareSail(mast, step, level, up, up - mast.yards.back() - 0.15f).upgrade = eUpgrade::yard_Sail;
    } else if (level == 0 && mast.design.gaff > 0 && &mast == &masts.front()) {
      // Two yards are needed here, a bare one to spread the foot and one above for the sail. Both
      // carry the upgrade, so that neither is left without the other.
      const float spreader = mast.Head(0) - 0.4f, up = mast.Head(1) - 0.4f;
      HangSquareSail(mast, step, 0, spreader, 0).upgrade = eUpgrade::yard_Sail;
      HangSquareSail(mast, step, 1, up, up - spreader).upgrade = eUpgrade::yard_Sail;
    }
  }

  // Fore-and-aft sails.

  static RigElement& SwingBoom(const MastPlan& mast, Object& step, std::string name, float up, SailType type,
                               const std::function<void(Joinery&)>& spars) {
    Object& boom = *AddPart(step, std::move(name), Joinery::Make(spars), kWood).object;
    // The spars and the sail are all measured from this point on the mast, so they swing together.
    boom.SetLocalPosition(kUp * up);
    boom.Add<Yard>()->sailType = type;
    return Mark(boom, mast.segment, 0, RigType::backyard);
  }

  void RigGaffSail(const MastPlan& mast, Object& step) {
    const float length = mast.design.gaff * design.length, up = Clearance(mast, length) - 0.2f;
    const float gaffLength = std::min(0.72f * length, 0.36f * mast.height);
    // Adding the mast's rake cancels the tilt of the step, so the boom rises 4 degrees from the
    // horizontal however the mast leans. The gaff does the same with 34 degrees.
    const Vec3 clew = Euler(mast.design.rake + 4, 0, 0) * -kForward * length;
    // The throat is measured from the boom, not from the mast's foot, hence the subtraction of
    // `up`.
    const Vec3 throat = kUp * (mast.Head(0) - 0.06f * mast.height - up);
    const Vec3 peak = throat + Euler(mast.design.rake + 34, 0, 0) * -kForward * gaffLength;
    RigElement& boom = SwingBoom(mast, step, "boom", up, SailType::gafel, [&](Joinery& b) {
      TurnSpar(b, kZero, clew * 1.04f, 0.06f + 0.009f * length);
      TurnSpar(b, throat, peak + (peak - throat) * 0.06f, 0.05f + 0.008f * length);
      // A thin line above the peak of the aftermost gaff, for the ensign to fly from.
      if (&mast == &masts.back()) b.Tube(peak, peak + kUp * 1.2f * FlagSize(), b.Pole(0), b.Pole(0), 3, false);
    });
    AddHook(boom, RopeHook::top, peak);
    AddHook(boom, RopeHook::bottom, clew);
    BendSail(*boom.object, mast.segment, 0, SailType::gafel, SailMeshes::Gaff(clew, throat, peak));
    if (mast.design.gaffTopsail) {
      // The topsail's object is placed at the throat, so its three corners are measured from
      // there.
      const Vec3 head = kUp * (0.95f * mast.height - up) - throat;
      const auto topsail = SailMeshes::Triangle(kUp * 0.4f, head, (peak - throat) * 0.95f + kUp * 0.2f, -kRight);
      BendSail(*boom.object, mast.segment, 1, SailType::gafel, topsail).object->SetLocalPosition(throat);
    }
    if (&mast == &masts.back()) Fly(*boom.object, peak + kUp * 0.15f * FlagSize(), FlagSize(), false);
  }

  void RigLateen(const MastPlan& mast, Object& step) {
    const float length = mast.design.lateen * design.length, fore = 0.42f * length, aft = length - fore;
    const float up = mast.design.square > 0 ? mast.yards.front() - 0.06f * mast.height : 0.82f * mast.height;
    // Chosen so that the forward end of the yard comes down to 1.6 m above the deck. The clamp
    // keeps the slant between about 24 and 49 degrees, and the arcsine within its range when the
    // yard hangs high: with `up` at 12, a deck at 0 and `fore` at 12, the sine of 0.87 becomes
    // 0.76.
    const float slant = std::asin(Clamp((up - mast.floor - 1.6f) / fore, 0.4f, 0.76f)) * kRadToDeg;
    const Quat alongYard = Euler(slant + mast.design.rake, 0, 0);
    const Vec3 sling = kRight * (mast.radius + 0.15f), tack = kForward * fore, peak = kForward * -aft;
    const float reach = 0.8f * aft * std::cos(slant * kDegToRad);
    // Worked out level with the ship, where headroom is measured, then turned back by the slant
    // because the sail's object is turned along the yard.
    const Vec3 clew = Euler(-slant, 0, 0) * Vec3(0, Clearance(mast, reach) - up, -reach);

    RigElement& yard = SwingBoom(mast, step, "lateen_yard", up, SailType::latin, [&](Joinery& b) {
      TurnSpar(b, sling + alongYard * tack, sling + alongYard * peak, 0.05f + 0.007f * length);
    });
    const auto mesh = SailMeshes::Triangle(tack * 0.96f, peak * 0.96f, clew, kRight);
    Object& sail = *BendSail(*yard.object, mast.segment, 0, SailType::latin, mesh).object;
    sail.SetLocalPosition(sling);
    sail.SetLocalRotation(alongYard);
  }

  void RigLugSail(const MastPlan& mast, Object& step) {
    const float width = mast.design.lug * design.length;
    // A deckhouse raises the boom by another 0.9 m. The sail loses that height, since its head
    // stays just above the top of the mast.
    const float up = Clearance(mast, 0.7f * width) + (ship.house ? 0.9f : 0), height = 1.02f * mast.height - up;
    RigElement& boom = SwingBoom(mast, step, "junk_boom", up, SailType::jonk, [&](Joinery& b) {
      TurnSpar(b, {0.3f, 0, 0.27f * width}, {0.3f, 0.03f * height, -0.77f * width}, 0.2f);
    });
    BendSail(*boom.object, mast.segment, 0, SailType::jonk, SailMeshes::Lug(width, height));
  }

  /// Cut for the stay that the rig builder will run from this level, and placed where it will put the sail.
  RigElement& RigStaysail(const MastPlan& mast, int level) {
    const bool headsail = &mast == &masts.front();
    // The plan before this one in the list, which relies on the vector's storage. The first mast
    // has none and its stays run to the bowsprit.
    const MastPlan& before = headsail ? mast : *(&mast - 1);
    const Vec3 top = mast.InShip(mast.Axis(level, headsail ? mast.Heel(level) : mast.Head(level)));
    // These ends must agree with the hooks that RaiseSection and RigBowsprit add, or the sail
    // would hang beside its stay.
    const Vec3 foot = headsail
                          ? HeadStayFoot(level)
                          : before.InShip(level == 0 ? StayFoot(before, 0) : before.Axis(level, before.Heel(level)));
    const Vec3 tack = Lerp(foot, top, RigBuilder::TackShare(mast.segment, RigLevel(level)));
    // Turns the sail's forward axis along the stay, so the luff is a straight run along that axis.
    const Quat alongStay = LookRotation(top - tack);
    const float luff = Distance(tack, top) * (headsail ? 0.84f : 0.88f), run = tack.z - top.z;
    // The clew relative to the tack, in the ship's frame. A headsail with a luff of 10 m and a run
    // of 8 m would reach 5.92 m aft, but half the luff limits it to 5 m.
    const Vec3 sheeted =
        headsail ? Vec3(0, 0.07f * luff, -std::min(0.74f * run, 0.5f * luff)) : Vec3(0, -0.04f * luff, -0.78f * run);
    // Into the frame of the sail, whose object is turned along the stay.
    const Vec3 clew = Inverse(alongStay) * sheeted;

    RigElement& sail =
        BendSail(root, mast.segment, level, SailType::fok, SailMeshes::Triangle(kZero, kForward * luff, clew, -kRight));
    sail.object->SetLocalPosition(tack);
    sail.object->SetLocalRotation(alongStay);
    AddHook(sail, RopeHook::top, clew);
    return sail;
  }

  const ShipLayout& ship;
  const HullShape& hull;
  const ShipDesign& design;
  const ShipDataElement& row;
  Object& root;
  std::vector<MastPlan> masts;
  // Set by Fly while the masts are rigged and read by Build after them.
  bool ensignFlown = false;
};

}  // namespace

// The rigger is gone when this returns, but the objects stay under `hull`. The bounds are those of
// the canvas, in the ship's frame.
Bounds BuildRig(const ShipLayout& ship, const ShipDataElement& row, Object& hull) {
  return Rigger(ship, row, hull).Build();
}

Renderer& AddPart(Object& parent, std::string name, std::shared_ptr<Mesh> mesh, std::string_view material) {
  Renderer& renderer = *Object::Create(std::move(name), &parent)->Add<Renderer>();
  renderer.mesh = std::move(mesh);
  renderer.SetMaterial(Material::Load(material));
  return renderer;
}
