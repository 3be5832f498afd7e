/*
 * Works out where ships lie, finds places for them and turns a fleet into text and back. A ship is
 * kept only as type, anchor and direction; GetBoardCoords derives her cells, and the tests for
 * touching or holding a cell go through it. DefaultFleet fixes the number and order of the types,
 * on which RandomFleet and ReadShipsFromString rely, since the text holds no types.
 */
#include "minigames/battleships/BattleshipsFleet.h"

namespace {

constexpr int kLastCell = boardSize - 1;
constexpr int kDirections = 4;
constexpr int kRandomTries = 8;

// Changes the ship: she is pulled onto the board first, so only touching another ship can refuse
// her.
bool FitsAmong(const BattleshipsFleet& placed, BShipInfo& ship) {
  ship.ClampBoardPositionToBoard();
  return std::ranges::none_of(placed, [&ship](const BShipInfo& other) { return ship.Touches(other); });
}

/// Tries a few places by lot, then goes through the board from the last of them.
bool FindPlace(const BattleshipsFleet& placed, BShipInfo& ship) {
  for (int attempt = 0; attempt < kRandomTries; ++attempt) {
    ship.anchor.x = Random::Range(0, boardSize);
    ship.anchor.y = Random::Range(0, boardSize);
    ship.dir = eBShipDir(Random::Range(0, kDirections));
    if (FitsAmong(placed, ship)) return true;
  }
  for (int step = 0; step < boardSize * boardSize; ++step) {
    if (++ship.anchor.x == boardSize) ship.anchor = {0, (ship.anchor.y + 1) % boardSize};
    for (int dir = 0; dir < kDirections; ++dir) {
      ship.dir = eBShipDir(dir);
      if (FitsAmong(placed, ship)) return true;
    }
  }
  return false;
}

}  // namespace

bool IsOnBoard(BoardCell cell) { return cell == glm::clamp(cell, 0, kLastCell); }

BoardCell BShipInfo::Step() const {
  // Indexed by eBShipDir, so the steps must keep the order of the enum.
  constexpr BoardCell kSteps[] = {{0, -1}, {-1, 0}, {0, 1}, {1, 0}};
  return kSteps[int(dir)];
}

std::vector<BoardCell> BShipInfo::GetBoardCoords() const {
  std::vector<BoardCell> cells;
  for (int mast = 0; mast < GetMastsCount(); ++mast) cells.push_back(anchor + Step() * mast);
  return cells;
}

bool BShipInfo::IsPointInCoords(BoardCell cell) const { return std::ranges::count(GetBoardCoords(), cell) > 0; }

bool BShipInfo::Touches(const BShipInfo& other) const {
  for (const BoardCell& own : GetBoardCoords()) {
    for (const BoardCell& theirs : other.GetBoardCoords()) {
      if (std::abs(own.x - theirs.x) <= 1 && std::abs(own.y - theirs.y) <= 1) return true;
    }
  }
  return false;
}

void BShipInfo::ClampBoardPositionToBoard() {
  // A ship of four masts running right has a reach of {3, 0}, which holds her anchor to columns 0
  // to 6; running up it is {0, -3}, which leaves rows 3 to 9.
  const BoardCell reach = Step() * (GetMastsCount() - 1);
  anchor = glm::clamp(anchor, glm::max(-reach, 0), kLastCell - glm::max(reach, 0));
}

void BShipInfo::TurnAbout(BoardCell pivot) {
  // The pivot lies in the ship's line, so one of the two terms is zero. With the anchor at {2, 2},
  // running down, and the pivot at {2, 4}, the distance is 2; she then runs left from {4, 4}, and
  // the pivot is still her third cell.
  const int cellsToPivot = std::abs(pivot.x - anchor.x) + std::abs(pivot.y - anchor.y);
  dir = eBShipDir((int(dir) + kDirections - 1) % kDirections);
  anchor = pivot - Step() * cellsToPivot;
  ClampBoardPositionToBoard();
}

BattleshipsFleet DefaultFleet() {
  using enum eBShipType;
  return {{mast4, {0, 0}}, {mast3, {2, 0}}, {mast3, {2, 4}}, {mast2, {4, 0}}, {mast2, {4, 3}},
          {mast2, {4, 6}}, {mast1, {6, 0}}, {mast1, {6, 2}}, {mast1, {6, 4}}, {mast1, {6, 6}}};
}

BattleshipsFleet RandomFleet() {
  const BattleshipsFleet wanted = DefaultFleet();
  BattleshipsFleet placed;
  while (placed.size() < wanted.size()) {
    BShipInfo ship = wanted[placed.size()];
    // A ship without a place discards the whole fleet, and the loop starts again with the longest.
    FindPlace(placed, ship) ? placed.push_back(ship) : placed.clear();
  }
  return placed;
}

bool IsValidShipPosition(const BattleshipsFleet& fleet, size_t ship) {
  const BShipInfo& own = fleet[ship];
  // Ships are told apart by address, because a ship always touches herself.
  return std::ranges::none_of(fleet, [&own](const BShipInfo& other) { return &other != &own && own.Touches(other); });
}

std::string GetShipsAsString(const BattleshipsFleet& fleet) {
  std::vector<std::string> ships;
  for (const BShipInfo& ship : fleet)
    ships.push_back(fmt::format("{};{};{}", ship.anchor.x, ship.anchor.y, int(ship.dir)));
  return Str::Join(ships, ";");
}

BattleshipsFleet ReadShipsFromString(std::string_view text) {
  FieldReader fields(text, ';');
  BattleshipsFleet fleet = DefaultFleet();
  for (BShipInfo& ship : fleet) {
    ship.anchor.x = fields.Int(0, kLastCell);
    ship.anchor.y = fields.Int(0, kLastCell);
    ship.dir = fields.EnumUpTo(eBShipDir::right);
    // Her cells form a straight line, so with the anchor on the board only the far end needs a
    // look.
    if (!IsOnBoard(ship.GetBoardCoords().back())) fields.Fail();
  }
  return fields.Ok() && fields.AtEnd() ? fleet : DefaultFleet();
}

std::string Scramble(std::string_view text, std::string_view key) {
  // The digits and ";" lie among the sixteen characters from "0" to "?", which are only swapped with each other.
  constexpr int kLowBits = 0x0F;
  std::string scrambled(text);
  for (size_t i = 0; i < scrambled.size() && !key.empty(); ++i) {
    // Only the low four bits change, so "5" with a key character "A" becomes "4", still within the
    // range, and the second pass turns it back into "5".
    if (text[i] >= '0' && text[i] <= '?') scrambled[i] = char(text[i] ^ (key[i % key.size()] & kLowBits));
  }
  return scrambled;
}
