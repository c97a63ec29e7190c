// Collects the geometry of one view in drawing order, and joins neighbours that are painted alike into one draw call.
//
// The list copies vertices, and keeps its memory from frame to frame. It only points at materials, textures and
// overrides: those must stay alive and unchanged until the view has been drawn. It never touches the graphics driver.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "platform/base/matrix.h"
#include "platform/base/rect.h"
#include "platform/render/vertex.h"

namespace Engine {

class Material;
class MaterialPropertyBlock;
class Texture;

struct Paint {
  // Null: Material::Default().
  const Material* material = nullptr;
  // Null: the material's main texture, or else white.
  const Texture* texture = nullptr;
  const MaterialPropertyBlock* overrides = nullptr;

  bool operator==(const Paint&) const = default;
};

// Masks nest by counting in the stencil buffer. Inside `depth` masks, a further mask draws its shape with
// EnterMask(depth), its content with InsideMasks(depth + 1), and its shape again with LeaveMask(depth).
// Transparent pixels are no part of a shape.
struct Stencil {
  enum class Test : uint8_t { Always, Equal, NotEqual };
  enum class Change : uint8_t { Keep, Increment, Decrement, Replace };

  static Stencil EnterMask(uint8_t depth, bool show_shape) {
    return {Test::Equal, Change::Increment, depth, show_shape};
  }
  static Stencil InsideMasks(uint8_t depth) {
    return depth == 0 ? Stencil{} : Stencil{Test::Equal, Change::Keep, depth};
  }
  static Stencil LeaveMask(uint8_t depth) {
    return {Test::Equal, Change::Decrement, static_cast<uint8_t>(depth + 1), false};
  }
  bool operator==(const Stencil&) const = default;

  Test test = Test::Always;
  Change change = Change::Keep;
  uint8_t reference = 0;
  bool writes_color = true;
  // The bits that are tested and changed. The top one belongs to sprite masks.
  uint8_t bits = 0x7F;
  // Pixels with less alpha change nothing.
  float alpha_cutoff = 0.002f;
};

class DrawList {
 public:
  struct Batch {
    Paint paint;
    Stencil stencil;
    std::optional<Rect> clip;
    Vector2 clip_softness;
    // Set for a shader that reads object space: the vertices are then untransformed.
    std::optional<Matrix4> object_to_world;
    bool full_vertices = false;
    uint32_t first_index = 0;
    uint32_t index_count = 0;
  };

  void Clear();

  // Both hold for what is added afterwards, and are reset before each Drawable. The rectangle is in world space,
  // as is `softness`, the distance from its edges over which things fade in.
  void SetClip(std::optional<Rect> clip, Vector2 softness = {});
  void SetStencil(Stencil stencil);

  // `triangles` holds three indices into `vertices` for each triangle; `tint` multiplies the vertex colours.
  void Add(const Paint& paint, std::span<const Vertex> vertices, std::span<const int32_t> triangles,
           const Matrix4& to_world, Color tint = {1, 1, 1, 1});
  void Add(const Paint& paint, std::span<const PlainVertex> vertices, std::span<const int32_t> triangles,
           const Matrix4& to_world, Color tint = {1, 1, 1, 1});
  // A rectangle in the plane z = 0. `corners` and `uv` are (min x, min y, max x, max y).
  void AddQuad(const Paint& paint, Vector4 corners, Vector4 uv, const Matrix4& to_world, Color32 color);

  std::span<const Batch> Batches() const { return batches_; }
  std::span<const PlainVertex> PlainVertices() const { return plain_vertices_; }
  std::span<const Vertex> FullVertices() const { return full_vertices_; }
  std::span<const uint32_t> Indices() const { return indices_; }

 private:
  Batch& BatchFor(const Paint& paint, const Matrix4& to_world);
  template <class V>
  void Append(const Paint& paint, std::span<const V> vertices, std::span<const int32_t> triangles,
              const Matrix4& to_world, Color tint);

  std::vector<Batch> batches_;
  std::vector<PlainVertex> plain_vertices_;
  std::vector<Vertex> full_vertices_;
  std::vector<uint32_t> indices_;
  std::optional<Rect> clip_;
  Vector2 clip_softness_;
  Stencil stencil_;
  // Whether the last batch was made with the present clip and stencil, and for which paint.
  std::optional<Paint> open_paint_;
};

}  // namespace Engine
