#include "script_api/scene/ui_outline_ex.h"

#include "assets/asset_api.h"
#include "platform/render/material.h"
#include "platform/scene/world.h"

using namespace Engine;

namespace Match3 {
namespace {

struct Scratch {
  std::vector<Vertex> vertices;
};

Vector2 UvOf(const Vertex& vertex) { return {vertex.uv0.x, vertex.uv0.y}; }

struct Edge {
  Edge(const Vertex& from, const Vertex& to) : span((to.position - from.position).XY()), uv(UvOf(to) - UvOf(from)) {}

  float Flatness() const { return Mathf::Abs(span.Normalized().x); }
  // How the texture coordinates change with one unit along the axis that this edge follows.
  Vector2 UvPerUnit(int32_t axis) const {
    const float length = span.Magnitude();
    return length > 0 ? uv / length * (span[axis] > 0 ? 1 : -1) : Vector2::Zero();
  }

  Vector2 span;
  Vector2 uv;
};

template <class Get>
Rect BoxOf(std::span<const Vertex, 3> triangle, Get get) {
  const Vector2 a = get(triangle[0]), b = get(triangle[1]), c = get(triangle[2]);
  return Rect::FromMinMax(Vector2::Min(a, Vector2::Min(b, c)), Vector2::Max(a, Vector2::Max(b, c)));
}

void Grow(std::span<Vertex, 3> triangle, float width) {
  const Vector2 centre = BoxOf(triangle, [](const Vertex& vertex) { return vertex.position.XY(); }).Center();
  const Rect source = BoxOf(triangle, UvOf);
  Edge across(triangle[0], triangle[1]), upwards(triangle[1], triangle[2]);
  if (across.Flatness() <= upwards.Flatness()) std::swap(across, upwards);

  for (Vertex& vertex : triangle) {
    const Vector2 shift{vertex.position.x > centre.x ? width : -width, vertex.position.y > centre.y ? width : -width};
    const Vector2 uv_shift = across.UvPerUnit(0) * shift.x + upwards.UvPerUnit(1) * shift.y;
    vertex.position += ToVector3(shift);
    vertex.uv0 += {uv_shift.x, uv_shift.y};
    vertex.uv1 = {source.XMin(), source.YMin()};
    vertex.uv2 = {source.XMax(), source.YMax()};
  }
}

}  // namespace

void UIOutlineEx::Start() {
  TargetGraphic()->SetMaterial(Assets::AssetApi::Load<Material>("material/UIOutlineEx"));
  Refresh();
}

void UIOutlineEx::Refresh() {
  // Without one of its own the graphic has the default material, which is everybody's.
  if (const auto& material = TargetGraphic()->OwnMaterial()) {
    material->SetColor("_OutlineColor", OutlineColor);
    material->SetFloat("_OutlineWidth", static_cast<float>(OutlineWidth));
  }
  SetVerticesDirty();
}

void UIOutlineEx::ModifyMesh(MeshBuilder& mesh) {
  std::vector<Vertex>& vertices = World::Get<Scratch>().vertices;
  mesh.GetTriangleStream(vertices);
  for (size_t first = 0; first + 3 <= vertices.size(); first += 3) {
    Grow(std::span(vertices).subspan(first).first<3>(), static_cast<float>(OutlineWidth));
  }
  mesh.Clear();
  mesh.AddTriangleStream(vertices);
}

}  // namespace Match3
