/*
 * Builds the places of the world map and runs its screen. The places are created once from the
 * chart's table; each time the map is enabled, FillMap copies them into the shared static list,
 * refreshes them, sets the fleet's icon and scrolls to whatever matters most. Selecting a place
 * makes it the active one, has it prepare its description and then shows that in the window. The
 * static functions may be called without a map, so those that need the screen check instance
 * first.
 */
#include "world/map/Map.h"

#include <utility>

#include "engine/render/Text.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/factions/TownsParty.h"
#include "ui/UI.h"
#include "ui/scroll/MUI_Scroll.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/chart/PlaceTable.h"
#include "world/map/DescriptionWindow.h"
#include "world/map/MapLabels.h"
#include "world/map/PlaceDescription.h"
#include "world/map/ShipsList.h"
#include "world/names/PortName.h"

COMPONENT(Map,
          FIELDS(scroll, sheet, placeTemplate, harbourTemplate, treasureIslandTemplate, myShipIcon, text, leftBehind,
                 labels, descriptionWindow, hideDescriptionItems, descriptionLeft, descriptionRight, shipsList,
                 closeButton, anchorUpperLeft),
          MESSAGES(OnPrepareScreenshot, ShowDescriptionWindow, UpdateDescription, OnClickSwitchShowShipsList, SetSail,
                   AttackTown, SwitchToTown, StartOpenWorld, SelectTownAsNewBase));

namespace {

constexpr float kPlaceDepth = -0.2f;
/// Where the fleet is drawn when it lies at a place, so as not to cover it.
constexpr Vec2 kBesideBadge{-0.27f, 0.12f};

Location* CreatePlace(const PlaceRow& row, const Object& pattern, Object* section) {
  Object* object = pattern.Clone(section);
  object->name = row.type == eLoc::treasureIsland ? "TreasureIsland" : fmt::format("Place{}", row.area);
  object->SetLocalPosition(Vec3(row.ChartPosition(), kPlaceDepth));
  Location& place = object->Require<Location>();
  place.lName = row.name;
  place.type = row.type;
  // Both start from the table's owner, so RestoreOriginalParty has something to return to after a
  // conquest.
  place.party = place.originalParty = row.party;
  place.size = row.size;
  place.area = row.area;
  place.premium = row.premium;
  place.hiddenTown = row.hidden;
  place.minTask = row.minTask;
  return &place;
}

// Relies on UpdateOnEnable having set the visibility. IsPresent leaves out places whose section is
// switched off, and of two places equally far away the earlier in the list wins.
Location* NearestShownPlace() {
  const auto miles = [](const Location* place) { return Map::GetDistanceInMiles(Player::area, place->area); };
  Location* nearest = nullptr;
  for (Location* place : Map::locations) {
    if (place->IsVisible() && place->IsPresent() && (!nearest || miles(place) < miles(nearest))) nearest = place;
  }
  return nearest;
}

/// What the chart opens on when nobody has asked for a place; null is the fleet.
Location* PlaceOfInterest() {
  // The towns on offer may all lie beyond the edge of the screen.
  if (SideQuestsManager::IsSelectingExtraBaseAsReward()) return NearestShownPlace();
  Location* jobPlace = Map::GetLocation(Player::job.GetArea());
  return jobPlace && jobPlace->IsVisible() ? jobPlace : nullptr;
}

}  // namespace

void Map::OnCreated() {
  instance = this;
  BuildSections();
}

