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

Matrix4 Matrix4::Perspective(float vertical_degrees, float aspect, float near, float far) {
  const float focal = 1 / std::tan(vertical_degrees * Mathf::kDeg2Rad / 2);
  const float depth = far - near;
  return {{{{focal / aspect, 0, 0, 0},
            {0, focal, 0, 0},
            {0, 0, (far + near) / depth, 1},
            {0, 0, -2 * far * near / depth, 0}}}};
}

Matrix4 Matrix4::Inverse() const {
  return FromGlm(std::isnormal(Determinant()) ? glm::inverse(ToGlm(*this)) : glm::mat4(0));
}

float Matrix4::Determinant() const { return glm::determinant(ToGlm(*this)); }

}  // namespace Engine
