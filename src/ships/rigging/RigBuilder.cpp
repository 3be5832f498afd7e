/*
 * Lays a ship's ropes by running through a fixed scheme of hook pairs. The elements first enter
 * themselves in `part`; then one task builds the ropes, and a frame later has the meshes merged.
 * Each rope end is named by its marks and looked up in `part`, so the scheme needs no knowledge of
 * the model. The `RopesBuilder` takes ropes between its `RegisterStart` and `RegisterEnd`, and
 * `BuildRopes` holds every call that adds one between the two.
 */
#include "ships/rigging/RigBuilder.h"

#include "ships/Ship.h"
#include "ships/rigging/RigElement.h"
#include "ships/rigging/RopesBuilder.h"
#include "state/fleet/Manifest.h"
#include "world/meshes/MergeMesh.h"

COMPONENT(RigBuilder, FIELDS(ropeWidthScale));

namespace {

// Ships of this type get one more stay in `AddHeadStays`.
constexpr int kGreatJunkID = 2781;
constexpr float kLineWidth = 0.03f;
constexpr float kHalyardWidth = 0.04f;
constexpr float kStayWidth = 0.06f;
constexpr float kStayWidthLostPerLevel = 0.01f;
constexpr float kUsualTackShare = 0.15f;
constexpr bool kRunning = true, kStanding = false;

RigBuilder::End Mast(RigSegment segment, RigLevel level, RopeHook hook) {
  return {segment, level, RigType::mast, hook};
}
// Both neighbours rely on the order of `RigSegment` from bow to stern. `Before` must not be given
// the bow. `Abaft(aft_mast)` lies past the last segment, so no hook is found there and the braces
// of that mast are left out.
RigSegment Before(RigSegment mast) { return RigSegment(int(mast) - 1); }
RigSegment Abaft(RigSegment mast) { return RigSegment(int(mast) + 1); }
constexpr RigLevel kSailLevels[] = {RigLevel::deck, RigLevel::first, RigLevel::second, RigLevel::third};

}  // namespace

// The table is indexed by level and needs an entry for each `RigLevel`. On the foremast the first
// level gives 0.052 and the fourth 0.3; other masts use 0.15 throughout.
float RigBuilder::TackShare(RigSegment mast, RigLevel level) {
  constexpr float kHeadsails[] = {0, 0.052f, 0.1f, 0.2f, 0.3f};
  return mast == RigSegment::fore_mast ? kHeadsails[int(level)] : kUsualTackShare;
}

// Fills the slot of an element that has gone before it lengthens the list. Slots can therefore be
// empty, and each search has to test for that. Past `kMaxElements` a part is only logged, and no
// rope or parent search will find it.
void RigBuilder::Register(RigElement& element) {
  if (const auto empty = std::ranges::find_if(part, [](const auto& slot) { return !slot; }); empty != part.end())
    *empty = &element;
  else if (part.size() < kMaxElements)
    part.push_back(&element);
  else
    Log::Error("part not registered {}", element.object->Path());
}

// The first match in `part` wins. Parts ask for this one frame after they register, when the
// others have had time to do so too.
RigElement* RigBuilder::GetParent(const RigElement& element) const {
  for (RigElement* candidate : part)
    if (candidate && candidate->IsParentOf(element)) return candidate;
  return nullptr;
}

// An element that has the right marks but lacks the hook does not end the search, as another with
// the same marks may have it.
Object* RigBuilder::FindHook(End end) const {
  for (const RigElement* element : part)
    if (element && element->IsEqualHook(end.segment, end.level, end.type, end.hook)) return element->GetHook(end.hook);
  return nullptr;
}

RigElement* RigBuilder::FindElement(RigSegment segment, RigLevel level, RigType type, SailType sailType) const {
  for (RigElement* element : part)
    if (element && element->IsEqual(segment, level, type, sailType)) return element;
  return nullptr;
}

Task RigBuilder::StartYielded() {
  co_await Frames(2);  // the elements register, then find their parents
  // Looked up before `BuildRopes`, which uses it without a check.
  ropesBuilder = object->Get<RopesBuilder>();
  BuildRopes();
  co_await NextFrame();
  if (!object->Get<MergeMesh>()) object->Add<MergeMesh>();
  object->Send("MergeMeshNow");
}

void RigBuilder::BuildRopes() {
  using enum RigSegment;
  ropesBuilder->RegisterStart();
  AddHeadStays();
  for (const RigSegment mast : {grot_mast, bezan_mast, aft_mast}) AddStaysBefore(mast);
  AddLine(Mast(bezan_mast, RigLevel::deck, RopeHook::bottom),
          {bezan_mast, RigLevel::deck, RigType::sail, RopeHook::center}, kLineWidth, kRunning);
  AddLine(Mast(fore_mast, RigLevel::deck, RopeHook::center),
          {fore_mast, RigLevel::deck, RigType::sail, RopeHook::center}, kLineWidth, kRunning);
  // The bow is left out, as its lines are laid by `AddHeadStays`.
  for (const RigSegment mast : {fore_mast, grot_mast, bezan_mast, aft_mast}) {
    AddBoomLines(mast);
    for (const RigLevel level : kSailLevels) AddLevelLines(mast, level);
  }
  // Has to follow the last rope, because the mesh of the standing ropes is built here.
  ropesBuilder->RegisterEnd();
}

