/*
 * Moves the sailor over the cells of the puzzle, which decides how far he can go for both the
 * arrows and the walk. `posM` jumps to the goal as soon as a walk begins, while the figure follows
 * frame by frame. In between, `move` is set: a new direction is only noted, and further walks and
 * digging are refused.
 */
#include "world/treasure/IslandSailor.h"

#include "world/treasure/TreasureIsland.h"

COMPONENT(IslandSailor, FIELDS(arrowPrefab, character), MESSAGES(Move, Dig, Restart, UpdateDir));

namespace {

constexpr int kArrows = 16;
constexpr float kArrowLift = 0.5f;  ///< Metres.
constexpr float walkSpeed = 1.3f;   ///< Cells a second.
constexpr float kTurnRate = 360;    ///< Degrees a second, when he stands square to the way.

const TreasurePuzzle& Puzzle() { return TreasureIsland::instance->Puzzle(); }

}  // namespace

void IslandSailor::OnCreated() {
  for (int i = 0; i < kArrows; ++i) arrows.push_back(arrowPrefab->Clone(kZero));
}

// Not in OnCreated, because that is where TreasureIsland makes the puzzle that this reads.
void IslandSailor::Start() {
  Restart();
  UpdateArrows();
}

// The dot product is the sine of the angle still to turn. Its sign picks the side to turn to, and
// the turn slows as he lines up: at 30 degrees off it runs at 180 degrees a second.
void IslandSailor::Update() { object->Rotate(0, Dot(object->Right(), dir) * Time::Delta() * kTurnRate, 0); }

void IslandSailor::UpdateDir(Vec3 d) {
  nextDir = d;
  if (move || d == dir) return;
  dir = d;
  UpdateArrows();
}

void IslandSailor::UpdateArrows() const {
  ClearArrows();
  // The pool of arrows caps what is shown, not how far he walks.
  const int cells = std::min(Puzzle().MoveTime(posM, Step()), kArrows);
  for (int i = 0; i < cells; ++i) {
    Object& arrow = *arrows[size_t(i)];
    arrow.SetPosition(TreasureIsland::OnGround(Puzzle().Map2World(posM + Step() * (i + 1))) + kUp * kArrowLift);
    arrow.SetRotation(LookRotation(dir));
    arrow.SetActive(true);
  }
}

void IslandSailor::ClearArrows() const {
  for (Object* arrow : arrows) arrow->SetActive(false);
}

Task IslandSailor::Move() {
  if (move) co_return;
  ClearArrows();
  const int cells = Puzzle().MoveTime(posM, Step());
  if (cells == 0) co_return;

  posM += Step() * cells;
  move = true;
  object->SetRotation(LookRotation(dir));
  character->Send("Walk");
  // A Restart on the way changes `posM`, so the goal no longer matches and the walk ends.
  // StandOnCell then puts him on whatever cell `posM` names.
  for (const Vec3 goal = Puzzle().Map2World(posM); goal == Puzzle().Map2World(posM);) {
    const Vec3 next =
        MoveTowards(WithY(object->Position(), 0), goal, walkSpeed * TreasurePuzzle::scale * Time::Delta());
    if (next == goal) break;
    object->SetPosition(TreasureIsland::OnGround(next));
    co_await NextFrame();
  }
  StandOnCell();
  character->Send("Stop");
  move = false;
  // Catches up with a direction noted on the way. `move` must be cleared first, or UpdateDir would
  // merely note it again.
  UpdateDir(nextDir);
}

void IslandSailor::Dig() {
  if (move) return;
  ClearArrows();
  TreasureIsland::instance->Dig(posM);
}

void IslandSailor::Restart() {
  ClearArrows();
  posM = Puzzle().start;
  StandOnCell();
}

void IslandSailor::StandOnCell() { object->SetPosition(TreasureIsland::OnGround(Puzzle().Map2World(posM))); }
