/*
 * Keeps one battleships board: where the ships lie, which cells have been shot at, and the models
 * that show both. Init has to come first, as it sets the window and whose board this is. While the
 * player lays out his fleet, a press picks up a ship, a drag moves it and a release without a drag
 * turns it; on the enemy's board a press and release send a shot to the window. SetClick records a
 * shot and puts a wreck in place once a ship's last cell is hit. Ships and models share their
 * indexes.
 */
#include "minigames/battleships/BattleshipsBoard.h"

#include <utility>

#include "engine/physics/Physics.h"
#include "engine/render/Text.h"
#include "minigames/battleships/BattleshipsWindow.h"
#include "ui/input/SendMessageParams.h"
#include "ui/text/Trl.h"

COMPONENT(BattleshipsBoard,
          FIELDS(linePlayer, lineEnemy, shipModels, sunkModels, hitMarker, missMarker, mastBadPosColor, letters,
                 digits),
          MESSAGES(RequiresExtInput, DownExt, DragExt, UpExt, ClickExt));

namespace {

constexpr const char* russianAlphabet = "АБВГДЕЖЗИКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯ";
constexpr const char* ukrainianAlphabet = "АБВГДЕЖЗИІЙКЛМНОПРСТУФХЦЧШЩЬЮЯ";
constexpr BoardCell kNoCell{-1, -1};

// In the board's space.
constexpr float kCell = 1.0f / boardSize;
constexpr float kBorderOverhang = 0.0025f;
constexpr float kLineLift = 0.005f;
constexpr float kEditingLift = 0.05f;
/// A press that wanders less than this is still a tap.
constexpr float kTapSlack = kCell / 5;

/// Between cells, where the centre of cell (x, y) is (x, y), and the board's space.
Vec2 ToBoardSpace(Vec2 cell) { return Vec2(cell.x + 0.5f, -cell.y - 0.5f) * kCell + Vec2(-0.5f, 0.5f); }
// The inverse of ToBoardSpace, with y turned over. On a board of 10 cells the point (-0.45, 0.45)
// gives 0.05 * 10 - 0.5 = 0 both ways, the top left cell.
Vec2 ToCells(Vec2 point) { return Vec2(point.x + 0.5f, 0.5f - point.y) / kCell - 0.5f; }

BoardCell NearestCell(Vec2 cells) { return {FloorToInt(cells.x + 0.5f), FloorToInt(cells.y + 0.5f)}; }
Vec2 AnchorToMiddle(const BShipInfo& ship) { return Vec2(ship.Step()) * (float(ship.GetMastsCount() - 1) / 2); }
Vec2 Middle(const BShipInfo& ship) { return ToBoardSpace(Vec2(ship.anchor) + AnchorToMiddle(ship)); }
size_t IndexOf(BoardCell cell) { return size_t(cell.x + boardSize * cell.y); }

Object* ShowCopy(const Object& pattern, Vec2 at = {}, float lift = 0) {
  Object* copy = pattern.Clone(pattern.Parent());
  copy->SetLocalPosition(Vec3(at, pattern.LocalPosition().z - lift));
  copy->SetActive(true);
  return copy;
}

}  // namespace

void BattleshipsBoard::OnCreated() {
  const std::string language = Trl::GetLanguage();
  if (language != "RU" && language != "UA") return;
  for (int i = 0; Text * letter : letters) {
    letter->text = Str::Slice(language == "RU" ? russianAlphabet : ukrainianAlphabet, i++, 1);
  }
}

void BattleshipsBoard::Init(BattleshipsWindow* owner, bool playersOwn) {
  window = owner;
  isPlayerBoard = isEditMode = playersOwn;
  // SetShips makes models only on the player's board, so isPlayerBoard has to be set by now.
  if (playersOwn) SetShips(DefaultFleet());
  FillLines();
}

