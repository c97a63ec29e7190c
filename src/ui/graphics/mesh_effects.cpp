/*
 * Three effects that change a finished mesh in different ways: one recolours its vertices, one
 * throws it away for a grid of quads, and one fills in a second set of texture coordinates. Each
 * checks what it needs first and leaves the mesh as it came when that is missing.
 */
#include "ui/graphics/mesh_effects.h"

#include <cmath>

#include "ui/graphics/ui_utils.h"

namespace LumoKit::UI {

using namespace Engine;

void GradientImageEffect::ModifyMesh(MeshBuilder& mesh) {
  if (!Enabled() || mesh.Triangles().empty()) return;
  // The bounds come from the vertices that triangles use, so a stray vertex cannot stretch the
  // gradient, though it is recoloured too.
  Vector2 min = mesh.At(mesh.Triangles().front()).position.XY(), max = min;
  for (const int32_t index : mesh.Triangles()) {
    min = Vector2::Min(min, mesh.At(index).position.XY());
    max = Vector2::Max(max, mesh.At(index).position.XY());
  }
  for (Vertex& vertex : mesh.Vertices()) {
    const float across = Mathf::InverseLerp(min.x, max.x, vertex.position.x);
    // The limits are swapped so that 0 is the top edge and 1 the bottom.
    const float down = Mathf::InverseLerp(max.y, min.y, vertex.position.y);
    vertex.color = Color32::From(
        Color::Lerp(Color::Lerp(leftTop, rightTop, across), Color::Lerp(leftBottom, rightBottom, across), down));
  }
}

void RepeatedShadingEffect::ModifyMesh(MeshBuilder& mesh) {
  const auto image = GetComponent<Image>();
  if (!Enabled() || mesh.VertexCount() == 0 || !image || !image->Sprite()) return;
  const Vector2 size = image->Sprite()->TextureRect().Size();
  points_.clear();
  // The grid must be known before the mesh is cleared, or an empty one would leave nothing to
  // draw.
  GeneratePoints(points_, size, Box().Size());
  if (points_.empty()) return;

  const Vector4 uv = image->Sprite()->OuterUV();
  const Color32 color = Color32::From(image->Color());
  const Vector2 half = size / 2;
  std::array<Vertex, 4> copy = {UiUtils::BareVertex({half.x, half.y}, color, {uv.z, uv.w}),
                                UiUtils::BareVertex({half.x, -half.y}, color, {uv.z, uv.y}),
                                UiUtils::BareVertex({-half.x, -half.y}, color, {uv.x, uv.y}),
                                UiUtils::BareVertex({-half.x, half.y}, color, {uv.x, uv.w})};
  const Quaternion turn = Quaternion::AngleAxis(angle, Vector3::Forward());
  for (Vertex& corner : copy) corner.position = turn * corner.position * scale;

  mesh.Clear();
  for (const Vector2 point : points_) {
    std::array<Vertex, 4> quad = copy;
    for (Vertex& corner : quad) corner.position += ToVector3(point);
    mesh.AddQuad(quad);
  }
}

// With a sprite 20 wide, no space and a rectangle 110 wide, steps is 3.25 and reach 60. The
// columns then stand at -60, -40 and so on to 60, and the last covers 50 to 70, past the edge at
// 55.
void RepeatedShadingEffect::GeneratePoints(std::vector<Vector2>& points, Vector2 sprite_size, Vector2 rect_size) const {
  const Vector2 step = sprite_size + space;
  if (!(step.x > 0 && step.y > 0 && std::isfinite(step.x) && std::isfinite(step.y))) return;
  const Vector2 steps = (rect_size / 2 - sprite_size / 2 + step) / step;
  const Vector2 reach = step * Vector2{std::floor(steps.x), std::floor(steps.y)};

  const size_t first = points.size();
  Vector2 point = -reach;
  bool odd = false;
  do {
    // The limit also ends the loop when a size that is not a number keeps the point from ever
    // passing reach. Points that the caller already had stay.
    if (points.size() - first == kMostCopies) return points.resize(first);
    points.push_back(point);
    point.y += step.y;
    if (point.y > reach.y) {
      odd = !odd;
      point = {point.x + step.x, -reach.y - (odd ? oddOffset : 0)};
    }
  } while (!(point.x > reach.x));
}

void Effect::LightSweep::ModifyMesh(MeshBuilder& mesh) {
  if (!_image) _image = GetComponent<Image>();
  if (!_image || !_image->Sprite()) return;
  const Vector4 area = _image->Sprite()->OuterUV();
  for (Vertex& vertex : mesh.Vertices()) {
    // If the sprite spans 0.25 to 0.5 of its atlas, a vertex at 0.375 gets 0.5.
    vertex.uv1 = {(vertex.uv0.x - area.x) / (area.z - area.x), (vertex.uv0.y - area.y) / (area.w - area.y)};
  }
}

}  // namespace LumoKit::UI
