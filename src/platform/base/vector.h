// Vectors of floats, in a left-handed space: x to the right, y up, z away from the viewer.
// `==` is exact; Approximately allows for rounding. `*` and `/` between vectors work axis by axis.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "platform/base/checked.h"
#include "platform/base/mathf.h"

namespace Engine {

// An absolute length, shared by Normalized and Approximately in all three vector types; it does
// not scale with the size of the values.
inline constexpr float kVectorTolerance = 1e-5f;

// A plain aggregate: it has no constructors, so {} is zero and {x, y} fills the axes in order.
// Declaring a constructor would break the brace forms used throughout.
struct Vector2 {
  float x = 0, y = 0;

  static constexpr Vector2 Zero() { return {}; }
  static constexpr Vector2 One() { return {1, 1}; }
  static constexpr Vector2 Right() { return {1, 0}; }
  static constexpr Vector2 Left() { return {-1, 0}; }
  static constexpr Vector2 Up() { return {0, 1}; }
  static constexpr Vector2 Down() { return {0, -1}; }

  // In degrees, 0 to 180.
  static float Angle(Vector2 from, Vector2 to);
  // Goes at most max_step along the straight line and stops exactly on target. A negative step
  // moves away from it.
  static Vector2 MoveTowards(Vector2 current, Vector2 target, float max_step);
  // Shortens a vector longer than max_length and keeps its direction; a shorter one comes back
  // unchanged.
  static Vector2 ClampMagnitude(Vector2 vector, float max_length);
  // Positive when the turn is anticlockwise.
  static float SignedAngle(Vector2 from, Vector2 to);
  // The z part of the 3D cross product: positive when b lies anticlockwise from a, zero when they
  // are parallel.
  static constexpr float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

  // Raises OutOfRangeError.
  constexpr float& operator[](int32_t axis) { return *At(std::array{&x, &y}, axis); }
  // The array is temporary but holds pointers to the members, which is why the form above can
  // return a reference that outlives it. This one returns a copy.
  constexpr float operator[](int32_t axis) const { return *At(std::array{&x, &y}, axis); }

  // Cheaper than Magnitude, as it takes no root; enough for comparing lengths, provided the other
  // side is squared too.
  constexpr float SqrMagnitude() const { return Dot(*this, *this); }
  float Magnitude() const { return Mathf::Sqrt(SqrMagnitude()); }
  // Zero for a vector too short to have a direction.
  Vector2 Normalized() const {
    const float length = Magnitude();
    // The test also keeps a zero vector from being divided by zero, which would give NaN.
    return length > kVectorTolerance ? *this / length : Zero();
  }

  static constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
  static float Distance(Vector2 a, Vector2 b) { return (a - b).Magnitude(); }
  static constexpr Vector2 Scale(Vector2 a, Vector2 b) { return a * b; }
  static constexpr Vector2 Min(Vector2 a, Vector2 b) { return {Mathf::Min(a.x, b.x), Mathf::Min(a.y, b.y)}; }
  static constexpr Vector2 Max(Vector2 a, Vector2 b) { return {Mathf::Max(a.x, b.x), Mathf::Max(a.y, b.y)}; }
  // Takes t as it is, so values outside 0 to 1 go past the ends: from 0 to 10, t = 1.5 gives 15.
  static constexpr Vector2 LerpUnclamped(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
  // Keeps t within 0 to 1, so the result stays between a and b.
  static constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return LerpUnclamped(a, b, Mathf::Clamp01(t)); }
  static constexpr bool Approximately(Vector2 a, Vector2 b) {
    // Compares the squared distance with the squared tolerance to avoid a root. Near 1000
    // neighbouring floats are about 6e-5 apart, so there it accepts little more than equal values.
    return (a - b).SqrMagnitude() < kVectorTolerance * kVectorTolerance;
  }

  std::string ToString(std::string_view format = "F2") const;

  // Compares the axes as floats: 0 equals -0, and a vector holding NaN is not equal even to
  // itself.
  constexpr bool operator==(const Vector2&) const = default;
  constexpr Vector2 operator-() const { return {-x, -y}; }
  constexpr Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
  constexpr Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
  constexpr Vector2 operator*(Vector2 b) const { return {x * b.x, y * b.y}; }
  // A zero axis in b gives infinity or NaN on that axis under IEEE arithmetic.
  constexpr Vector2 operator/(Vector2 b) const { return {x / b.x, y / b.y}; }
  constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
  constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
  // Allows the number on the left, as in 2 * v; division has no such form.
  friend constexpr Vector2 operator*(float s, Vector2 v) { return v * s; }
  constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
  // The assigning forms of * and / take a number only; to scale axis by axis, write a = a * b.
  constexpr Vector2& operator*=(float s) { return *this = *this * s; }
  constexpr Vector2& operator/=(float s) { return *this = *this / s; }
};

// Works as Vector2 does, with a third axis; the 2D versions of Angle, MoveTowards and
// ClampMagnitude are computed through this type.
struct Vector3 {
  float x = 0, y = 0, z = 0;

