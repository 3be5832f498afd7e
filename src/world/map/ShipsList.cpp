/*
 * Keeps the list of the player's ships beside the map, grouped by where they are. PrepareShipsList
 * builds the groups, UnfoldedRows flattens them into rows, and FillShipsList makes copies for the
 * rows that fit. Folding and scrolling change only the state and then fill the list anew. Clicks
 * come back as a number that is decoded against currentShipsList, so rows and groups must come
 * from the same filling. StepScrollShipsList turns dragging and held arrows into whole rows.
 */
#include "world/map/ShipsList.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/buttons/MUI_click_Effect.h"
#include "ui/input/MUI_Input.h"
#include "ui/layout/MUI_Screen.h"
#include "ui/scroll/MUI_Scroll.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "world/map/DescriptionWindow.h"
#include "world/map/Map.h"

COMPONENT(ShipsList,
          FIELDS(shipsListPortText, shipsListShipText, shipsListBkg, shipsListScrollPrev, shipsListScrollNext,
                 anchorLowerLeft, shipsListScrollSpeed, shipsListScrollButtonsSpeed),
          MESSAGES(OnClickShipsListPrev, OnClickShipsListNext, OnClickShipsListPort, OnClickShipsListShip));

// A reference into the career's data, so folding a group changes the career itself and not a copy.
std::map<int, bool>& ShipsList::showShipsFromPort = Player::career.business.showShipsFromPort;

namespace {

// Packs group and ship into one number: ship 5 of group 2 is 2000005, taken apart again by
// division and remainder. A port's row sends the bare group number.
constexpr int kGroupStride = 1'000'000;
// The background's original size already covers this many rows.
constexpr int kTemplateRows = 2;
constexpr float kArrowRepeatDelay = 0.2f;  ///< Seconds.
constexpr float kHeldArrowPixels = 15;     ///< A second, for each unit of the arrows' speed.

int GroupAreaOf(const Manifest& item) {
  return Player::openWorld && Player::IsWithHim(item) ? ShipsList::kOpenWorldArea : item.area;
}

std::string GroupName(int area) {
  if (area == Player::areaShipOnIndependentMission) return Trl::Get("tShipsListIndependentMission");
  return area == ShipsList::kOpenWorldArea ? Trl::Get("tOpenWorld") : Map::GetLocationName(area);
}

bool IsUnfolded(int area) {
  const auto state = ShipsList::showShipsFromPort.find(area);
  // A port without an entry counts as unfolded, so new ones appear open.
  return state == ShipsList::showShipsFromPort.end() || state->second;
}

}  // namespace

std::vector<ShipsListPort> ShipsList::PrepareShipsList() {
  std::map<int, std::vector<ManifestPtr>> shipsByArea;
  for (const ManifestPtr& item : Player::manifest) {
    // An entry without a ship in the scene counts as the player's; one with a ship must still
    // belong to his party.
    const bool isOurs = item->IsShip() && (!item->ship || item->ship->party == Player::party);
    if (isOurs) shipsByArea[GroupAreaOf(*item)].push_back(item);
  }
  // The group where the player is goes to the front. The others follow by area number, the order
  // of the map they were gathered in.
  const int here = Player::openWorld ? kOpenWorldArea : Player::area;
  std::vector<ShipsListPort> groups;
  for (auto& [area, ships] : shipsByArea)
    groups.insert(area == here ? groups.begin() : groups.end(), {area, std::move(ships)});
  return groups;
}

std::vector<ShipsList::Row> ShipsList::UnfoldedRows() const {
  std::vector<Row> rows;
  for (int group = 0; const ShipsListPort& port : currentShipsList) {
    // Negative areas have no location on the map but are still listed. A group that is skipped
    // keeps its number, because row.group is an index into currentShipsList.
    if (port.area < 0 || Map::GetLocation(port.area)) {
      rows.push_back({group, std::nullopt});
      for (int ship = 0; IsUnfolded(port.area) && ship < std::ssize(port.ships); ++ship) rows.push_back({group, ship});
    }
    ++group;
  }
  return rows;
}

// The two templates stand one row apart, so their distance sets the spacing.
float ShipsList::RowHeight() const {
  return shipsListPortText->LocalPosition().y - shipsListShipText->LocalPosition().y;
}

// Measured from the first row down to the anchor, in the list's own space. Room for 5.6 rows
// counts as 6, and at least one row is always shown.
int ShipsList::RowsThatFit() const {
  const float room = shipsListPortText->LocalPosition().y - object->ToLocal(anchorLowerLeft->Position()).y;
  return std::max(1, RoundToInt(room / RowHeight()));
}

void ShipsList::FillShipsList() {
  currentShipsList = PrepareShipsList();
  // The list must be empty before AddRow runs, because its size gives the next row's position.
  for (Object* item : std::exchange(shipsListItems, {})) {
    item->SetActive(false);
    item->Destroy();
  }
  const std::vector<Row> rows = UnfoldedRows();
  const int count = int(rows.size());
  const int shown = std::min(count, RowsThatFit());
  int& first = shipsListFirstVisibleIndex;
  // With 12 rows and 8 that fit, the first may be 0 to 4. Folding a group can leave the index
  // beyond the new end, and this pulls it back.
  first = Clamp(first, 0, count - shown);
  for (int row = first; row < first + shown; ++row) AddRow(rows[size_t(row)]);

  FitBackground();
  SetActive(shipsListScrollPrev, first > 0);
  SetActive(shipsListScrollNext, first + shown < count);
}

