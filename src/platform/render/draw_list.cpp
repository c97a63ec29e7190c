/*
 * Copies triangles into shared vertex and index arrays and notes which run of indices each draw
 * call covers. Every addition ends in Append, which gets a batch from BatchFor, converts the
 * vertices to the layout that batch's shader reads, moves and tints the copies, then extends the
 * run. A batch's indices must be contiguous, so only the last batch can grow. Clip and stencil
 * apply to later additions, and a real change of either empties open_paint_, the shortcut back to
 * the last batch.
 */
#include "platform/render/draw_list.h"

#include "platform/render/material.h"
#include "platform/render/mesh.h"

namespace Engine {
namespace {

// AddQuad's corners run (min x, min y), (min x, max y), (max x, max y), (max x, min y); both
// triangles share the diagonal from 0 to 2.
constexpr int32_t kQuadTriangles[] = {0, 1, 2, 2, 3, 0};

Vertex Full(const Vertex& vertex) { return vertex; }
Vertex Full(const PlainVertex& vertex) {
  return {.position = vertex.position, .color = vertex.color, .uv0 = {vertex.uv.x, vertex.uv.y, 0, 0}};
}

PlainVertex Plain(const PlainVertex& vertex) { return vertex; }
// Keeps only the first two components of uv0, for shaders that do not read the full vertex.
PlainVertex Plain(const Vertex& vertex) { return {vertex.position, vertex.color, {vertex.uv0.x, vertex.uv0.y}}; }

template <class V>
void MoveAndTint(std::span<V> vertices, const Matrix4* to_world, Color tint) {
  const bool tinted = tint != Color{1, 1, 1, 1};
  for (V& vertex : vertices) {
    if (to_world) vertex.position = to_world->MultiplyPoint(vertex.position);
    if (tinted) vertex.color = Color32::From(vertex.color.ToColor() * tint);
  }
}

}  // namespace

void DrawList::Clear() {
  batches_.clear();
  plain_vertices_.clear();
  full_vertices_.clear();
  indices_.clear();
  clip_.reset();
  clip_softness_ = {};
  stencil_ = {};
  // Must go with the batches: a leftover match would make BatchFor call back() on an empty vector.
  open_paint_.reset();
}

void DrawList::SetClip(std::optional<Rect> clip, Vector2 softness) {
  // Softness means nothing without a rectangle; zeroed, it cannot make two unclipped states differ
  // and split a batch.
  if (!clip) softness = {};
  if (clip == clip_ && softness == clip_softness_) return;
  clip_ = clip;
  clip_softness_ = softness;
  open_paint_.reset();
}

void DrawList::SetStencil(Stencil stencil) {
  if (stencil == stencil_) return;
  stencil_ = stencil;
  open_paint_.reset();
}

DrawList::Batch& DrawList::BatchFor(const Paint& paint, const Matrix4& to_world) {
  // Compares the paint as the caller gave it, with a null material still null; the comparison
  // further down uses the resolved one.
  if (open_paint_ == paint) return batches_.back();

  Batch batch{paint, stencil_, clip_, clip_softness_};
  if (!paint.material) batch.paint.material = Material::Default().get();
  const Shader& shader = *batch.paint.material->Shader();
  batch.full_vertices = shader.ReadsFullVertex();
  batch.first_index = static_cast<uint32_t>(indices_.size());
  // The matrix belongs to this one addition, so the batch is never shared: with open_paint_ empty
  // the next call cannot return it, and an equal paint has the same shader and leaves through this
  // branch again.
  if (shader.ReadsObjectSpace()) {
    batch.object_to_world = to_world;
    open_paint_.reset();
    return batches_.emplace_back(batch);
  }
  open_paint_ = paint;
  // Still joins when the state changed and came back with nothing drawn between, as with clip A,
  // then B, then A.
  if (!batches_.empty()) {
    Batch& last = batches_.back();
    if (last.paint == batch.paint && last.stencil == stencil_ && last.clip == clip_ &&
        last.clip_softness == clip_softness_) {
      return last;
    }
  }
  return batches_.emplace_back(batch);
}

template <class V>
void DrawList::Append(const Paint& paint, std::span<const V> vertices, std::span<const int32_t> triangles,
                      const Matrix4& to_world, Color tint) {
  // Leaves before BatchFor, so no batch is ever left without indices.
  if (triangles.empty()) return;
  CheckTriangles(triangles, vertices.size());

  Batch& batch = BatchFor(paint, to_world);
  const Matrix4* move = batch.object_to_world ? nullptr : &to_world;
  const size_t first = batch.full_vertices ? full_vertices_.size() : plain_vertices_.size();
  if (batch.full_vertices) {
    for (const V& vertex : vertices) full_vertices_.push_back(Full(vertex));
    MoveAndTint(std::span(full_vertices_).subspan(first), move, tint);
  } else {
    for (const V& vertex : vertices) plain_vertices_.push_back(Plain(vertex));
    MoveAndTint(std::span(plain_vertices_).subspan(first), move, tint);
  }
  // Indices count from the start of the whole array: after 4 plain vertices, a second plain quad's
  // 0 1 2 2 3 0 becomes 4 5 6 6 7 4.
  for (int32_t index : triangles) indices_.push_back(static_cast<uint32_t>(first) + index);
  batch.index_count += static_cast<uint32_t>(triangles.size());
}

void DrawList::Add(const Paint& paint, std::span<const Vertex> vertices, std::span<const int32_t> triangles,
                   const Matrix4& to_world, Color tint) {
  Append(paint, vertices, triangles, to_world, tint);
}

void DrawList::Add(const Paint& paint, std::span<const PlainVertex> vertices, std::span<const int32_t> triangles,
                   const Matrix4& to_world, Color tint) {
  Append(paint, vertices, triangles, to_world, tint);
}

void DrawList::AddQuad(const Paint& paint, Vector4 corners, Vector4 uv, const Matrix4& to_world, Color32 color) {
  const PlainVertex vertices[] = {{{corners.x, corners.y, 0}, color, {uv.x, uv.y}},
                                  {{corners.x, corners.w, 0}, color, {uv.x, uv.w}},
                                  {{corners.z, corners.w, 0}, color, {uv.z, uv.w}},
                                  {{corners.z, corners.y, 0}, color, {uv.z, uv.y}}};
  Add(paint, vertices, kQuadTriangles, to_world);
}

}  // namespace Engine
