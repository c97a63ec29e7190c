// Triangles in memory, always readable. Every index is that of a vertex: a change that would break this is refused.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/base/rect.h"
#include "platform/render/vertex.h"
#include "platform/scene/asset.h"

namespace Engine {

// Raises ArgumentError unless these are whole triangles of existing vertices.
void CheckTriangles(std::span<const int32_t> triangles, size_t vertex_count);

// The box around the positions of Vertex or PlainVertex values.
template <class V>
Bounds BoundsOf(const std::vector<V>& vertices) {
  Bounds bounds{vertices.empty() ? Vector3{} : vertices[0].position};
  for (const V& vertex : vertices) bounds.Encapsulate(vertex.position);
  return bounds;
}

class Mesh : public Asset {
 public:
  static constexpr int32_t kUvChannels = 4;

  std::shared_ptr<Mesh> Copy() const;
  void Clear();
  // Replaces everything; allocates only when the mesh grows.
  void Assign(std::span<const Vertex> vertices, std::span<const int32_t> triangles);
  std::span<const Vertex> VertexData() const { return vertices_; }
  std::span<Vertex> VertexData() { return vertices_; }
  int32_t VertexCount() const { return static_cast<int32_t>(vertices_.size()); }

  // Each sub-mesh is drawn with the renderer's material of the same index. There is always at least one.
  int32_t SubMeshCount() const { return static_cast<int32_t>(sub_meshes_.size()); }
  void SetSubMeshCount(int32_t count);
  // Three indices for each triangle. Both sides are drawn.
  const std::vector<int32_t>& Triangles(int32_t sub_mesh = 0) const;
  void SetTriangles(const std::vector<int32_t>& triangles, int32_t sub_mesh = 0);

  // One channel at a time. The positions set the vertex count; every other channel must match it.
  std::vector<Vector3> Vertices() const;
  void SetVertices(const std::vector<Vector3>& positions);
  std::vector<Color> Colors() const;
  void SetColors(const std::vector<Color>& colors);
  std::vector<Vector3> Normals() const;
  void SetNormals(const std::vector<Vector3>& normals);
  std::vector<Vector2> GetUVs(int32_t channel) const;
  void SetUVs(int32_t channel, const std::vector<Vector2>& uvs);

  void RecalculateNormals();
  // Computed from the vertices at each call.
  Engine::Bounds Bounds() const;

 private:
  std::vector<Vertex> vertices_;
  std::vector<std::vector<int32_t>> sub_meshes_{1};
};

}  // namespace Engine