void BattleshipsBoard::FillLines() {
  const Object& pattern = isPlayerBoard ? *linePlayer : *lineEnemy;
  for (int i = 0; i <= boardSize; ++i) {
    const bool border = i == 0 || i == boardSize;
    const float offset = float(i) * kCell - 0.5f;
    const Vec3 scale = WithY(pattern.LocalScale(), border ? 1 + 2 * kBorderOverhang : 1);
    ShowCopy(pattern, {offset, 0}, border ? 2 * kLineLift : kLineLift)->SetLocalScale(scale);
    Object* across = ShowCopy(pattern, {0, offset}, border ? 2 * kLineLift : 0);
    across->SetLocalScale(scale);
    across->SetLocalEuler({0, 0, 90});
  }
  linePlayer->Destroy();
  lineEnemy->Destroy();
}

void BattleshipsBoard::ScaleLabels(float factor) {
  for (const auto* labels : {&letters, &digits}) {
    for (Text* label : *labels) label->object->SetLocalScale(Vec3(factor));
  }
}

// The fleet.

void BattleshipsBoard::SetShips(BattleshipsFleet fleet) {
  ships = std::move(fleet);
  models.resize(ships.size());
  if (isPlayerBoard) UpdateShipsPos();
}

void BattleshipsBoard::RandomizePositions() {
  constexpr int kMillisecondsPerHour = 3'600'000;
  // The remainder is below 3,600,000 and fits an int, which the full count of milliseconds would
  // not.
  Random::Seed(int(DateTime::Now().MillisecondsSinceYear1() % kMillisecondsPerHour));
  SetShips(RandomFleet());
}

bool BattleshipsBoard::AreSomeShipsOnBadPos() const {
  for (size_t ship = 0; ship < ships.size(); ++ship) {
    if (!IsValidShipPosition(ships, ship)) return true;
  }
  return false;
}

void BattleshipsBoard::FinishEditMode() {
  isEditMode = false;
  FinishEditing(kNoCell);
}

void BattleshipsBoard::UpdateShipsPos() {
  for (size_t ship = 0; ship < ships.size(); ++ship) {
    // A model once made stays with its index, so a new fleet has to list the same types in the
    // same order.
    if (!models[ship]) models[ship] = ShowCopy(*shipModels[size_t(ships[ship].type)]);
    UpdateShipPos(ship);
    UpdateShipBadPos(ship);
  }
}

void BattleshipsBoard::UpdateShipBadPos(size_t ship) {
  const bool badPos = !IsValidShipPosition(ships, ship);
  // The usual colour comes from the pattern, because the ship's own material may still be tinted.
  const Color usual = shipModels[size_t(ships[ship].type)]->Require<Renderer>().SharedMaterial()->GetColor();
  models[ship]->Require<Renderer>().OwnMaterial()->SetColor(badPos ? mastBadPosColor : usual);
}

void BattleshipsBoard::UpdateShipPos(size_t ship) {
  const float depth = shipModels.front()->LocalPosition().z - (editingShip == ship ? kEditingLift : 0);
  models[ship]->SetLocalPosition(Vec3(Middle(ships[ship]), depth));
  models[ship]->SetLocalEuler({0, 0, 90 * float(ships[ship].dir)});
}

std::optional<size_t> BattleshipsBoard::GetShipFromBoardCoords(BoardCell cell) const {
  for (size_t ship = 0; ship < ships.size(); ++ship) {
    if (ships[ship].IsPointInCoords(cell)) return ship;
  }
  return std::nullopt;
}

// Shots.

bool BattleshipsBoard::IsClick(BoardCell cell) const { return IsOnBoard(cell) && clicks[IndexOf(cell)]; }

bool BattleshipsBoard::SetClick(BoardCell cell) {
  if (!IsOnBoard(cell) || IsClick(cell)) return false;
  // The cell has to be marked before the test for sinking, which looks at the marked cells alone;
  // otherwise the last hit would not sink the ship.
  clicks.set(IndexOf(cell));
  const std::optional<size_t> ship = GetShipFromBoardCoords(cell);
  const bool sunk = ship && IsShipSunkByClicks(ships[*ship]);
  Object* marker = ShowCopy(ship ? *hitMarker : *missMarker, ToBoardSpace(cell));
  if (sunk) {
    marker->Send("EndAnim");
    Sink(*ship);
  }
  window->StartTask(window->PlayAudioSfx(ship.has_value(), sunk));
  return ship.has_value();
}

