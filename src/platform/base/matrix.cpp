/*
 * Hands projection, inverse and determinant to GLM, whose column-major mat4 has the layout of
 * Matrix4, so a bit cast converts either way.
 */
#include "platform/base/matrix.h"

#include <bit>
#include <cmath>

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/matrix.hpp>

namespace Engine {
namespace {

glm::mat4 ToGlm(const Matrix4& matrix) { return std::bit_cast<glm::mat4>(matrix); }
Matrix4 FromGlm(const glm::mat4& matrix) { return std::bit_cast<Matrix4>(matrix); }

}  // namespace

Matrix4 Matrix4::Ortho(float left, float right, float bottom, float top, float near, float far) {
  return FromGlm(glm::orthoLH_NO(left, right, bottom, top, near, far));
}

Matrix4 Matrix4::Inverse() const {
  Matrix4 solid = *this;
  // A scale of (2, 3, 0) leaves the z column empty; the cross product (0, 0, 6) over its length
  // puts (0, 0, 1) there.
  if (columns[2] == Vector4{}) {
    const Vector3 normal = Vector3::Cross(columns[0].XYZ(), columns[1].XYZ());
    solid.columns[2] = Vector4{normal.x, normal.y, normal.z, 0} / normal.Magnitude();
  }
  // Turns away a determinant that is zero, subnormal, infinite or NaN, which a normal of zero
  // length leads to.
  return FromGlm(std::isnormal(solid.Determinant()) ? glm::inverse(ToGlm(solid)) : glm::mat4(0));
}

float Matrix4::Determinant() const { return glm::determinant(ToGlm(*this)); }

}  // namespace Engine
