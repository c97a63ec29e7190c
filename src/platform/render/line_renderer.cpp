#include "platform/render/line_renderer.h"

#include <algorithm>
#include <ranges>

#include "platform/base/format.h"
#include "platform/render/camera.h"
#include "platform/render/mesh.h"
#include "platform/scene/time.h"
#include "platform/scene/transform.h"

namespace Engine {

void RibbonRenderer::Build(Vector3 forward) const {
  path_.clear();
  const bool loop = Trace(path_);
  ribbon_.Build(path_,
                {StartWidth * WidthMultiplier, EndWidth * WidthMultiplier, StartColor, EndColor, NumCornerVertices,
                 NumCapVertices, loop},
                forward);
}

Bounds RibbonRenderer::LocalBounds() const {
  Build(Vector3::Forward());
  return BoundsOf(ribbon_.Vertices());
}

void RibbonRenderer::Draw(const View& view, DrawList& list) {
  Build(view.camera->GetTransform().Rotation() * Vector3::Forward());
  list.Add(PaintFor(0), ribbon_.Vertices(), ribbon_.Triangles(), ToWorld());
}

void LineRenderer::SetPositionCount(int32_t count) {
  constexpr int32_t kMaxPositions = 1 << 20;
  if (count < 0 || count > kMaxPositions) throw ArgumentError(Format("A line cannot have {0} points", count));
  Positions.resize(count);
}

void LineRenderer::SetPositions(const std::vector<Vector3>& positions) {
  std::copy_n(positions.begin(), std::min(positions.size(), Positions.size()), Positions.begin());
}

bool LineRenderer::Trace(std::vector<Vector3>& path) const {
  const Matrix4 to_world = UseWorldSpace ? Matrix4{} : GetTransform().LocalToWorld();
  for (Vector3 position : Positions) path.push_back(to_world.MultiplyPoint(position));
  return Loop;
}

void TrailRenderer::LateUpdate() {
  for (Point& point : points_) point.age += Engine::Time::DeltaTime();
  std::erase_if(points_, [this](const Point& point) { return point.age > Time; });
  const Vector3 position = GetTransform().Position();
  if (Emitting && (points_.empty() || Vector3::Distance(position, points_.back().position) > MinVertexDistance)) {
    points_.push_back({position});
  }
}

void TrailRenderer::OnDisable() {
  RibbonRenderer::OnDisable();
  Clear();
}

bool TrailRenderer::Trace(std::vector<Vector3>& path) const {
  if (Emitting) path.push_back(GetTransform().Position());
  for (const Point& point : points_ | std::views::reverse) path.push_back(point.position);
  return false;
}

}  // namespace Engine
