// The middle line of one layer of a candy cane: its path with rounded corners, up to where the tail indent hides it.
// A tail that retreats through a corner does not curl round the arc, but swings until it points straight on.
#pragma once

#include "animation/effects/candy_cane/candy_cane_shape.h"

namespace Match3::Effects::CandyCane {

struct CornerArcInfo {
  // Of the fraction `t` of the arc.
  float AngleAt(float t) const { return startAngle + sweep * t; }
  Vector3 PointAt(float t) const;
  Vector3 TangentAt(float t) const;
  float StartStation() const { return cornerStation - tangentLength; }
  float EndStation() const { return cornerStation + tangentLength; }

  Vector3 corner;
  Vector3 inDir;
  float tangentLength;  // From the corner to either end of the arc.
  float cornerStation;
  Vector3 center;
  Vector3 arcStart;
  float sign;  // 1 for a left turn, -1 for a right one.
  float startAngle;
  float sweep;
  float effectiveMorphDistance;  // How far past the corner the tail straightens.
  Vector3 innerMiterPoint;       // Where the ribbon's inner edge meets, all along the arc.
};

class Centerline {
 public:
  struct Sample {
    Vector3 point;
    float station;       // On the path that it stands for.
    float distance = 0;  // Along this line.
  };

  // `visible` is a station. Reuses the memory of the line before.
  void Build(const CandyCaneShape& shape, const ResolvedPath& path, float layer_width, float visible);

  std::span<const Sample> Samples() const { return samples_; }
  // Needs two samples or more.
  Vector3 TangentAt(size_t index) const;
  // The corners whose inner edge is pinned, in order: those still round, and none unless the ribbon's end is round.
  std::span<const CornerArcInfo> Corners() const { return corners_; }

 private:
  void Append(Vector3 point, float station);
  void AppendArc(const CornerArcInfo& arc, int32_t steps_per_quarter);
  void Trim(float station);
  void AppendStraightenedTail(const CandyCaneShape& shape, const CornerArcInfo& arc, float visible);

  std::vector<Sample> samples_;
  std::vector<CornerArcInfo> corners_;
};

}  // namespace Match3::Effects::CandyCane
