/*
 * Implements the scalar, vector, rotation and box helpers on top of glm. Degenerate input mostly
 * gets a plain answer instead of NaN: Normalize returns zero for a vector without direction, and
 * the rotation builders test for that zero and fall back. Angles come in and go out as degrees and
 * are converted where glm or the standard library needs radians.
 */
#include "engine/core/Math.h"

#include <limits>

namespace {

constexpr float kShortestDirection = 1e-5f;

int Saturate(float whole) {
  if (std::isnan(whole)) return 0;
  // The largest int has no exact float, so the test is against 2^31, the first float above it.
  // Converting a float outside the range of int is undefined.
  if (whole >= 2147483648.0f) return std::numeric_limits<int>::max();
  if (whole <= -2147483648.0f) return std::numeric_limits<int>::min();
  return int(whole);
}

/// Rounding noise around zero must read back as 0, not as 359.99997.
float WrapDegrees(float radians) {
  const float degrees = radians * kRadToDeg;
  return std::abs(degrees) < 1e-4f ? 0 : Repeat(degrees, 360);
}

}  // namespace

// Under the default rounding mode 2.5 gives 2 and 3.5 gives 4.
int RoundToInt(float value) { return Saturate(std::nearbyint(value)); }
int TruncateToInt(float value) { return Saturate(std::trunc(value)); }
int FloorToInt(float value) { return Saturate(std::floor(value)); }
int CeilToInt(float value) { return Saturate(std::ceil(value)); }

float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
// Reversed bounds work too: from 10 to 0, the value 3 gives 0.7.
float InverseLerp(float a, float b, float value) { return a == b ? 0 : Clamp01((value - a) / (b - a)); }

float SmoothStep(float from, float to, float value) {
  const float t = InverseLerp(from, to, value);
  return t * t * (3 - 2 * t);
}

float MoveTowards(float from, float to, float maxStep) {
  // Lands exactly on the target once it is within reach: from 0 to 10 by 3 gives 3, and from 9
  // gives 10.
  return std::abs(to - from) <= maxStep ? to : from + Sign(to - from) * maxStep;
}

float Repeat(float value, float length) {
  const float wrapped = value - std::floor(value / length) * length;
  // -30 in 360 wraps to 330. A tiny negative value can round up to the full length, which must
  // become 0; NaN and a zero length end as 0 too.
  return wrapped >= 0 && wrapped < length ? wrapped : 0;
}

float DeltaAngle(float from, float to) {
  // From 350 to 10 is -340, wrapped to 20. From 10 to 350 is 340, returned as -20.
  const float turn = Repeat(to - from, 360);
  return turn > 180 ? turn - 360 : turn;
}

float Length(Vec2 v) { return std::sqrt(Dot(v, v)); }
float Length(Vec3 v) { return std::sqrt(Dot(v, v)); }
float LengthSquared(Vec2 v) { return Dot(v, v); }
float LengthSquared(Vec3 v) { return Dot(v, v); }
float Distance(Vec2 a, Vec2 b) { return Length(a - b); }
float Distance(Vec3 a, Vec3 b) { return Length(a - b); }
float DistanceSquared(Vec3 a, Vec3 b) { return LengthSquared(a - b); }
float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Vec3 Cross(Vec3 a, Vec3 b) { return glm::cross(a, b); }

Vec2 Normalize(Vec2 v) {
  const float length = Length(v);
  return length > kShortestDirection ? v / length : Vec2();
}

Vec3 Normalize(Vec3 v) {
  const float length = Length(v);
  return length > kShortestDirection ? v / length : kZero;
}

Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * Clamp01(t); }
Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * Clamp01(t); }
Vec4 Lerp(Vec4 a, Vec4 b, float t) { return a + (b - a) * Clamp01(t); }

Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep) {
  const float distance = Distance(from, to);
  // The test for zero distance keeps a negative step from dividing by zero when both points
  // coincide.
  return distance <= maxStep || distance == 0 ? to : from + (to - from) * (maxStep / distance);
}

