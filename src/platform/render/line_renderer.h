// Bands that face the camera: a line through given points, and the trail that a moving object leaves.
// Widths are world units, whatever the object's scale.
#pragma once

#include <vector>

#include "platform/render/renderer.h"
#include "platform/render/ribbon.h"

namespace Engine {

class RibbonRenderer : public Renderer {
 public:
  float StartWidth = 1;
  float EndWidth = 1;
  float WidthMultiplier = 1;
  Color StartColor = Color::White();
  Color EndColor = Color::White();
  // Further vertices that round each corner and each end.
  int32_t NumCornerVertices = 0;
  int32_t NumCapVertices = 0;

  Engine::Bounds LocalBounds() const override;

 protected:
  // Adds the points in world space, from the start on. True when the end joins the start.
  virtual bool Trace(std::vector<Vector3>& path) const = 0;

 private:
  Matrix4 ToWorld() const override { return {}; }
  void Build(Vector3 forward) const;
  void Draw(const View& view, DrawList& list) override;

  // Scratch space.
  mutable std::vector<Vector3> path_;
  mutable Ribbon ribbon_;
};

class LineRenderer : public RibbonRenderer {
 public:
  std::vector<Vector3> Positions;
  bool UseWorldSpace = true;
  bool Loop = false;

  int32_t PositionCount() const { return static_cast<int32_t>(Positions.size()); }
  void SetPositionCount(int32_t count);
  Vector3 GetPosition(int32_t index) const { return At(Positions, index); }
  void SetPosition(int32_t index, Vector3 position) { At(Positions, index) = position; }
  // The count stays as it is: points beyond it are ignored.
  void SetPositions(const std::vector<Vector3>& positions);

 private:
  bool Trace(std::vector<Vector3>& path) const override;
};

// The start is at the object.
class TrailRenderer : public RibbonRenderer {
 public:
  // Seconds that each point lasts.
  float Time = 5;
  float MinVertexDistance = 0.1f;
  bool Emitting = true;

  int32_t PositionCount() const { return static_cast<int32_t>(points_.size()); }
  // The oldest first.
  Vector3 GetPosition(int32_t index) const { return At(points_, index).position; }
  void Clear() { points_.clear(); }

 private:
  struct Point {
    Vector3 position;
    float age = 0;
  };

  void LateUpdate() override;
  void OnDisable() override;
  bool Trace(std::vector<Vector3>& path) const override;

  std::vector<Point> points_;
};

}  // namespace Engine
