/*
 * Computes control points for curved flights from the positions of their ends, without keeping any
 * state. The functions compare the ends' heights and offset the controls from the lower or higher
 * one, with separate answers where two coordinates are equal.
 */
#include "animation/tween/flight_rules.h"

namespace Match3::Animation {

using namespace Engine;

Vector3 DecorateAreaControl(Vector2 mark, Vector3 target, Vector3 offset) {
  // Level ends have no lower one, so offset.x goes unused.
  if (target.y == mark.y) return {target.x, target.y + offset.y, 0};
  const auto [lower, upper] = target.y > mark.y ? std::pair{mark, target.XY()} : std::pair{target.XY(), mark};
  return {lower.x < upper.x ? lower.x + offset.x : lower.x - offset.x, lower.y + offset.y, 0};
}

Vector3 SpawnerControl(Vector3 start, Vector3 target, Vector3 offset) {
  if (start.x == target.x) return {start.x, start.y + offset.y, start.z};
  const Vector3 higher = start.y > target.y ? start : target;
  const bool rightwards = start.x < target.x;
  const float x = rightwards ? higher.x - offset.x : higher.x + offset.x;
  // Only a negative offset.x can carry the control past the target, and it then takes the start's
  // x.
  const bool passes_target = rightwards ? x > target.x : x < target.x;
  return {passes_target ? start.x : x, higher.y + offset.y, higher.z};
}

// From (0, 0) to (4, 4) the climb is steep: the peak is (2.6, 7), and the slope's x of -0.1 is
// clamped to 0, giving (0, 4.9).
std::pair<Vector3, Vector3> WinStreakControls(Vector3 start, Vector3 target) {
  const Vector3 travel = target - start;
  const bool rises = travel.y > 0, steep = travel.y > 3;
  const float width = steep ? 1.4f : 1, height = steep ? 3 : 4;
  const Vector3 upper = rises ? target : start, lower = rises ? start : target;
  const float towards_lower = rises == (travel.x > 0) ? -1 : 1;
  const float reach = Mathf::Min(Mathf::Abs(travel.x), width);
  // A narrow flight keeps the sign of its travel, also where that points away from the lower end.
  const float shift = Mathf::Abs(travel.x) < width ? travel.x : width * towards_lower;

  const Vector3 peak{upper.x + shift, upper.y + height, 0};
  const float slope_x = Mathf::Clamp(0.5f * (peak.x + lower.x) + reach * towards_lower, Mathf::Min(start.x, target.x),
                                     Mathf::Max(start.x, target.x));
  const Vector3 slope{slope_x, 0.5f * (peak.y + lower.y) + reach, 0};
  return rises ? std::pair{slope, peak} : std::pair{peak, slope};
}

}  // namespace Match3::Animation