// Both arguments scale with the lengths, so the vectors need not be normalized. Unlike an arc
// cosine this stays precise near 0 and 180, and a zero vector gives 0.
float AngleBetween(Vec3 a, Vec3 b) { return std::atan2(Length(Cross(a, b)), Dot(a, b)) * kRadToDeg; }
bool IsFinite(Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

Quat AngleAxis(float degrees, Vec3 axis) {
  const Vec3 unit = Normalize(axis);
  return unit == kZero ? kNoRotation : glm::angleAxis(degrees * kDegToRad, unit);
}

Quat Euler(float pitch, float yaw, float roll) {
  return glm::angleAxis(yaw * kDegToRad, kUp) * glm::angleAxis(pitch * kDegToRad, kRight) *
         glm::angleAxis(roll * kDegToRad, kForward);
}

Quat Euler(Vec3 pitchYawRoll) { return Euler(pitchYawRoll.x, pitchYawRoll.y, pitchYawRoll.z); }

Vec3 ToEuler(Quat rotation) {
  // The columns are the turned right, up and forward axes, from which the angles are read.
  const glm::mat3 axes = glm::mat3_cast(rotation);
  const Vec3 right = axes[0], up = axes[1], forward = axes[2];
  const float level = std::hypot(forward.x, forward.z);
  // `level` is never negative, so the pitch stays within 90 degrees of the horizon before
  // wrapping: looking 30 degrees up gives 330.
  const float pitch = WrapDegrees(std::atan2(-forward.y, level));
  // Looking straight up or down, yaw and roll are the same turn: call it yaw.
  if (level < 1e-4f) return {pitch, WrapDegrees(std::atan2(-right.z, right.x)), 0};
  return {pitch, WrapDegrees(std::atan2(forward.x, forward.z)), WrapDegrees(std::atan2(right.y, up.y))};
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  forward = Normalize(forward);
  if (forward == kZero) return kNoRotation;
  const Vec3 right = Normalize(Cross(up, forward));
  // With `up` along `forward` there is no sideways axis, so the roll is left to the shortest turn.
  if (right == kZero) return FromToRotation(kForward, forward);
  // The up axis is computed afresh, because the given one need not be at right angles to
  // `forward`.
  return glm::normalize(glm::quat_cast(glm::mat3(right, Cross(forward, right), forward)));
}

Quat FromToRotation(Vec3 from, Vec3 to) {
  from = Normalize(from);
  to = Normalize(to);
  Vec3 axis = Normalize(Cross(from, to));
  // Parallel and opposite directions have no cross product, yet a half turn needs an axis. Any
  // perpendicular one will do; the choice avoids crossing `from` with an axis close to it.
  if (axis == kZero) axis = Cross(from, std::abs(from.y) < 0.9f ? kUp : kRight);
  return AngleAxis(AngleBetween(from, to), axis);
}

// The conjugate is the inverse only for a quaternion of length 1.
Quat Inverse(Quat rotation) { return glm::conjugate(rotation); }

Quat Lerp(Quat a, Quat b, float t) {
  t = Clamp01(t);
  // A quaternion and its negative are the same rotation. Flipping the sign of b when the dot
  // product is negative takes the shorter way round.
  return glm::normalize(a * (1 - t) + b * (glm::dot(a, b) < 0 ? -t : t));
}

Mat4 Compose(Vec3 position, Quat rotation, Vec3 scale) {
  const glm::mat3 axes = glm::mat3_cast(rotation);
  return {Vec4(axes[0] * scale.x, 0), Vec4(axes[1] * scale.y, 0), Vec4(axes[2] * scale.z, 0), Vec4(position, 1)};
}

Vec3 TransformPoint(const Mat4& matrix, Vec3 point) { return Vec3(matrix * Vec4(point, 1)); }

Vec3 Ray::At(float distance) const { return origin + direction * distance; }

bool Rect::Contains(Vec2 point) const {
  // The far edges are excluded, so a point on the border of two adjoining rectangles belongs to
  // one of them.
  return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
}

Bounds Bounds::FromCenter(Vec3 center, Vec3 size) { return {center - size * 0.5f, center + size * 0.5f}; }
Vec3 Bounds::Center() const { return (min + max) * 0.5f; }
Vec3 Bounds::Size() const { return max - min; }
// A point is tested as a box without size, so points on the faces count as inside.
bool Bounds::Contains(Vec3 point) const { return Intersects({point, point}); }

bool Bounds::Intersects(const Bounds& other) const {
  return glm::all(glm::lessThanEqual(min, other.max)) && glm::all(glm::lessThanEqual(other.min, max));
}

void Bounds::Enclose(Vec3 point) { Enclose(Bounds{point, point}); }

void Bounds::Enclose(const Bounds& other) {
  // Only ever grows the box. One that starts as zero keeps the origin inside, so start from the
  // first point instead.
  min = glm::min(min, other.min);
  max = glm::max(max, other.max);
}

Bounds Bounds::Transformed(const Mat4& matrix) const {
  const Vec3 size = Size();
  // Each edge of the box adds its absolute extent along every world axis. A unit cube yawed by 45
  // degrees becomes about 1.414 wide and deep.
  const Vec3 spread =
      glm::abs(Vec3(matrix[0]) * size.x) + glm::abs(Vec3(matrix[1]) * size.y) + glm::abs(Vec3(matrix[2]) * size.z);
  return FromCenter(TransformPoint(matrix, Center()), spread);
}