void Map::BuildSections() {
  // The list is static and may still hold the islands of an earlier map, which would upset the
  // numbering below.
  treasureIslands.clear();
  for (const SectionRow& rows : ChartSections()) {
    // The position in mapPart is the section's number, which InitLocations compares with
    // Player::maxMap, so the order of the rows matters.
    Object* section = Object::Create(fmt::format("Section{}", mapPart.size()), sheet);
    mapPart.push_back(section);
    for (const PlaceRow& row : rows.place) {
      if (row.type == eLoc::treasureIsland) {
        // A treasure map may point beyond the charts that the player owns, so these lie in no section.
        treasureIslands.push_back(CreatePlace(row, *treasureIslandTemplate, sheet));
        // The number replaces the area from the row and runs on across sections: the third island
        // read gets 3, whichever section listed it.
        treasureIslands.back()->area = int(treasureIslands.size());
      } else {
        allPlaces.push_back(
            CreatePlace(row, row.type == eLoc::multiplayer ? *harbourTemplate : *placeTemplate, section));
        // Only these places are switched on here; a treasure island stays as its template left it.
        allPlaces.back()->object->SetActive(true);
      }
    }
  }
}

void Map::OnEnabled() {
  ShowDescriptionWindow(false);
  instance = this;
  Ship::SetImmune(true);
  FillMap();
}

void Map::OnDisabled() {
  if (labels) labels->Clear();
  Ship::SetImmune(false);
  // A message box can close the map in the middle of a departure, which ends it.
  if (std::exchange(busy, false)) SetActive(closeButton, true);
}

void Map::OnDestroyed() {
  treasureIslands.clear();
  // Once the places have been moved to the group for the shop, they outlive this map and the list
  // must go on pointing to them. DestroyLocationsKeptForMultiplayerShop empties it later.
  if (!groupLocationsForMultiShop) locations.clear();
}

void Map::InitLocations() {
  if (!instance) return;
  rememberTreasureIsland.reset();
  locations = instance->allPlaces;
  // Empty references are dropped first, because the loop below uses each place without a check.
  std::erase_if(locations, [](const Ref<Location>& place) { return !place; });
  hiddenTownsCount = 0;
  for (Location* place : locations) {
    // This comes before the count, since it clears hiddenTown: a hidden town granted as a base is
    // no longer one to be found.
    if (Player::IsExtraBaseReward(place->area)) place->BecomeExtraBase();
    if (place->hiddenTown && !place->In(areaPuertoMalditos)) ++hiddenTownsCount;
    if (place->type == eLoc::town) TownsParty::UpdateParty(*place);
    if (place->In(Player::job.GetArea())) Log::Info("Loc job {}", place->area);
  }
  for (int section = 0; section < std::ssize(instance->mapPart); ++section) {
    // With maxMap at 1, sections 0 and 1 are on and all later ones off.
    instance->mapPart[size_t(section)]->SetActive(section <= Player::maxMap);
  }
}

void Map::FillMap() {
  InitLocations();
  UI::SetText(text, fmt::format("{}\n{}:00", PortName::DateText(), Player::hour));
  UI::SetText(leftBehind, PlaceDescription::LeftBehind());
  SetActive(leftBehind->object->Parent(), !leftBehind->text.empty());
  // The choice of what to centre on reads IsVisible, so every place must be refreshed before it.
  for (Location* place : locations) place->UpdateOnEnable();

  // Taking the request clears it, so it steers one opening only.
  Location* requested = std::exchange(centerOnLocationAfterOpen, nullptr);
  if (requested && !requested->IsVisible()) requested = nullptr;  // An errand hides it.
  // In the open world the icon marks the exact position. At a place it is shifted to stand beside
  // the badge.
  const Vec2 marker = OntoSheet(PlayerChartPos()) + (Player::openWorld ? Vec2() : kBesideBadge);
  myShipIcon->SetLocalPosition(Vec3(marker, myShipIcon->LocalPosition().z));
  StartTask(ScrollInit(requested ? requested : PlaceOfInterest()));

  // The flag is cleared even when the requested place turned out to be hidden, so it cannot carry
  // over to a later opening.
  labels->Fill(std::exchange(centerOnLocationShowParticle, false) ? requested : nullptr);
  SetActive(anchorUpperLeft, !SideQuestsManager::IsSelectingExtraBaseAsReward());
  if (shipsList->object->IsActiveSelf()) shipsList->FillShipsList();
}