void ShipsList::AddRow(const Row& row) {
  const ShipsListPort& port = currentShipsList[size_t(row.group)];
  Object* item = (row.ship ? shipsListShipText : shipsListPortText)->Clone(object);
  item->SetLocalPosition(shipsListPortText->LocalPosition() - kUp * RowHeight() * float(shipsListItems.size()));
  item->SetActive(true);
  shipsListItems.push_back(item);
  if (row.ship) {
    const Manifest& ship = *port.ships[size_t(*row.ship)];
    UI::SetText(item, ShipData::GetTypeName(ship.typeID) + " - " + ship.myName);
    item->Send("MUI_SetParam", row.group * kGroupStride + *row.ship);
  } else {
    UI::SetText(item, GroupName(port.area));
    item->Send("MUI_SetParam", row.group);
    SetActive(item->Find("Unfold"), !IsUnfolded(port.area));
    SetActive(item->Find("Fold"), IsUnfolded(port.area));
  }
}

void ShipsList::FitBackground() {
  const Vec3 position = shipsListBkg->LocalPosition();
  const Vec3 scale = shipsListBkg->LocalScale();
  // Remembered only once, before the first change; later calls would otherwise grow from an
  // already enlarged size.
  if (!shipsListInitBkg) shipsListInitBkg = Rect{position.x, position.y, scale.x, scale.y};
  const float growth = RowHeight() * float(std::max(int(shipsListItems.size()) - kTemplateRows, 0));
  shipsListBkg->SetLocalScale(WithY(scale, shipsListInitBkg->height + growth));
  // Growth spreads evenly around the centre, so moving down by half of it holds the upper edge.
  // Five rows of 0.2 grow by 0.6 and move by 0.3.
  shipsListBkg->SetLocalPosition(WithY(position, shipsListInitBkg->y - growth / 2));
  shipsListBkg->Send("Calculate");
}

void ShipsList::ScrollBy(int rows) {
  // May leave the range for a moment; FillShipsList clamps it.
  shipsListFirstVisibleIndex += rows;
  FillShipsList();
}

void ShipsList::OnClickShipsListPort(int idx) {
  if (idx < 0 || idx >= std::ssize(currentShipsList)) return;
  const int area = currentShipsList[size_t(idx)].area;
  // Read before operator[], which adds a missing area as false, and that would mean folded.
  const bool wasUnfolded = IsUnfolded(area);
  showShipsFromPort[area] = !wasUnfolded;
  FillShipsList();
}

void ShipsList::OnClickShipsListShip(int idx) {
  if (idx < 0 || idx / kGroupStride >= std::ssize(currentShipsList)) return;
  const ShipsListPort& port = currentShipsList[size_t(idx / kGroupStride)];
  const size_t ship = size_t(idx % kGroupStride);
  if (ship >= port.ships.size()) return;

  Map& map = *Map::instance;
  if (port.area == Player::areaShipOnIndependentMission) {
    return map.descriptionWindow->ShowShipOnIndependentMissionDescription(*port.ships[ship]);
  }
  const Location* place = Map::GetLocation(port.area);
  // The group of ships sailing with the player has no location, so the map turns to him.
  place ? map.CenterOnLocation(*place) : map.CenterOnPlayer();
  map.ResetZoom();
}

// Adds up movement until it exceeds a row, then moves one row and keeps the rest: 0.25 with rows
// of 0.2 leaves 0.05. At most one row passes in a frame. A frame without movement drops what was
// gathered.
void ShipsList::StepScrollShipsList() {
  TrackDrag();
  const float pixels = ScrollMovement();
  if (pixels == 0) {
    shipsListScrollSum = 0;
    return;
  }
  shipsListScrollSum += pixels * shipsListScrollSpeed / (MUI_data::scale * float(MUI_Screen::height()));
  if (std::abs(shipsListScrollSum) <= RowHeight()) return;

  // A drag that began on a row must not end as a click on it; a held arrow stays down.
  if (shipsListDragging && arrowHeldSeconds == 0) MUI_Input::CancelPress();
  const float direction = Sign(shipsListScrollSum);
  shipsListScrollSum -= direction * RowHeight();
  ScrollBy(int(direction));
}

void ShipsList::TrackDrag() {
  if (!Input::IsHeld(Key::Mouse0) && !MUI_Input::drag) {
    shipsListDragChecked = false;
    // Only the first frame of a press is probed. A drag that began outside the list therefore
    // never becomes one of the list's, even if it passes over it.
    SetDragging(false);
  } else if (!std::exchange(shipsListDragChecked, true)) {
    const std::optional<RayHit> hit = MUI_Input::Probe(Input::MousePosition());
    SetDragging(hit && hit->object->IsInside(object));
  }
}

void ShipsList::SetDragging(bool dragging) {
  // Called every frame while nothing is pressed, so it reaches the map's scrolling only on a
  // change. The map stands still while the list is dragged.
  if (std::exchange(shipsListDragging, dragging) != dragging && Map::instance)
    Map::instance->scroll->DisableScroll(dragging);
}

/// This frame's drag in pixels, or what a held arrow counts for; positive moves on down the list.
float ShipsList::ScrollMovement() {
  // Both arrows together cancel out and also reset the time held.
  const float arrow = float(shipsListScrollNext->IsPressed()) - float(shipsListScrollPrev->IsPressed());
  arrowHeldSeconds = arrow != 0 ? arrowHeldSeconds + Time::RealDelta() : 0;
  // Up to 0.2 seconds an arrow adds no movement here, which keeps a short click from scrolling
  // further.
  if (arrowHeldSeconds > kArrowRepeatDelay)
    return arrow * kHeldArrowPixels * shipsListScrollButtonsSpeed * Time::RealDelta();
  return shipsListDragging && MUI_Input::drag ? MUI_Input::vDrag.y : 0;
}
