// A 4 by 4 transform of column vectors, the identity at first. It lies in memory as OpenGL expects.
#pragma once

#include "platform/base/quaternion.h"
#include "platform/base/vector.h"

namespace Engine {

struct Matrix4 {
  std::array<Vector4, 4> columns = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};

  static constexpr Matrix4 Identity() { return {}; }
  // Scales, then rotates, then moves.
  static constexpr Matrix4 Trs(Vector3 position, Quaternion rotation, Vector3 scale) {
    const auto column = [](Vector3 v, float w) { return Vector4{v.x, v.y, v.z, w}; };
    return {{column(rotation * Vector3::Right() * scale.x, 0), column(rotation * Vector3::Up() * scale.y, 0),
             column(rotation * Vector3::Forward() * scale.z, 0), column(position, 1)}};
  }
  static constexpr Matrix4 Translate(Vector3 offset) { return Trs(offset, {}, Vector3::One()); }
  static constexpr Matrix4 Rotate(Quaternion rotation) { return Trs({}, rotation, Vector3::One()); }
  static constexpr Matrix4 Scale(Vector3 scale) { return Trs({}, {}, scale); }
  // A projection for a viewer who looks along +z: z = near goes to -1 and z = far to 1.
  static Matrix4 Ortho(float left, float right, float bottom, float top, float near, float far);

  // All zeros when there is none, as under a scale of zero. A z scale of zero alone, which does no harm in a 2D scene,
  // counts as one.
  Matrix4 Inverse() const;
  float Determinant() const;
  constexpr Vector3 Position() const { return columns[3].XYZ(); }
  const float* Data() const { return &columns[0].x; }

  // For affine transforms.
  constexpr Vector3 MultiplyPoint(Vector3 point) const { return MultiplyVector(point) + Position(); }
  constexpr Vector3 MultiplyVector(Vector3 v) const {
    return columns[0].XYZ() * v.x + columns[1].XYZ() * v.y + columns[2].XYZ() * v.z;
  }

  constexpr bool operator==(const Matrix4&) const = default;
  constexpr Vector4 operator*(Vector4 v) const {
    return columns[0] * v.x + columns[1] * v.y + columns[2] * v.z + columns[3] * v.w;
  }
  // Applies `b` first.
  constexpr Matrix4 operator*(const Matrix4& b) const {
    return {{*this * b.columns[0], *this * b.columns[1], *this * b.columns[2], *this * b.columns[3]}};
  }
};

}  // namespace Engine
