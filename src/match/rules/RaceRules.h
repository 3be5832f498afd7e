#pragma once

#include "engine/Engine.h"

struct MultiplayerPlayer;

/// The geometry of a race's gates, seen from above, and the order of its field.
namespace RaceRules {

Vec3 NearestPointOnSegment(Vec3 start, Vec3 end, Vec3 pnt);
/// Touching an end does not count.
bool SegmentsIntersecting(Vec3 s1, Vec3 e1, Vec3 s2, Vec3 e2);
/// The right way through has `a` to starboard.
bool PassesGate(Vec3 a, Vec3 b, Vec3 from, Vec3 to);

/// The higher, the further ahead; -1 before his first gate.
int GetPlayerScorePrior(const MultiplayerPlayer& player);
/// The pickups come back as the middle of the field completes a lap.
bool RenewsPickups(int racers, int othersPastTheLine);

}  // namespace RaceRules
