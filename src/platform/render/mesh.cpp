/*
 * Keeps a mesh as one array of whole vertices and a list of indices for each sub-mesh, and
 * translates between that layout and one plain array for each channel. ReadChannel and
 * WriteChannel do the translation from a pointer to a Vertex member, so a channel method only has
 * to name its member. Methods that store indices, or that cut the vertex count, run CheckTriangles
 * before they change anything; RecalculateNormals relies on this and indexes the vertices without
 * a check. A mesh built channel by channel needs SetVertices first, because it alone sets the
 * count that the other channels have to match.
 */
#include "platform/render/mesh.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Engine {
namespace {

constexpr int32_t kMaxSubMeshes = 256;

// Gives a pointer to the member, not a value, so that the channel templates serve all four sets:
// channel 2 yields &Vertex::uv2.
Vector4 Vertex::* UvChannel(int32_t channel) {
  static constexpr Vector4 Vertex::* kChannels[Mesh::kUvChannels] = {&Vertex::uv0, &Vertex::uv1, &Vertex::uv2,
                                                                     &Vertex::uv3};
  return At(kChannels, channel);
}

// Picks the conversion at compile time. Texture coordinates are stored with four components: (3,
// 4) goes in as (3, 4, 0, 0), and on the way back z and w are dropped.
template <class To, class From>
To ChannelCast(const From& value) {
  if constexpr (std::is_same_v<To, Vector2>) {
    return {value.x, value.y};
  } else if constexpr (std::is_same_v<From, Vector2>) {
    return {value.x, value.y, 0, 0};
  } else if constexpr (std::is_same_v<To, From>) {
    return value;
  } else if constexpr (std::is_same_v<To, Color>) {
    return value.ToColor();
  } else {
    return Color32::From(value);
  }
}

template <class T, class Stored>
std::vector<T> ReadChannel(const std::vector<Vertex>& vertices, Stored Vertex::* channel) {
  std::vector<T> values;
  values.reserve(vertices.size());
  for (const Vertex& vertex : vertices) values.push_back(ChannelCast<T>(vertex.*channel));
  return values;
}

template <class T, class Stored>
void WriteChannel(std::vector<Vertex>& vertices, Stored Vertex::* channel, const std::vector<T>& values) {
  // Checked before the loop, so a refused list leaves every vertex as it was.
  if (values.size() != vertices.size()) {
    throw ArgumentError(Format("{0} values were given for {1} vertices", values.size(), vertices.size()));
  }
  for (size_t i = 0; i < values.size(); ++i) vertices[i].*channel = ChannelCast<Stored>(values[i]);
}

}  // namespace

void CheckTriangles(std::span<const int32_t> triangles, size_t vertex_count) {
  if (triangles.size() % 3 != 0) throw ArgumentError("A triangle list has three indices for each triangle");
  for (int32_t index : triangles) {
    // The cast turns a negative index into a huge one, -1 into 4294967295, so this single
    // comparison refuses both ends of the range.
    if (static_cast<uint32_t>(index) < vertex_count) continue;
    throw ArgumentError(Format("A triangle uses vertex {0} of a mesh with {1} vertices", index, vertex_count));
  }
}

std::shared_ptr<Mesh> Mesh::Copy() const {
  auto copy = std::make_shared<Mesh>();
  copy->SetName(Name());
  copy->vertices_ = vertices_;
  copy->sub_meshes_ = sub_meshes_;
  return copy;
}

// Leaves one empty sub-mesh, not none, because Assign always keeps the first.
void Mesh::Clear() { Assign({}, {}); }

void Mesh::Assign(std::span<const Vertex> vertices, std::span<const int32_t> triangles) {
  // Must come before the first change, so that a refused list leaves the old mesh whole. Neither
  // span may point into this mesh's own vectors: assign does not accept a source range inside the
  // vector it fills.
  CheckTriangles(triangles, vertices.size());
  vertices_.assign(vertices.begin(), vertices.end());
  sub_meshes_.resize(1);
  sub_meshes_[0].assign(triangles.begin(), triangles.end());
}

void Mesh::SetSubMeshCount(int32_t count) {
  if (count < 1 || count > kMaxSubMeshes) throw ArgumentError(Format("A mesh cannot have {0} sub-meshes", count));
  // Growing adds empty lists, which are valid for any vertex count; shrinking drops the last lists
  // with their triangles.
  sub_meshes_.resize(count);
}

const std::vector<int32_t>& Mesh::Triangles(int32_t sub_mesh) const { return At(sub_meshes_, sub_mesh); }

void Mesh::SetTriangles(const std::vector<int32_t>& triangles, int32_t sub_mesh) {
  CheckTriangles(triangles, vertices_.size());
  At(sub_meshes_, sub_mesh) = triangles;
}

void Mesh::SetVertices(const std::vector<Vector3>& positions) {
  // Only a smaller count can leave an index without its vertex. Going from 4 positions to 3 is
  // refused while any sub-mesh still uses vertex 3.
  if (positions.size() < vertices_.size()) {
    for (const auto& triangles : sub_meshes_) CheckTriangles(triangles, positions.size());
  }
  // Resizing first makes the sizes equal, as WriteChannel demands. Vertices that remain keep their
  // other channels.
  vertices_.resize(positions.size());
  WriteChannel(vertices_, &Vertex::position, positions);
}

std::vector<Vector3> Mesh::Vertices() const { return ReadChannel<Vector3>(vertices_, &Vertex::position); }
std::vector<Color> Mesh::Colors() const { return ReadChannel<Color>(vertices_, &Vertex::color); }
std::vector<Vector3> Mesh::Normals() const { return ReadChannel<Vector3>(vertices_, &Vertex::normal); }
std::vector<Vector2> Mesh::GetUVs(int32_t channel) const { return ReadChannel<Vector2>(vertices_, UvChannel(channel)); }

void Mesh::SetColors(const std::vector<Color>& colors) { WriteChannel(vertices_, &Vertex::color, colors); }
void Mesh::SetNormals(const std::vector<Vector3>& normals) { WriteChannel(vertices_, &Vertex::normal, normals); }
void Mesh::SetUVs(int32_t channel, const std::vector<Vector2>& uvs) {
  WriteChannel(vertices_, UvChannel(channel), uvs);
}

void Mesh::RecalculateNormals() {
  // The loop below adds to the normals, so the old ones have to be cleared first.
  for (Vertex& vertex : vertices_) vertex.normal = {};
  for (const auto& triangles : sub_meshes_) {
    for (size_t i = 0; i < triangles.size(); i += 3) {
      Vertex &a = vertices_[triangles[i]], &b = vertices_[triangles[i + 1]], &c = vertices_[triangles[i + 2]];
      // Left at its full length, which is twice the triangle's area, so a large triangle weighs
      // more than a small one in the normal of a shared vertex. Swapping two corners of a triangle
      // turns its share around.
      const Vector3 normal = Vector3::Cross(b.position - a.position, c.position - a.position);
      for (Vertex* corner : {&a, &b, &c}) corner->normal += normal;
    }
  }
  for (Vertex& vertex : vertices_) vertex.normal = vertex.normal.Normalized();
}

Bounds Mesh::Bounds() const { return BoundsOf(vertices_); }

}  // namespace Engine
