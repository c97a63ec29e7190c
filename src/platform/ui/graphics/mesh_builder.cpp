/*
 * Collects vertices and the index triples that join them into triangles. Vertices must be added
 * before the triangles that use them. Effects can unroll the mesh into a stream, change it, clear
 * the builder and add the stream back.
 */
#include "platform/ui/graphics/mesh_builder.h"

#include "platform/base/checked.h"

namespace Engine {

void MeshBuilder::Clear() {
  vertices_.clear();
  triangles_.clear();
}

Vertex& MeshBuilder::At(int32_t index) { return Engine::At(vertices_, index); }

int32_t MeshBuilder::AddVertex(const Vertex& vertex) {
  vertices_.push_back(vertex);
  return VertexCount() - 1;
}

// The three checks come before the insertion, and so keep a bad index out of the list.
void MeshBuilder::AddTriangle(int32_t a, int32_t b, int32_t c) {
  for (int32_t index : {a, b, c}) CheckIndex(index, vertices_.size());
  triangles_.insert(triangles_.end(), {a, b, c});
}

void MeshBuilder::AddQuad(std::span<const Vertex, 4> quad) {
  // Taken before the vertices go in. With four already there, the indices are 4, 5, 6, 6, 7, 4.
  const int32_t first = VertexCount();
  vertices_.insert(vertices_.end(), quad.begin(), quad.end());
  triangles_.insert(triangles_.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

void MeshBuilder::AddQuad(Vector4 corners, Vector4 uv, Color32 color) {
  const Vertex quad[] = {
      FlatVertex({corners.x, corners.y}, {uv.x, uv.y}, color), FlatVertex({corners.x, corners.w}, {uv.x, uv.w}, color),
      FlatVertex({corners.z, corners.w}, {uv.z, uv.w}, color), FlatVertex({corners.z, corners.y}, {uv.z, uv.y}, color)};
  AddQuad(quad);
}

// Shared vertices are repeated, so a quad yields six.
void MeshBuilder::GetTriangleStream(std::vector<Vertex>& stream) const {
  stream.clear();
  for (int32_t index : triangles_) stream.push_back(vertices_[index]);
}

// Appends without merging equal vertices. The stream must not view this builder's own vertices,
// since adding may reallocate them.
void MeshBuilder::AddTriangleStream(std::span<const Vertex> stream) {
  for (const Vertex& vertex : stream.first(stream.size() / 3 * 3)) triangles_.push_back(AddVertex(vertex));
}

}  // namespace Engine
