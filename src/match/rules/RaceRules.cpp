/*
 * Decides from positions whether a ship has passed a gate, and turns a racer's progress into one
 * number to sort by. The crossing tests use x and z only, and nothing here keeps state.
 */
#include "match/rules/RaceRules.h"

#include "net/session/MultiplayerPlayer.h"

namespace RaceRules {
namespace {

constexpr float kParallel = 0.0001f;

float Wedge(Vec3 a, Vec3 b) { return a.x * b.z - a.z * b.x; }

}  // namespace

Vec3 NearestPointOnSegment(Vec3 start, Vec3 end, Vec3 pnt) {
  const Vec3 along = Normalize(end - start);
  // The projection is clamped to the length, so a point beyond an end gives that end.
  return start + along * Clamp(Dot(pnt - start, along), 0, Distance(start, end));
}

bool SegmentsIntersecting(Vec3 s1, Vec3 e1, Vec3 s2, Vec3 e2) {
  const Vec3 r = e1 - s1, q = e2 - s2;
  const float den = Wedge(r, q);
  // Parallel lines have no single crossing, and the divisions below would blow up.
  if (std::abs(den) < kParallel) return false;
  const float t = Wedge(q, s1 - s2) / den;
  const float u = Wedge(r, s1 - s2) / den;
  return t > 0 && t < 1 && u > 0 && u < 1;
}

bool PassesGate(Vec3 a, Vec3 b, Vec3 from, Vec3 to) {
  // Looking a step further back catches the ship whose last step ended right on the line.
  const Vec3 step = to - from;
  // Sailing north with a at x = 1 and b at x = -1 gives 2 and counts. Sailing south gives -2.
  return SegmentsIntersecting(a, b, from - step, to) && Wedge(step, b - a) > 0;
}

int GetPlayerScorePrior(const MultiplayerPlayer& player) {
  if (player.racingFinishPlaceLocal > 0) return 100'000'000 - player.racingFinishPlaceLocal * 1'000'000;
  if (player.racingCheckpointIndex <= 0 && player.racingCheckpointLaps <= 0) return -1;
  // Laps outweigh gates, and gates outweigh places, as long as there are fewer than 100 gates. Two
  // laps, gate 3 and place 1 give 20309; a winner has 99,000,000.
  return player.racingCheckpointLaps * 10'000 + player.racingCheckpointIndex * 100 - player.racingCheckpointPlace + 10;
}

bool RenewsPickups(int racers, int othersPastTheLine) {
  return racers == 1 || othersPastTheLine == (racers <= 3 ? 1 : 2);
}

}  // namespace RaceRules
