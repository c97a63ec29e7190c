// The mesh of a graphic while it is being built. Effects read and rewrite it; every index is checked.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "platform/base/rect.h"
#include "platform/render/vertex.h"

namespace Engine {

class MeshBuilder {
 public:
  void Clear();
  int32_t VertexCount() const { return static_cast<int32_t>(vertices_.size()); }
  Vertex& At(int32_t index);
  std::span<Vertex> Vertices() { return vertices_; }
  std::span<const Vertex> Vertices() const { return vertices_; }
  std::span<const int32_t> Triangles() const { return triangles_; }

  // Returns the new vertex's index.
  int32_t AddVertex(const Vertex& vertex);
  void AddTriangle(int32_t a, int32_t b, int32_t c);
  // Adds the triangles 0-1-2 and 2-3-0.
  void AddQuad(std::span<const Vertex, 4> quad);
  // From the bottom left corner, clockwise. `corners` and `uv` are (min x, min y, max x, max y).
  void AddQuad(Vector4 corners, Vector4 uv, Color32 color);

  // A stream holds three vertices for each triangle. Reading replaces the contents of `stream`; adding ignores a
  // partial triangle at its end.
  void GetTriangleStream(std::vector<Vertex>& stream) const;
  void AddTriangleStream(std::span<const Vertex> stream);

 private:
  std::vector<Vertex> vertices_;
  std::vector<int32_t> triangles_;
};

constexpr Vector4 EdgesOf(Rect rect) { return {rect.x, rect.y, rect.XMax(), rect.YMax()}; }

inline Vertex FlatVertex(Vector2 position, Vector2 uv, Color32 color) {
  return {.position = {position.x, position.y, 0}, .color = color, .uv0 = {uv.x, uv.y, 0, 0}};
}

}  // namespace Engine