void RigBuilder::AddHeadStays() {
  using enum RigSegment;
  const End feet[] = {Mast(bow, RigLevel::deck, RopeHook::center), Mast(bow, RigLevel::deck, RopeHook::top),
                      Mast(bow, RigLevel::first, RopeHook::center), Mast(bow, RigLevel::first, RopeHook::top)};
  // Pairs each foremast level above the deck with a foot on the bow, thinner the higher it goes.
  // The first level runs to `feet[0]` with width 0.06, the fourth to `feet[3]` with 0.03.
  for (int i = 0; i < 4; ++i) {
    const RigLevel level = RigLevel(i + 1);
    AddLineAndFok(Mast(fore_mast, level, RopeHook::bottom), feet[i], kStayWidth - kStayWidthLostPerLevel * float(i),
                  TackShare(fore_mast, level));
  }
  const Object* root = object->Find("../..");
  const Ship* ship = root ? root->Get<Ship>() : nullptr;
  // This stay ends on the same mast section as the first one in the loop, so `AddLineAndFok` finds
  // the same staysail again and moves it over to this stay.
  if (ship && ship->manifest && ship->manifest->typeID == kGreatJunkID)
    AddLineAndFok(Mast(fore_mast, RigLevel::first, RopeHook::top), feet[2], kStayWidth, kUsualTackShare);
}

void RigBuilder::AddStaysBefore(RigSegment mast) {
  for (const RigLevel level : kSailLevels)
    AddLineAndFok(Mast(mast, level, RopeHook::top),
                  Mast(Before(mast), level, level == RigLevel::deck ? RopeHook::center : RopeHook::bottom),
                  kStayWidth - kStayWidthLostPerLevel * float(level), TackShare(mast, level));
}

void RigBuilder::AddBoomLines(RigSegment mast) {
  const End peak{mast, RigLevel::deck, RigType::backyard, RopeHook::top};
  for (const RopeHook arm : {RopeHook::right, RopeHook::left})
    AddLine({mast, RigLevel::first, RigType::yard, arm}, peak, kLineWidth, kRunning);
  AddLine(Mast(mast, RigLevel::first, RopeHook::top), peak, kHalyardWidth, kRunning);
  AddLine(peak, {mast, RigLevel::deck, RigType::backyard, RopeHook::bottom}, kHalyardWidth, kRunning);
}

/// The braces, backstays and sheets of one level.
void RigBuilder::AddLevelLines(RigSegment mast, RigLevel level) {
  for (const RopeHook arm : {RopeHook::right, RopeHook::left})
    AddLine({mast, level, RigType::yard, arm}, Mast(Abaft(mast), level, RopeHook::bottom), kLineWidth, kRunning);
  for (const RopeHook side : {RopeHook::right, RopeHook::left})
    AddLine({mast, RigLevel::deck, RigType::shrouds, side}, Mast(mast, level, RopeHook::top), kLineWidth, kStanding);

  const bool fore = mast == RigSegment::fore_mast;
  // Picks where a sail's line is made fast. Lines of the deck level and of the whole foremast go
  // down to the deck; others end one level lower, so a second-level sail of the main mast is led
  // to the first level.
  const auto belay = [&](RigSegment on) {
    return level == RigLevel::deck || fore ? Mast(on, RigLevel::deck, RopeHook::bottom)
                                           : Mast(on, RigLevel(int(level) - 1), RopeHook::center);
  };
  // The foremast has only the bow ahead of it, so this line is left out there.
  if (!fore) AddLine({mast, level, RigType::sail, RopeHook::bottom}, belay(Before(mast)), kLineWidth, kRunning);
  AddLine({mast, level, RigType::sail, RopeHook::top}, belay(mast), kLineWidth, kRunning);
}

// A running rope is drawn anew as its ends move, a standing one is built once, so `dynamic` must
// be true wherever an end can move against the ship.
void RigBuilder::AddLine(End from, End to, float width, bool dynamic) {
  Object *fromHook = FindHook(from), *toHook = FindHook(to);
  if (fromHook && toHook) ropesBuilder->AddRope(*fromHook, *toHook, ropeWidthScale * width, dynamic);
}

// If either hook is missing, the staysail keeps its place from the model.
void RigBuilder::AddLineAndFok(End from, End to, float width, float pos) {
  const Object *head = FindHook(from), *foot = FindHook(to);
  if (!head || !foot) return;
  AddLine(from, to, width, kStanding);
  // A staysail bears the marks of the upper end of its stay, which is why `from` must be the head.
  if (const RigElement* staysail = FindElement(from.segment, from.level, RigType::sail, SailType::fok)) {
    // Share 0 is the foot and 1 the head. The place is set first, since `LookAt` aims from where
    // the sail then stands.
    staysail->object->SetPosition(Lerp(foot->Position(), head->Position(), pos));
    staysail->object->LookAt(head->Position());
  }
}
