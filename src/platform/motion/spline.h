// A smooth line through knots, for things to walk along.
#pragma once

#include <optional>
#include <vector>

#include "platform/motion/bezier_path.h"
#include "platform/scene/component.h"

namespace Engine {

struct SplineKnot {
  Vector3 Position;
  // From the knot to its control points. Without one the line bends smoothly towards the neighbours; zero is a corner.
  std::optional<Vector3> TangentIn;
  std::optional<Vector3> TangentOut;
};

// Holds one spline, in its object's space.
class SplineContainer : public Component {
 public:
  const std::vector<SplineKnot>& Knots() const { return knots_; }
  void SetKnots(std::vector<SplineKnot> knots);
  // Whether the last knot leads back to the first.
  bool Closed() const { return closed_; }
  void SetClosed(bool closed);

  // In the object's units.
  float Length() const { return path_.Length(); }
  // In world space, at that fraction of the length, from 0 to 1.
  PathPoint Evaluate(float fraction) const;

 private:
  void Rebuild();

  std::vector<SplineKnot> knots_;
  bool closed_ = false;
  BezierPath path_;
};

}  // namespace Engine