/// Scrolls again after a frame, because a scroll area resets itself when it starts.
Task Map::ScrollInit(Ref<Location> goal) {
  // The target is worked out once, before the wait, so the second scroll does not need the place
  // any more.
  const Vec2 target = goal ? goal->ChartPos() : PlayerChartPos();
  CenterOn(target);
  co_await NextFrame();
  CenterOn(target);
}

void Map::CenterOnLocationAfterOpen(Location* place, bool showParticle) {
  // Ignored while the map is open, because the request is only read when FillMap next runs.
  if (!instance || instance->object->IsActive()) return;
  instance->centerOnLocationAfterOpen = place;
  instance->centerOnLocationShowParticle = showParticle;
}

void Map::CenterOnLocation(const Location& place) { CenterOn(place.ChartPos()); }

void Map::CenterOnPlayer() { CenterOn(PlayerChartPos()); }

void Map::CenterOn(Vec2 chartPoint) {
  const Vec2 zoomed = (chartPoint + Vec2(sheet->LocalPosition())) * GetScrollScale();
  scroll->ScrollTo(zoomed.x, zoomed.y);
}

// Goes back to the scale that was in force when Start ran.
void Map::ResetZoom() { scroll->object->Send("SetZoom", defaultScrollScale); }

void Map::ShowDescriptionWindow(bool show) {
  descriptionWindow->object->SetActive(show);
  for (Object* item : hideDescriptionItems) SetActive(item, !show);
}

void Map::KeepDescriptionClearOf(const Location& place) {
  constexpr float kClearance = 5.4f;  // half the window and half a place's label, in units of the UI
  if (!descriptionLeft || !descriptionRight) return;
  // With the right anchor at x 10 and a world scale of 0.5, the edge is 10 - 5.4 * 0.5 = 7.3. A
  // place at x 8 then sends the window to the left, unless the list of ships is open, and one at x
  // 7 leaves it on the right.
  const float edge = descriptionRight->Position().x - kClearance * descriptionRight->WorldScale().x;
  const bool toLeft = place.object->Position().x > edge && !shipsList->object->IsActiveSelf();
  descriptionWindow->object->Attach(toLeft ? descriptionLeft.get() : descriptionRight.get());
}

void Map::Select(Location& place) {
  // During a fade or a departure the click only closes the description, so the active place and
  // the next location stay what they were when the player set off.
  if (MUI_Fade::IsCovering() || busy) return ShowDescriptionWindow(false);
  activeLocation = &place;
  // Fills in the description and showOptimal, so it has to precede ShowPlace.
  place.PrepareDescription();
  KeepDescriptionClearOf(place);
  descriptionWindow->ShowPlace(place);
  Player::SetNextLocation(&place);
}

// Selects the last clicked place again, which works out its text and distance anew.
void Map::UpdateDescription() {
  if (activeLocation) Select(*activeLocation);
}

void Map::OnClickSwitchShowShipsList() {
  const bool show = !shipsList->object->IsActiveSelf();
  shipsList->object->SetActive(show);
  // The side is otherwise chosen only in Select, so a window already standing on the left has to
  // be moved out of the list's way here.
  if (show && descriptionRight) descriptionWindow->object->Attach(descriptionRight.get());
}

// A side quest counts even when its job is not on a mission.
bool Map::IsJobAtSea() {
  const Job& job = Player::job;
  return job.Has() && (job.IsJobOnMission() || job.GetJobType() == eJob::sideQuest);
}

Location* Map::GetSoughtTreasureIsland() {
  // The quest's island comes first. A treasure map counts only when no other job at sea is under
  // way.
  if (SideQuestsManager::ActiveQuestJob_IsMissionFindTreasure()) return FindTreasureIslandById(Player::job.GetArea2());
  if (IsJobAtSea() || !Player::HaveTreasureMap()) return nullptr;
  return FindTreasureIslandById(Player::currTreasureIslandId);
}
