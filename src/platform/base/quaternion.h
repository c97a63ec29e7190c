// A rotation. Angles are in degrees and turn clockwise as seen from the tip of their axis (the space is left-handed).
// Euler angles apply z first, then x, then y.
#pragma once

#include "platform/base/vector.h"

namespace Engine {

struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  static constexpr Quaternion Identity() { return {}; }
  static Quaternion Euler(Vector3 degrees);
  static Quaternion Euler(float x, float y, float z) { return Euler({x, y, z}); }
  // These three give the identity for a direction of length zero.
  static Quaternion AngleAxis(float degrees, Vector3 axis);
  static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up());
  static Quaternion FromToRotation(Vector3 from, Vector3 to);

  // All take the shorter way round.
  static Quaternion Slerp(Quaternion a, Quaternion b, float t) { return SlerpUnclamped(a, b, Mathf::Clamp01(t)); }
  static Quaternion SlerpUnclamped(Quaternion a, Quaternion b, float t);
  static Quaternion Lerp(Quaternion a, Quaternion b, float t);
  static float Angle(Quaternion a, Quaternion b);
  static constexpr float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

  // Each from 0 up to 360.
  Vector3 EulerAngles() const;
  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
  Quaternion Normalized() const;
  std::string ToString(std::string_view format = "F5") const;

  constexpr bool operator==(const Quaternion&) const = default;
  // Applies `b` first.
  constexpr Quaternion operator*(Quaternion b) const {
    return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z,
            w * b.z + z * b.w + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
  }
  constexpr Quaternion& operator*=(Quaternion b) { return *this = *this * b; }
  constexpr Vector3 operator*(Vector3 v) const {
    const Vector3 axis{x, y, z};
    const Vector3 twice_cross = Vector3::Cross(axis, v) * 2;
    return v + twice_cross * w + Vector3::Cross(axis, twice_cross);
  }
};

}  // namespace Engine
