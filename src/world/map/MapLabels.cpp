/*
 * Rebuilds the writing on the open map from scratch whenever Fill runs. Fill drops the old notes,
 * enters the fleet's icon and the flags in `taken`, then annotates the places one after another
 * and leaves the sought treasure island to the end. Each label tests its outline against `taken`
 * and adds itself, so whoever comes earlier gets the better spot. Rings neither look for room nor
 * take it. Copies hang under `notes`, which lets Clear remove them together.
 */
#include "world/map/MapLabels.h"

#include <utility>

#include "engine/render/Text.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/sea/Mission.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/map/PlaceDescription.h"

COMPONENT(MapLabels, FIELDS(textLocation, textLocationBkg, cargoIcon, particlePrefab, chooseBasePrompt));

namespace {

/// From the units of a label to those of the sheet. The offsets below are in the former.
constexpr float kLabelScale = 0.6f;
constexpr float kLabelDrop = 0.26f;
constexpr float kLabelRise = 0.6f;  // Over the ring of a goal, or the goods.
constexpr float kGoodsRise = 0.41f;
constexpr float kFlagSize = 0.5f;
constexpr Vec2 kPlateMargin{0.2f, 0.1f};
constexpr float kPlateDepth = 0.001f;
constexpr std::string_view kPip = "•";

// Inks of an engraved chart.
constexpr Color kHostile = Hex(0xA3210F);
constexpr Color kWelcoming = Hex(0x4A3523);
constexpr Color kOwn = Hex(0x1E150E);
constexpr Color kGoal = Hex(0x12634A);
constexpr Color kExpensiveTint{1, 0.7f, 0.7f, 1};
constexpr Color kCheapTint{0.7f, 1, 0.7f, 1};

bool IsBesieged(const Location& place) { return place.In(Player::special.GetBaseUnderSiege()); }

// Besides a base under siege, this is the one numbered just after the highest the player holds:
// with maxBaseArea at 3, area 4.
bool IsContested(const Location& place) { return IsBesieged(place) || place.In(Player::maxBaseArea + 1); }

/// The job of a treasure search names a town, but it is the island that gets marked.
bool IsJobGoal(const Location& place) {
  return place.In(Player::job.GetArea()) && !SideQuestsManager::ActiveQuestJob_IsMissionFindTreasure();
}

// The name comes first and each extra goes below it. Only towns from medium size up get pips, as
// many as the number of their size.
std::string Caption(Location& place) {
  std::string caption = place.GetName();
  if (place.type == eLoc::town && place.size >= eLocSize::med) {
    caption += "\n";
    for (int pip = 0; pip < int(place.size); ++pip) caption += kPip;
  }
  if (IsBesieged(place)) caption += "\n" + Trl::Get("tSiege");
  if (IsJobGoal(place)) caption += Player::job.GetLocationText();
  if (const size_t ships = PlaceDescription::ShipsWaitingAt(place).size()) {
    caption += fmt::format("\n{}: {}", Trl::Get("tShips"), ships);
  }
  return caption;
}

/// What a note covers of the sheet.
Bounds OutlineOf(const Renderer& note) {
  // With depth set to zero on both corners, Intersects compares outlines by width and height
  // alone. Rotation is not taken into account.
  const Vec3 flat = WithZ(note.object->LocalScale(), 0);
  const Vec3 origin = WithZ(note.object->LocalPosition(), 0);
  return {origin + note.LocalBounds().min * flat, origin + note.LocalBounds().max * flat};
}

// The order of the tests decides. A besieged base stays in the hostile ink even while the player
// is in it, and his present port keeps his own ink even if he could not sail there.
Color CaptionColor(const Location& place) {
  if (IsContested(place)) return kHostile;
  if (place.In(Player::area) || place.type == eLoc::isBase) return kOwn;
  if (!Player::CanSailTo(place.area, place.party)) return kHostile;
  return place.type == eLoc::mission ? kOwn : kWelcoming;
}

}  // namespace

void MapLabels::Clear() {
  if (!notes) return;
  // Hidden first, so that the old notes are out of sight even if their destruction takes effect
  // later.
  notes->SetActive(false);
  std::exchange(notes, nullptr)->Destroy();
}

void MapLabels::Fill(const Location* pointedOut) {
  Clear();
  notes = Object::Create("Notes", object);
  // Starts the list afresh. The flags of all places join it before the first label is set, so no
  // label settles on the flag of a place that is annotated later.
  taken = {OutlineOf(Map::instance->myShipIcon->Require<Renderer>())};
  std::vector<Location*> places;
  std::ranges::copy_if(Map::locations, std::back_inserter(places),
                       [](const Location* place) { return place->IsVisible() && place->IsPresent(); });
  for (const Location* place : places) {
    taken.push_back(Bounds::FromCenter(Vec3(place->ChartPos(), 0), Vec3(kFlagSize * kLabelScale)));
  }
  // The long lines of a job find their room between the others.
  std::ranges::stable_partition(places, [](const Location* place) { return !place->In(Player::job.GetArea()); });
  for (Location* place : places) Annotate(*place, place == pointedOut);
  ShowTreasureIsland(pointedOut);
  SetActive(chooseBasePrompt, SideQuestsManager::IsSelectingExtraBaseAsReward());
}

