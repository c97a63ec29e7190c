/*
 * Turns angles, axes and directions into quaternions, blends them and reads angles back. AngleAxis
 * is the base of Euler, and LookRotation falls back on FromToRotation. Values pass to glm and back
 * through ToGlm and FromGlm, which reorder the parts because glm's constructor takes w first.
 */
#include "platform/base/quaternion.h"

#include <cmath>

#include <glm/gtc/quaternion.hpp>

namespace Engine {
namespace {

glm::quat ToGlm(Quaternion q) { return {q.w, q.x, q.y, q.z}; }
glm::vec3 ToGlm(Vector3 v) { return {v.x, v.y, v.z}; }
Quaternion FromGlm(glm::quat q) { return {q.x, q.y, q.z, q.w}; }

// Rounding can leave an angle a hair below zero, which must read as 0 and not as 360.
float WrappedDegrees(double radians) {
  const double degrees = glm::degrees(radians);
  // Adding 0.0 turns a negative zero into a plain one. The margin also keeps the rounded float
  // below 360: -90 gives 270, and -0.00005 gives 0.
  return static_cast<float>(degrees < -1e-4 ? degrees + 360 : std::fmax(degrees, 0.0) + 0.0);
}

}  // namespace

Quaternion Quaternion::Euler(Vector3 degrees) {
  return AngleAxis(degrees.y, Vector3::Up()) * AngleAxis(degrees.x, Vector3::Right()) *
         AngleAxis(degrees.z, Vector3::Forward());
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
  axis = axis.Normalized();
  if (degrees == 0 || axis == Vector3::Zero()) return {};
  // Half the angle goes in: 90 degrees about (0, 1, 0) gives y = w = 0.7071.
  const double half = glm::radians(static_cast<double>(degrees)) / 2;
  axis *= static_cast<float>(std::sin(half));
  return {axis.x, axis.y, axis.z, static_cast<float>(std::cos(half))};
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
  forward = forward.Normalized();
  const Vector3 right = Vector3::Cross(up, forward).Normalized();
  // With `up` along `forward`, or either of length zero, no sideways direction can be found.
  if (right == Vector3::Zero()) return FromToRotation(Vector3::Forward(), forward);
  return FromGlm(glm::quat_cast(glm::mat3(ToGlm(right), ToGlm(Vector3::Cross(forward, right)), ToGlm(forward))));
}

Quaternion Quaternion::FromToRotation(Vector3 from, Vector3 to) {
  from = from.Normalized();
  to = to.Normalized();
  if (from == Vector3::Zero() || to == Vector3::Zero()) return {};
  return FromGlm(glm::quat(ToGlm(from), ToGlm(to)));
}

Quaternion Quaternion::SlerpUnclamped(Quaternion a, Quaternion b, float t) {
  return FromGlm(glm::slerp(ToGlm(a), ToGlm(b), t)).Normalized();
}

Quaternion Quaternion::Lerp(Quaternion a, Quaternion b, float t) {
  t = Mathf::Clamp01(t);
  // q and -q are the same rotation, so a negative dot product flips `b` to the nearer one.
  return FromGlm(ToGlm(a) * (1 - t) + ToGlm(b) * (t * Mathf::Sign(Dot(a, b)))).Normalized();
}

float Quaternion::Angle(Quaternion a, Quaternion b) {
  const Quaternion turn = a.Inverse() * b;
  // atan2 stays accurate for small angles, where acos of w would not, and abs(w) keeps the result
  // within 0 to 180.
  return 2 * std::atan2(Vector3{turn.x, turn.y, turn.z}.Magnitude(), std::abs(turn.w)) * Mathf::kRad2Deg;
}

Vector3 Quaternion::EulerAngles() const {
  const glm::dmat3 m = glm::mat3_cast(glm::normalize(glm::dquat(w, x, y, z)));
  // The matrix is indexed column first, and these two entries are cos x times the sine and cosine
  // of z. The root is never negative, so Euler(100, 0, 0) reads back as (80, 180, 180).
  const double cos_x = std::hypot(m[0][1], m[1][1]);
  const float about_x = WrappedDegrees(std::atan2(-m[2][1], cos_x));
  // Looking straight up or down, y and z turn about the same axis: y takes it all.
  if (cos_x < 1e-5) return {about_x, WrappedDegrees(std::atan2(-m[0][2], m[0][0])), 0};
  return {about_x, WrappedDegrees(std::atan2(m[2][0], m[2][2])), WrappedDegrees(std::atan2(m[0][1], m[1][1]))};
}

Quaternion Quaternion::Normalized() const { return FromGlm(glm::normalize(ToGlm(*this))); }

std::string Quaternion::ToString(std::string_view format) const { return Vector4{x, y, z, w}.ToString(format); }

}  // namespace Engine
