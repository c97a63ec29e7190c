#include "script_api/scene/ui_outline_ex.h"

#include <array>
#include <map>

#include "assets/asset_api.h"
#include "platform/render/material.h"
#include "platform/scene/world.h"
#include "platform/ui/text/text_graphic.h"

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

Rect BoxOf(Vector2 a, Vector2 b, Vector2 c) {
  return Rect::FromMinMax(Vector2::Min(a, Vector2::Min(b, c)), Vector2::Max(a, Vector2::Max(b, c)));
}

// Which way a triangle grows at each of its corners: away from its centre.
std::array<Vector2, 3> WaysOut(std::span<const Vertex, 3> triangle) {
  const Vector2 a = triangle[0].position.XY(), b = triangle[1].position.XY(), c = triangle[2].position.XY();
  const Vector2 centre = BoxOf(a, b, c).Center();
  const auto way = [centre](Vector2 at) {
    return Vector2{at.x > centre.x ? 1.0f : -1.0f, at.y > centre.y ? 1.0f : -1.0f};
  };
  return {way(a), way(b), way(c)};
}

// The parts of one picture, such as the cells of a sliced image, have corners in common. There the picture goes on, and
// has no edge to outline. Glyphs may touch by chance, so in a text the texture has to go on too.
class Seams {
 public:
  Seams(std::span<const Vertex> stream, bool is_text) : is_text_(is_text) {
    for (; stream.size() >= 3; stream = stream.subspan(3)) {
      const auto ways = WaysOut(stream.first<3>());
      for (size_t i = 0; i < ways.size(); ++i) corners_.emplace(KeyOf(stream[i], ways[i]), UvOf(stream[i]));
    }
  }

  // The texture coordinates of the next part at this corner; null if there is none.
  const Vector2* UvBeyond(const Vertex& corner, Vector2 way, int32_t axis) const {
    way[axis] = -way[axis];
    const auto next = corners_.find(KeyOf(corner, way));
    return next == corners_.end() ? nullptr : &next->second;
  }

 private:
  using Key = std::array<float, 6>;

  Key KeyOf(const Vertex& corner, Vector2 way) const {
    const Vector2 uv = is_text_ ? UvOf(corner) : Vector2::Zero();
    return {corner.position.x, corner.position.y, uv.x, uv.y, way.x, way.y};
  }

  const bool is_text_;
  std::map<Key, Vector2> corners_;
};

void Grow(std::span<Vertex, 3> triangle, const Seams& seams, float width) {
  Edge across(triangle[0], triangle[1]), upwards(triangle[1], triangle[2]);
  if (across.Flatness() <= upwards.Flatness()) std::swap(across, upwards);
  const auto uv_shift = [&](Vector2 shift) { return across.UvPerUnit(0) * shift.x + upwards.UvPerUnit(1) * shift.y; };

  // How far the picture reaches, counting as much of its next part as the outline can need.
  std::array<Vector2, 3> seen;
  const auto ways = WaysOut(triangle);
  for (size_t i = 0; i < ways.size(); ++i) {
    Vertex& vertex = triangle[i];
    Vector2 outwards = ways[i] * width, onwards;
    for (const int32_t axis : {0, 1}) {
      const Vector2* const beyond = seams.UvBeyond(vertex, ways[i], axis);
      if (!beyond) continue;
      const float growth = std::exchange(outwards[axis], 0);
      // A tile begins the texture anew.
      if (*beyond == UvOf(vertex)) onwards[axis] = growth;
    }
    seen[i] = UvOf(vertex) + uv_shift(onwards);
    const Vector2 uv = UvOf(vertex) + uv_shift(outwards);
    vertex.position += ToVector3(outwards);
    vertex.uv0.x = uv.x;
    vertex.uv0.y = uv.y;
  }
  const Rect source = BoxOf(seen[0], seen[1], seen[2]);
  for (Vertex& vertex : triangle) {
    vertex.uv1 = {source.XMin(), source.YMin()};
    vertex.uv2 = {source.XMax(), source.YMax()};
  }
}

}  // namespace

void UIOutlineEx::Start() {
  const auto shared = Assets::AssetApi::Load<Material>("material/UIOutlineEx");
  TargetGraphic()->SetMaterial(shared ? shared->Copy() : nullptr);
  started_ = true;
  Refresh();
}

void UIOutlineEx::OnDestroy() {
  MeshEffect::OnDestroy();
  // The outline's shader shows nothing of a mesh that has not been through here.
  const Ref<Graphic> graphic = TargetGraphic();
  const auto material = graphic ? graphic->OwnMaterial() : nullptr;
  if (material && material->HasProperty("_OutlineWidth")) graphic->SetMaterial(nullptr);
}

void UIOutlineEx::Refresh() {
  // Until it starts, a clone still has the material of its original.
  if (const auto& material = TargetGraphic()->OwnMaterial(); material && started_) {
    material->SetColor("_OutlineColor", OutlineColor);
    material->SetFloat("_OutlineWidth", static_cast<float>(OutlineWidth));
  }
  SetVerticesDirty();
}

void UIOutlineEx::ModifyMesh(MeshBuilder& mesh) {
  // A shader that knows nothing of the outline would fill it with what lies beside the glyph or the sprite.
  if (!TargetGraphic()->OwnMaterial()) return;
  std::vector<Vertex>& vertices = World::Get<Scratch>().vertices;
  mesh.GetTriangleStream(vertices);
  const Seams seams(vertices, dynamic_cast<const TextGraphic*>(TargetGraphic().Get()) != nullptr);
  for (size_t first = 0; first + 3 <= vertices.size(); first += 3) {
    Grow(std::span(vertices).subspan(first).first<3>(), seams, static_cast<float>(OutlineWidth));
  }
  mesh.Clear();
  mesh.AddTriangleStream(vertices);
}

}  // namespace Match3