void BattleshipsBoard::Sink(size_t ship) {
  const eBShipType type = ships[ship].type;
  const Object& wreck = *sunkModels[size_t(type)];
  if (models[ship]) models[ship]->Destroy();
  models[ship] = ShowCopy(wreck);
  UpdateShipPos(ship);
  if (!isPlayerBoard) window->ShowEnemyShipSunk(type, wreck);
}

bool BattleshipsBoard::IsShipSunkByClicks(const BShipInfo& ship) const {
  return std::ranges::all_of(ship.GetBoardCoords(), [this](BoardCell cell) { return IsClick(cell); });
}

bool BattleshipsBoard::AreAllShipsSunk() const {
  // True for an empty fleet as well, so the answer means something only after SetShips.
  return std::ranges::all_of(ships, [this](const BShipInfo& ship) { return IsShipSunkByClicks(ship); });
}

// The pointer.

void BattleshipsBoard::RequiresExtInput(SendMessageParams& answer) const { answer.bret1 = true; }

BoardCell BattleshipsBoard::GetBoardCoordsFromWorldPosition(const RayHit& hit) const {
  const Vec2 point = object->ToLocal(hit.point);
  // The edge is left out because x = 0.5 on a board of 10 would give 10 - 0.5 = 9.5, which
  // NearestCell rounds up to 10, one past the last column.
  const bool inside = hit.object && std::abs(point.x) < 0.5f && std::abs(point.y) < 0.5f;
  return inside ? NearestCell(ToCells(point)) : kNoCell;
}

void BattleshipsBoard::DownExt(const RayHit& hit) {
  aiming = !isPlayerBoard && window->IsPlayerMove() && IsOnBoard(GetBoardCoordsFromWorldPosition(hit));
  if (!isEditMode) return;
  editingShip = GetShipFromBoardCoords(GetBoardCoordsFromWorldPosition(hit));
  wasEditDragging = false;
  pressPoint = object->ToLocal(hit.point);
  if (editingShip) editingShipOffset = pressPoint - Middle(ships[*editingShip]);
  UpdateShipsPos();
}

void BattleshipsBoard::DragExt(const RayHit& hit) {
  const Vec2 point = object->ToLocal(hit.point);
  if (!editingShip || (!wasEditDragging && Distance(point, pressPoint) < kTapSlack)) return;
  wasEditDragging = true;
  BShipInfo& ship = ships[*editingShip];
  // Taking off the offset keeps the ship from jumping under the pointer. That leaves her middle,
  // from which half her length leads back to the anchor: a middle at 4.5 with four masts and a
  // step of 1 gives 3.
  ship.anchor = NearestCell(ToCells(point - editingShipOffset) - AnchorToMiddle(ship));
  ship.ClampBoardPositionToBoard();
  UpdateShipsPos();
}

void BattleshipsBoard::UpExt(const RayHit& hit) {
  const BoardCell cell = GetBoardCoordsFromWorldPosition(hit);
  FinishEditing(cell);
  // The exchange stands first so that aiming is cleared even if the release is off the board.
  // ClickExt runs through here too, and a second call then finds nothing to do.
  if (std::exchange(aiming, false) && IsOnBoard(cell) && !IsClick(cell)) {
    window->StartTask(window->SetClickOnEnemyBoard(cell));
  }
}

void BattleshipsBoard::FinishEditing(BoardCell releasedOn) {
  const std::optional<size_t> ship = std::exchange(editingShip, std::nullopt);
  if (!ship) return;
  // A tap turns the ship only if it ends on her; FinishEditMode passes kNoCell and so puts her
  // down as she lies.
  if (!wasEditDragging && ships[*ship].IsPointInCoords(releasedOn)) ships[*ship].TurnAbout(releasedOn);
  UpdateShipsPos();
}
