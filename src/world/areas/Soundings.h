// What the areas share in looking for open water and for the shore.
#pragma once

#include "engine/Engine.h"
#include "engine/physics/Physics.h"

namespace Soundings {

/// The first thing of the world, as opposed to the screen or the sky, that lies under a point.
std::optional<RayHit> Below(Vec3 point, float reach);
/// Whether nothing stands or lies within `clearance` of a spot, above the water or under it.
bool IsOpenWater(Vec3 spot, float clearance);
/// Whether a keel of that draught would touch land or a reef there.
bool IsShoal(Vec3 spot, float draught);
/// Whether a ship can sail straight from one spot to the other.
bool IsOpenWay(Vec3 from, Vec3 to);
/// Where to set a ship afloat: the spot nearest to the wanted one with room for her and, if possible, an open way to
/// `meet`, from which she keeps that far off.
Vec3 BerthNear(Vec3 wanted, Vec3 meet, float keepOff = 0);
/// How far a keel of that width, with so much room on either side, gets before it strikes a reef, whose peaks soundings
/// may miss.
float ReefAhead(Vec3 from, Vec3 way, float width, float room, float draught, float reach);
/// Where a sphere that floats from one point towards another first touches something.
std::optional<Vec3> Landfall(Vec3 from, Vec3 toward, float radius, float reach);

/// A level direction between +x and +z. Two draws.
Vec3 DrawQuadrantDirection();
/// One draw.
float DrawSign();

/// An island is the same on every visit; what happens around it must not be.
void ReseedFromClock();
/// Waits until a new area's colliders are all in place.
Task LetAreaSettle();

}  // namespace Soundings
