// Plays battleships with the pointer, by the squares' names ("B7"), and with a look at the enemy's fleet.
#include "../Pilot.h"
#include "engine/render/Camera.h"
#include "minigames/battleships/BattleshipsBoard.h"
#include "ui/input/MUI_Input.h"

namespace {

BattleshipsBoard& Board(const std::string& name) {
  const Object* board = Scene::Find(name);
  if (!board) throw PilotFailure(name + " is not shown");
  return board->Require<BattleshipsBoard>();
}

// Letters give the column and numbers the row, both counted from 0 inside: "B7" becomes 1, 6. A
// missing number turns into row -1, which is refused as off the board.
BoardCell Square(Words& words) {
  const std::string name = words.Text();
  const BoardCell cell{name.at(0) - 'A', Str::ParseInt(name.substr(1)).value_or(0) - 1};
  if (!IsOnBoard(cell)) throw PilotFailure("there is no square " + name);
  return cell;
}

// The board is one unit wide around its object's origin, with rows running downwards. If boardSize
// is 10, B7 has its middle at 0.15, 0.65 from the top left, which is -0.35, -0.15 on the object.
// The result is in fractions of the screen, as the click and drag commands read them.
std::string Point(const BattleshipsBoard& board, BoardCell cell) {
  const Vec2 fromTopLeft = (Vec2(cell) + 0.5f) / float(boardSize);
  const Vec3 point =
      MUI_Input::pCamera->WorldToViewport(board.object->ToWorld({fromTopLeft.x - 0.5f, 0.5f - fromTopLeft.y, 0}));
  return fmt::format("{} {}", point.x, point.y);
}

void Arrange(Pilot& pilot, Words& words) {
  const BattleshipsBoard& board = Board("BoardPlayer");
  const std::string from = Point(board, Square(words));
  // The first square has been taken by now, so having no words left means a tap.
  pilot.Run(Words(words.AtEnd() ? "click " + from : fmt::format("drag {} {}", from, Point(board, Square(words)))));
}

/// The first square not yet shot at that holds a ship, or that does not.
BoardCell Choose(const BattleshipsBoard& board, bool ship) {
  // Goes row by row from the top left. With a boardSize of 10, index 13 is column 3 of row 1.
  for (int index = 0; index < boardSize * boardSize; ++index) {
    const BoardCell cell{index % boardSize, index / boardSize};
    const bool covered =
        std::ranges::any_of(board.Ships(), [cell](const BShipInfo& each) { return each.IsPointInCoords(cell); });
    if (covered == ship && !board.IsClick(cell)) return cell;
  }
  throw PilotFailure("no such square is left");
}

void Shoot(Pilot& pilot, Words& words) {
  const BattleshipsBoard& board = Board("BoardEnemy");
  const int hits = words.Take("miss") ? 0 : words.Int();
  // The square is chosen anew for each shot, because the click before it has changed which ones
  // are open. "miss" counts as 0 hits but still fires once, at water.
  for (int shot = 0; shot < std::max(hits, 1); ++shot)
    pilot.Run(Words("click " + Point(board, Choose(board, hits > 0))));
}

const bool kRegistered = Pilot::AddCommands({
    {"board-arrange SQUARE [SQUARE]", "taps a square of the player's battleships board, or drags to another", Arrange},
    {"board-shoot HITS|miss", "clicks so many squares of the enemy's ships, or one of open water", Shoot},
});

}  // namespace