  static constexpr Vector3 Zero() { return {}; }
  static constexpr Vector3 One() { return {1, 1, 1}; }
  static constexpr Vector3 Right() { return {1, 0, 0}; }
  static constexpr Vector3 Left() { return {-1, 0, 0}; }
  static constexpr Vector3 Up() { return {0, 1, 0}; }
  static constexpr Vector3 Down() { return {0, -1, 0}; }
  // Forward is +z, away from the viewer.
  static constexpr Vector3 Forward() { return {0, 0, 1}; }
  static constexpr Vector3 Back() { return {0, 0, -1}; }

  // In degrees, 0 to 180.
  static float Angle(Vector3 from, Vector3 to);
  // A step at least as long as the distance returns target itself, so repeated calls do reach it
  // and can test with `==`.
  static Vector3 MoveTowards(Vector3 current, Vector3 target, float max_step);
  // Expects a max_length of zero or more.
  static Vector3 ClampMagnitude(Vector3 vector, float max_length);
  // The size is that of Angle; the sign is positive when the cross product of from and to points
  // to the same side as axis. Right to Up gives +90 about Forward and -90 about Back. The length
  // of axis does not matter.
  static float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);
  // The order matters: swapping a and b turns the result round. Right with Up gives {0, 0, 1 * 1 -
  // 0 * 0}, which is Forward. Parallel vectors give zero.
  static constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }

  // Drops z; ToVector3 is the way back, but z must then be given again.
  constexpr Vector2 XY() const { return {x, y}; }

  // Raises OutOfRangeError.
  constexpr float& operator[](int32_t axis) { return *At(std::array{&x, &y, &z}, axis); }
  constexpr float operator[](int32_t axis) const { return *At(std::array{&x, &y, &z}, axis); }

  constexpr float SqrMagnitude() const { return Dot(*this, *this); }
  float Magnitude() const { return Mathf::Sqrt(SqrMagnitude()); }
  // Zero for a vector too short to have a direction.
  Vector3 Normalized() const {
    const float length = Magnitude();
    // Any length up to the tolerance counts as none, so callers should be ready for a zero result
    // instead of a unit vector.
    return length > kVectorTolerance ? *this / length : Zero();
  }

  // Zero for perpendicular vectors, negative when they point more than 90 degrees apart.
  static constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  static float Distance(Vector3 a, Vector3 b) { return (a - b).Magnitude(); }
  static constexpr Vector3 Scale(Vector3 a, Vector3 b) { return a * b; }
  // Takes the smaller value on each axis, so the result may be neither a nor b: {1, 5, 0} and {2,
  // 3, 0} give {1, 3, 0}.
  static constexpr Vector3 Min(Vector3 a, Vector3 b) {
    return {Mathf::Min(a.x, b.x), Mathf::Min(a.y, b.y), Mathf::Min(a.z, b.z)};
  }
  static constexpr Vector3 Max(Vector3 a, Vector3 b) {
    return {Mathf::Max(a.x, b.x), Mathf::Max(a.y, b.y), Mathf::Max(a.z, b.z)};
  }
  // Computed from a, so t = 0 gives a, while t = 1 may miss b by a rounding error.
  static constexpr Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
  static constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) { return LerpUnclamped(a, b, Mathf::Clamp01(t)); }
  static constexpr bool Approximately(Vector3 a, Vector3 b) {
    // The limit is strict and covers the distance as a whole, not each axis by itself.
    return (a - b).SqrMagnitude() < kVectorTolerance * kVectorTolerance;
  }

  std::string ToString(std::string_view format = "F2") const;

  constexpr bool operator==(const Vector3&) const = default;
  constexpr Vector3 operator-() const { return {-x, -y, -z}; }
  constexpr Vector3 operator+(Vector3 b) const { return {x + b.x, y + b.y, z + b.z}; }
  constexpr Vector3 operator-(Vector3 b) const { return {x - b.x, y - b.y, z - b.z}; }
  constexpr Vector3 operator*(Vector3 b) const { return {x * b.x, y * b.y, z * b.z}; }
  constexpr Vector3 operator/(Vector3 b) const { return {x / b.x, y / b.y, z / b.z}; }
  constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
  constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
  friend constexpr Vector3 operator*(float s, Vector3 v) { return v * s; }
  // Built on the plain operator, so the arithmetic of an axis stands in one place.
  constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
  constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
  constexpr Vector3& operator*=(float s) { return *this = *this * s; }
  constexpr Vector3& operator/=(float s) { return *this = *this / s; }
};

