// Vectors, rotations and the scalar helpers of all game arithmetic.
//
// The world is left-handed: +x right, +y up, +z forward. Angles are degrees. Yaw turns clockwise
// from +z seen from above, and a positive pitch looks down.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// All of these start as zero, or as the identity.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;
using Color = glm::vec4;  ///< Red, green, blue and alpha, nominally 0 to 1.

inline constexpr float kPi = 3.14159265f;
inline constexpr float kDegToRad = kPi / 180;
inline constexpr float kRadToDeg = 180 / kPi;
inline constexpr Vec3 kZero{0, 0, 0};
inline constexpr Vec3 kOne{1, 1, 1};
inline constexpr Vec3 kRight{1, 0, 0};
inline constexpr Vec3 kUp{0, 1, 0};
inline constexpr Vec3 kForward{0, 0, 1};
inline constexpr Quat kNoRotation{1, 0, 0, 0};
inline constexpr Color kWhite{1, 1, 1, 1};
inline constexpr Color kBlack{0, 0, 0, 1};
inline constexpr Color kClear{0, 0, 0, 0};

// Scalars.

/// With reversed bounds the lower test wins.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> low, std::type_identity_t<T> high) {
  return value < low ? low : value > high ? high : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0, 1); }
constexpr float Square(float value) { return value * value; }
/// 1 for zero.
constexpr float Sign(float value) { return value < 0 ? -1.0f : 1.0f; }
/// Halves go to the even neighbour. Like the three below it saturates, and gives 0 for NaN.
int RoundToInt(float value);
int TruncateToInt(float value);
int FloorToInt(float value);
int CeilToInt(float value);
/// Every Lerp clamps `t` to 0..1.
float Lerp(float a, float b, float t);
float InverseLerp(float a, float b, float value);
/// 0 at `from`, 1 at `to`, and an S-curve between.
float SmoothStep(float from, float to, float value);
float MoveTowards(float from, float to, float maxStep);
/// Wraps into [0, length).
float Repeat(float value, float length);
constexpr int Modulo(int value, int length) { return (value % length + length) % length; }
/// The shortest turn from one heading to another, in (-180, 180].
float DeltaAngle(float from, float to);

// Vectors.

float Length(Vec2 v);
float Length(Vec3 v);
float LengthSquared(Vec2 v);
float LengthSquared(Vec3 v);
float Distance(Vec2 a, Vec2 b);
float Distance(Vec3 a, Vec3 b);
float DistanceSquared(Vec3 a, Vec3 b);
float Dot(Vec2 a, Vec2 b);
float Dot(Vec3 a, Vec3 b);
Vec3 Cross(Vec3 a, Vec3 b);
/// A vector too short to have a direction gives zero.
Vec2 Normalize(Vec2 v);
Vec3 Normalize(Vec3 v);
Vec2 Lerp(Vec2 a, Vec2 b, float t);
Vec3 Lerp(Vec3 a, Vec3 b, float t);
Vec4 Lerp(Vec4 a, Vec4 b, float t);
Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep);
/// Unsigned, 0 to 180.
float AngleBetween(Vec3 a, Vec3 b);
bool IsFinite(Vec3 v);
constexpr Vec3 WithX(Vec3 v, float x) { return {x, v.y, v.z}; }
constexpr Vec3 WithY(Vec3 v, float y) { return {v.x, y, v.z}; }
constexpr Vec3 WithZ(Vec3 v, float z) { return {v.x, v.y, z}; }

// Rotations. `rotation * vector` turns a vector; `a * b` applies b first.

/// Roll, then pitch, then yaw.
Quat Euler(float pitch, float yaw, float roll);
Quat Euler(Vec3 pitchYawRoll);
/// Pitch, yaw and roll, each in [0, 360).
Vec3 ToEuler(Quat rotation);
Quat AngleAxis(float degrees, Vec3 axis);
Quat LookRotation(Vec3 forward, Vec3 up = kUp);
Quat FromToRotation(Vec3 from, Vec3 to);
Quat Inverse(Quat rotation);
Quat Lerp(Quat a, Quat b, float t);
/// Scales, then rotates, then translates.
Mat4 Compose(Vec3 position, Quat rotation = kNoRotation, Vec3 scale = kOne);
Vec3 TransformPoint(const Mat4& matrix, Vec3 point);

// Colours.

constexpr Color Rgb(float r, float g, float b, float a = 1) { return {r, g, b, a}; }
/// From 0xRRGGBB.
constexpr Color Hex(uint32_t rgb, float a = 1) {
  return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, a};
}
constexpr Color WithAlpha(Color c, float a) { return {c.r, c.g, c.b, a}; }

// Shapes.

struct Ray {
  Vec3 origin;
  Vec3 direction = kForward;  ///< Of length 1.

  Vec3 At(float distance) const;
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  bool Contains(Vec2 point) const;
};

/// An axis-aligned box.
struct Bounds {
  Vec3 min, max;

  static Bounds FromCenter(Vec3 center, Vec3 size);
  Vec3 Center() const;
  Vec3 Size() const;
  bool Contains(Vec3 point) const;
  bool Intersects(const Bounds& other) const;
  void Enclose(Vec3 point);
  void Enclose(const Bounds& other);
  /// The smallest axis-aligned box around this one once it is transformed.
  Bounds Transformed(const Mat4& matrix) const;
};
