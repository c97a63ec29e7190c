/*
 * Turns cell or point coordinates into the centreline of a ribbon and measures it.
 * BuildScaledLocalPath scales the points and, for a path of cells, moves both ends using the two
 * extension methods; RebuildStations must then run before stations or length are read.
 */
#include "animation/effects/candy_cane/candy_cane_shape.h"

namespace Match3::Effects::CandyCane {

using Engine::Mathf::Max;

// A round cap already reaches half a width further. With a cell of 1.42 and a width of 0.8, a flat
// end needs 0.71 and a round one 0.71 - 0.4 = 0.31.
float CandyCaneShape::CalculateEndpointFillExtension(bool round) const {
  const float half_cell = Max(pathUnitScale, kTolerance) / 2;
  return round ? Max(half_cell - width / 2, 0) : half_cell;
}

// It can be negative: 0.31 with an edge offset of 0.5 gives -0.19, short of the cell's middle.
float CandyCaneShape::CalculateTailCenterOffset() const {
  return CalculateEndpointFillExtension(RoundEnd()) - (RoundEnd() ? Max(tailBoardEdgeOffset, 0) : 0);
}

void CandyCaneShape::BuildScaledLocalPath(std::span<const Vector3> source, std::optional<Vector3> start_direction,
                                          std::vector<Vector3>& target) const {
  const float scale = Max(pathUnitScale, kTolerance);
  if (!pathPointsAreCellCenters) {
    for (const Vector3 point : source) target.push_back(point * scale);
    return;
  }
  if (source.size() < (start_direction ? 1 : 2)) return;

  const Vector3 head = source.front() * scale, last = source.back() * scale;
  // A given direction is used as it stands, so it must have length 1.
  const Vector3 outward = start_direction ? *start_direction : Normalize2D(head - source[1] * scale);
  target.push_back(head + outward * CalculateEndpointFillExtension(RoundStart()));
  for (const Vector3 cell : source) target.push_back(cell * scale);

  // The tail may be pulled back, though never past the cell before.
  const Vector3 before = source.size() > 1 ? source[source.size() - 2] * scale : last + outward * scale;
  const float extension = Max(CalculateTailCenterOffset(), -Max(Distance2D(before, last) - kTolerance, 0));
  // Without this the line would run to the last centre and double back to the tail.
  if (extension < -kTolerance) target.pop_back();
  const Vector3 tail = last + (source.size() > 1 ? Normalize2D(last - before) : -outward) * extension;
  if (Distance2D(target.back(), tail) > kTolerance) target.push_back(tail);
}

void ResolvedPath::RebuildStations() {
  stations.clear();
  for (size_t i = 0; i < points.size(); ++i) {
    stations.push_back(i == 0 ? 0 : stations.back() + Distance2D(points[i - 1], points[i]));
  }
  // Never zero, even when all points coincide.
  length = IsDrawable() ? Max(stations.back(), 0.01f) : 1;
}

Vector3 ResolvedPath::StartTangent() const {
  for (const Vector3 point : points) {
    if (Distance2D(point, points.front()) > kTolerance) return Normalize2D(point - points.front());
  }
  return Vector3::Right();
}

}  // namespace Match3::Effects::CandyCane