// A mission spot where the player is not gets rings only, unless his job is on a mission there;
// then it goes on to be labelled like other places. A mission that is paid for counts as pointed
// out.
void MapLabels::Annotate(Location& place, bool pointedOut) {
  const bool hasJob = place.In(Player::job.GetArea());
  if (place.type == eLoc::mission && !place.In(Player::area)) {
    AddRing(place, Ring::mission);
    const MissionPtr mission = Player::GetMissionMission(place.area);
    pointedOut |= mission && mission->paidFor;
    if (!hasJob || !Player::job.IsJobOnMission()) return pointedOut ? AddRing(place, Ring::goal) : void();
  }
  if (IsContested(place)) AddRing(place, Ring::battle);

  const bool sentHere = pointedOut || place.In(SideQuestsManager::GetShowGiverTownOnMap());
  // The two conditions differ on purpose for a treasure search: the town it names is written in
  // the goal's ink through hasJob, but the ring goes to the island.
  if (sentHere || IsJobGoal(place)) AddRing(place, Ring::goal);
  AddLabel(place, Caption(place), sentHere || hasJob ? kGoal : CaptionColor(place));
  if (place.type == eLoc::town) AddGoodsOfTheDay(place);
}

void MapLabels::ShowTreasureIsland(const Location* pointedOut) {
  const Location* sought = Map::GetSoughtTreasureIsland();
  // Switches the islands themselves, not copies, so one shown for an earlier search disappears
  // here even when nothing is sought now.
  for (const Location* island : Map::treasureIslands) island->object->SetActive(island == sought);
  if (!sought) return;
  const bool forQuest = SideQuestsManager::ActiveQuestJob_IsMissionFindTreasure();
  AddLabel(*sought, forQuest ? SideQuestsManager::ActiveQuestJob_DescriptionText() : Trl::Get("tLocNameTreasureIsland"),
           kOwn);
  if (forQuest || sought == pointedOut) AddRing(*sought, Ring::goal);
}

// Tries twelve spots in order of preference: below, above, right, left, then below and above again
// with a sideways shift of 25 or 45 percent of the width. For a label 2 wide and 0.5 high, `above`
// is 0.26 + 0.6 + 0.5 = 1.36 and `aside` is 0.6 + 1 = 1.6, both still in label units. The first
// spot that touches nothing in `taken` wins.
void MapLabels::PlaceBetweenOthers(const Text& label) {
  const Bounds below = OutlineOf(label);
  const Vec2 size = label.LocalBounds().Size();
  const float above = kLabelDrop + kLabelRise + size.y;
  const float aside = kLabelRise + size.x / 2, level = kLabelDrop + size.y / 2;
  std::vector<Vec2> steps{{0, 0}, {0, above}, {aside, level}, {-aside, level}};
  for (const float height : {0.0f, above}) {
    for (const float part : {0.25f, -0.25f, 0.45f, -0.45f}) steps.emplace_back(part * size.x, height);
  }
  for (const Vec2& step : steps) {
    const Vec3 move(step * kLabelScale, 0);
    const Bounds writing{below.min + move, below.max + move};
    if (std::ranges::any_of(taken, [&](const Bounds& other) { return writing.Intersects(other); })) continue;
    taken.push_back(writing);
    return label.object->SetLocalPosition(label.object->LocalPosition() + move);
  }
  // No spot was free: the label stays below its place and overlaps, but still holds that room
  // against later ones.
  taken.push_back(below);
}

void MapLabels::AddLabel(const Location& place, const std::string& caption, Color color) {
  Object* label = Add(*textLocation, place, -kLabelDrop);
  Text& text = label->Require<Text>();
  text.text = caption;
  text.color = color;
  label->Send("TextChanged");

  // Measured once the caption is in, in the label's own space, so moving the label afterwards does
  // not make it stale. The plate is a child of the label and follows it.
  const Bounds block = text.LocalBounds();
  PlaceBetweenOthers(text);
  Object* plate = textLocationBkg->Clone(label);
  plate->SetLocalPosition(WithZ(block.Center(), kPlateDepth));
  plate->SetLocalScale(Vec3(Vec2(block.Size()) + kPlateMargin, 1));
  plate->SetActive(true);
}

void MapLabels::AddGoodsOfTheDay(const Location& town) {
  const eCargo expensive = town.GetExpensiveCargo();
  // Only one icon fits above a town, so an expensive ware goes before a cheap one. eCargo::num
  // stands for no ware.
  const eCargo good = expensive != eCargo::num ? expensive : town.GetCheapCargo();
  if (good == eCargo::num) return;
  Renderer& icon = Add(*cargoIcon, town, kGoodsRise)->Require<Renderer>();
  icon.SetMaterial(Cargo::GetIcon(good));
  // Tinted after SetMaterial, because the colour belongs to the material that is in place at that
  // moment.
  icon.OwnMaterial()->SetColor(good == expensive ? kExpensiveTint : kCheapTint);
  taken.push_back(OutlineOf(icon));
}

// The ring's number is the index into particlePrefab, so the enum and the array must keep the same
// order.
void MapLabels::AddRing(const Location& place, Ring ring) { Add(*particlePrefab[size_t(ring)], place, 0); }

Object* MapLabels::Add(const Object& pattern, const Location& place, float rise) {
  Object* copy = pattern.Clone(notes);
  // The rise is in label units: a drop of 0.26 becomes 0.156 on the sheet. Depth comes from the
  // pattern, which keeps the layers apart.
  copy->SetLocalPosition(Vec3(place.ChartPos() + Vec2(0, rise * kLabelScale), pattern.LocalPosition().z));
  copy->SetLocalScale(pattern.LocalScale() * kLabelScale);
  copy->SetActive(true);
  return copy;
}
