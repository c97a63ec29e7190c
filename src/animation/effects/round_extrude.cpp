#include "animation/effects/round_extrude.h"

#include <cmath>

namespace Match3 {
namespace {

using namespace Engine;
using Points = std::vector<Vector2>;

constexpr float DEGREE_STEP = 2;
constexpr float PRECISION = 3;  // The gap between two pieces, and the spacing along the top.
constexpr float RADIUS = 100;   // Of the inner outline.
// How far each outline lies outside the inner one.
constexpr float DT0 = 0, DT1 = 22.5f, DT2 = 45;

// The sum is rounded on the way, so it may miss the end: a count of 8 gives 9 points, and one of 10 gives 10.
void GenPointsByLine(Vector2 start, Vector2 end, float count, Points& points) {
  const float step = count > 0 ? 1 / count : Mathf::kInfinity;
  for (float t = 0; t <= 1; t += step) points.push_back(Vector2::Lerp(start, end, t));
}

// A quarter turn clockwise, with both its ends.
void GenPointsByArc(Vector2 origin, float radius, float start_degrees, Points& points) {
  for (float turned = 0; turned <= 90; turned += DEGREE_STEP) {
    const float angle = (start_degrees - turned) * Mathf::kDeg2Rad;
    points.push_back(origin + Vector2{std::cos(angle), std::sin(angle)} * radius);
  }
}

// The whole arch hangs one inner radius lower than the rectangle.
Points Outline(Vector2 corner, Vector2 size, float offset) {
  constexpr float kOuterRadius = RADIUS + DT2, kInset = kOuterRadius + PRECISION;
  const float radius = RADIUS + offset, foot = corner.y - RADIUS, shoulder = foot + size.y - kOuterRadius;
  const float left = corner.x + kOuterRadius, right = corner.x + size.x - kOuterRadius;
  const float leg_steps = std::floor((size.y - kInset) / RADIUS);
  const float top_steps = std::floor((size.x - 2 * kInset) / PRECISION);

  Points points;
  GenPointsByLine({left - radius, foot}, {left - radius, shoulder - PRECISION}, leg_steps, points);
  GenPointsByArc({left, shoulder}, radius, 180, points);
  GenPointsByLine({left + PRECISION, shoulder + radius}, {right - PRECISION, shoulder + radius}, top_steps, points);
  GenPointsByArc({right, shoulder}, radius, 90, points);
  GenPointsByLine({right + radius, shoulder - PRECISION}, {right + radius, foot}, leg_steps, points);
  return points;
}

}  // namespace

void RoundExtrude::ModifyMesh(MeshBuilder& mesh) {
  const Vector2Int size = Vector2Int::FloorToInt(Box().Size());
  if (size.x < 2 * MIN_LEN || size.y < MIN_LEN || size.x > kLargestSide || size.y > kLargestSide) return;
  if (Change(_lastSize, size)) Build(Box().Rect().Min(), size.ToFloat(), Color32::From(TargetGraphic()->Color()));
  mesh = arch_;
}

void RoundExtrude::Build(Vector2 corner, Vector2 size, Color32 color) {
  const Points outlines[] = {Outline(corner, size, DT0), Outline(corner, size, DT1), Outline(corner, size, DT2)};
  const auto count = static_cast<int32_t>(outlines[0].size());
  arch_.Clear();
  for (int32_t i = 0; i < count; ++i) {
    const float along = (i + 1.0f) / (count + 1);
    for (const int32_t number : {2, 1, 0}) {
      const Vector2 point = outlines[number][i];
      arch_.AddVertex(
          {ToVector3(point), color, {}, {}, {along, number / 2.0f}, {point.x, point.y, static_cast<float>(number)}});
    }
  }
  for (int32_t first = 0; first < 3 * (count - 1); first += 3) {
    for (const int32_t outer : {first, first + 1}) {
      arch_.AddTriangle(outer, outer + 1, outer + 3);
      arch_.AddTriangle(outer + 1, outer + 3, outer + 4);
    }
  }
}

}  // namespace Match3
