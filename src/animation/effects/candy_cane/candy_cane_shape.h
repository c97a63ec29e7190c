// The settings that give a candy cane its outline, and the path that it follows. All is in the local space of the
// ribbon's object, in the x/y plane: z is carried along, and no length counts it.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "platform/base/enum_names.h"
#include "platform/base/vector.h"

namespace Match3::Effects::CandyCane {

using Engine::Vector2;
using Engine::Vector3;

// Lengths up to this count as none.
inline constexpr float kTolerance = 0.0001f;

// Along x for a vector without a length.
inline Vector3 Normalize2D(Vector3 v) {
  const float length = v.XY().Magnitude();
  return length > kTolerance ? Engine::ToVector3(v.XY() / length) : Vector3::Right();
}
constexpr Vector3 Left2D(Vector3 v) { return {-v.y, v.x, 0}; }
inline float Distance2D(Vector3 a, Vector3 b) { return Vector2::Distance(a.XY(), b.XY()); }

enum class RoundCapMode : int32_t { None, Start, End, Both };
LUMO_ENUM_NAMES(RoundCapMode, None, Start, End, Both)

struct CandyCaneShape {
  static constexpr int32_t MinimumRoundCapVertices = 48;
  static constexpr int32_t kMostArcSteps = 1024;

  bool RoundStart() const { return roundCapMode == RoundCapMode::Start || roundCapMode == RoundCapMode::Both; }
  bool RoundEnd() const { return roundCapMode == RoundCapMode::End || roundCapMode == RoundCapMode::Both; }
  // How far beyond the middle of its cell the centreline ends, so that the ribbon reaches the cell's edge.
  float CalculateEndpointFillExtension(bool round) const;
  // The same at the tail, which may stay short of the edge.
  float CalculateTailCenterOffset() const;
  // Appends the scaled points. A path of cells is extended at both ends; one of a single cell needs the direction that
  // leads out of its head.
  void BuildScaledLocalPath(std::span<const Vector3> source, std::optional<Vector3> start_direction,
                            std::vector<Vector3>& target) const;

  bool pathPointsAreCellCenters = true;
  float pathUnitScale = 1.42f;    // The size of a cell.
  float tailBoardEdgeOffset = 0;  // Only with a round end.
  float width = 0.8f;
  RoundCapMode roundCapMode = RoundCapMode::End;
  int32_t capVertices = MinimumRoundCapVertices;
  int32_t cornerVertices = 14;             // Segments for each quarter turn.
  float cornerRadiusMultiplier = 0.5f;     // Of a layer's width.
  float tailCornerStraightenDistance = 0;  // How far past a corner the tail still straightens; 0: all of its arc.

  float tailIndentUnit = 1.4f;
  int32_t tailIndentSteps = 0;
  float tailIndentDistance = 0;  // How much of the path is hidden, from the tail end.
};

// Points, and the station of each: the length of the path up to it.
struct ResolvedPath {
  // After the points have changed.
  void RebuildStations();
  bool IsDrawable() const { return points.size() >= 2; }
  Vector3 StartTangent() const;

  std::vector<Vector3> points;
  std::vector<float> stations;
  float length = 1;
};

}  // namespace Match3::Effects::CandyCane
