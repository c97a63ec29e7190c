/*
 * Holds the vector operations that need more than a line of arithmetic, and the text forms of
 * vectors, rectangles and bounds. The Vector2 versions mostly lift their arguments to z = 0 and
 * call the Vector3 ones, so a change there reaches both.
 */
#include "platform/base/vector.h"

#include <cmath>

#include "platform/base/format.h"
#include "platform/base/rect.h"
#include "platform/base/vector_int.h"

namespace Engine {
namespace {

std::string Tuple(std::initializer_list<float> values, std::string_view format) {
  std::string text;
  // The text is empty only before the first value, which picks the bracket over the comma.
  for (const float value : values) text += (text.empty() ? "(" : ", ") + ToText(value, format);
  return text + ")";
}

}  // namespace

float Vector2::Angle(Vector2 from, Vector2 to) { return Vector3::Angle(ToVector3(from), ToVector3(to)); }

// Right to Up has a cross of 1 * 1 - 0 * 0 = 1, so the result is +90. For opposite vectors the
// cross is zero and Mathf::Sign(0) decides.
float Vector2::SignedAngle(Vector2 from, Vector2 to) { return Angle(from, to) * Mathf::Sign(Cross(from, to)); }

Vector2 Vector2::MoveTowards(Vector2 current, Vector2 target, float max_step) {
  return Vector3::MoveTowards(ToVector3(current), ToVector3(target), max_step).XY();
}

Vector2 Vector2::ClampMagnitude(Vector2 vector, float max_length) {
  return Vector3::ClampMagnitude(ToVector3(vector), max_length).XY();
}

float Vector3::Angle(Vector3 from, Vector3 to) {
  // Without this test a dot product of minus zero could make atan2 answer 180 degrees.
  if (from == Zero() || to == Zero()) return 0;
  // Both arguments grow with the two lengths, so nothing needs normalizing, and unlike an arc
  // cosine this stays accurate for nearly parallel vectors.
  return std::atan2(Cross(from, to).Magnitude(), Dot(from, to)) * Mathf::kRad2Deg;
}

float Vector3::SignedAngle(Vector3 from, Vector3 to, Vector3 axis) {
  return Angle(from, to) * Mathf::Sign(Dot(axis, Cross(from, to)));
}

Vector3 Vector3::MoveTowards(Vector3 current, Vector3 target, float max_step) {
  const float distance = Distance(current, target);
  // Landing on target itself avoids overshoot and rounding; the zero test prevents a division by
  // zero when max_step is negative. From 0 towards 10 with a step of 3: 0 + 10 / 10 * 3 = 3.
  return distance == 0 || distance <= max_step ? target : current + (target - current) / distance * max_step;
}

Vector3 Vector3::ClampMagnitude(Vector3 vector, float max_length) {
  // Comparing squares saves the root for short vectors, and a zero vector never reaches the
  // division. {3, 4, 0} limited to 2.5 has 25 > 6.25 and becomes {1.5, 2, 0}. The limit must not
  // be negative, as squaring hides its sign.
  return vector.SqrMagnitude() > max_length * max_length ? vector / vector.Magnitude() * max_length : vector;
}

std::string Vector2::ToString(std::string_view format) const { return Tuple({x, y}, format); }
std::string Vector3::ToString(std::string_view format) const { return Tuple({x, y, z}, format); }
std::string Vector4::ToString(std::string_view format) const { return Tuple({x, y, z, w}, format); }
std::string Vector2Int::ToString() const { return Format("({0}, {1})", x, y); }
std::string Vector3Int::ToString() const { return Format("({0}, {1}, {2})", x, y, z); }

std::string Rect::ToString(std::string_view format) const {
  return Format("(x:{0}, y:{1}, width:{2}, height:{3})", ToText(x, format), ToText(y, format), ToText(width, format),
                ToText(height, format));
}

std::string Bounds::ToString(std::string_view format) const {
  return Format("Center: {0}, Extents: {1}", center.ToString(format), extents.ToString(format));
}

}  // namespace Engine