// Four floats treated alike: w counts in the length, the dot product and the comparison just as x,
// y and z do.
struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;

  static constexpr Vector4 Zero() { return {}; }
  static constexpr Vector4 One() { return {1, 1, 1, 1}; }

  // Drops w without dividing by it.
  constexpr Vector3 XYZ() const { return {x, y, z}; }

  // Raises OutOfRangeError.
  constexpr float& operator[](int32_t axis) { return *At(std::array{&x, &y, &z, &w}, axis); }
  // The axes are numbered 0 to 3 in the order x, y, z, w.
  constexpr float operator[](int32_t axis) const { return *At(std::array{&x, &y, &z, &w}, axis); }

  constexpr float SqrMagnitude() const { return Dot(*this, *this); }
  float Magnitude() const { return Mathf::Sqrt(SqrMagnitude()); }
  // Zero for a vector too short to have a direction.
  Vector4 Normalized() const {
    const float length = Magnitude();
    // Divides by the length over all four axes, so w is scaled along with the others.
    return length > kVectorTolerance ? *this / length : Zero();
  }

  static constexpr float Dot(Vector4 a, Vector4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
  static float Distance(Vector4 a, Vector4 b) { return (a - b).Magnitude(); }
  static constexpr Vector4 Scale(Vector4 a, Vector4 b) { return a * b; }
  static constexpr Vector4 Min(Vector4 a, Vector4 b) {
    return {Mathf::Min(a.x, b.x), Mathf::Min(a.y, b.y), Mathf::Min(a.z, b.z), Mathf::Min(a.w, b.w)};
  }
  static constexpr Vector4 Max(Vector4 a, Vector4 b) {
    return {Mathf::Max(a.x, b.x), Mathf::Max(a.y, b.y), Mathf::Max(a.z, b.z), Mathf::Max(a.w, b.w)};
  }
  // With t = 0.25, an axis going from 2 to 6 gives 2 + 4 * 0.25 = 3.
  static constexpr Vector4 LerpUnclamped(Vector4 a, Vector4 b, float t) { return a + (b - a) * t; }
  static constexpr Vector4 Lerp(Vector4 a, Vector4 b, float t) { return LerpUnclamped(a, b, Mathf::Clamp01(t)); }
  static constexpr bool Approximately(Vector4 a, Vector4 b) {
    return (a - b).SqrMagnitude() < kVectorTolerance * kVectorTolerance;
  }

  std::string ToString(std::string_view format = "F2") const;

  constexpr bool operator==(const Vector4&) const = default;
  constexpr Vector4 operator-() const { return {-x, -y, -z, -w}; }
  constexpr Vector4 operator+(Vector4 b) const { return {x + b.x, y + b.y, z + b.z, w + b.w}; }
  constexpr Vector4 operator-(Vector4 b) const { return {x - b.x, y - b.y, z - b.z, w - b.w}; }
  constexpr Vector4 operator*(Vector4 b) const { return {x * b.x, y * b.y, z * b.z, w * b.w}; }
  constexpr Vector4 operator/(Vector4 b) const { return {x / b.x, y / b.y, z / b.z, w / b.w}; }
  constexpr Vector4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
  constexpr Vector4 operator/(float s) const { return {x / s, y / s, z / s, w / s}; }
  friend constexpr Vector4 operator*(float s, Vector4 v) { return v * s; }
  constexpr Vector4& operator+=(Vector4 b) { return *this = *this + b; }
  constexpr Vector4& operator-=(Vector4 b) { return *this = *this - b; }
  constexpr Vector4& operator*=(float s) { return *this = *this * s; }
  constexpr Vector4& operator/=(float s) { return *this = *this / s; }
};

// A free function because Vector3 is not yet declared where Vector2 is defined.
constexpr Vector3 ToVector3(Vector2 v, float z = 0) { return {v.x, v.y, z}; }

}  // namespace Engine
