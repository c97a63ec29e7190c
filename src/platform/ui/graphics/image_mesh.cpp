/*
 * Turns an ImageMesh into vertices and triangles. Slicing and tiling cross the slices of the two
 * axes into a grid of quads. Simple and filled images go through Picture, which maps a unit square
 * to both position and texture coordinates, so a partial fill cuts the picture without shifting or
 * squeezing it. Straight fills take a band of that square, and radial ones a fan of triangles.
 */
#include "platform/ui/graphics/image_mesh.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/render/sprite_slices.h"

namespace Engine {
namespace {

constexpr float kQuarterTurn = std::numbers::pi_v<float> / 2;

// Needs a sprite: it is dereferenced unchecked.
void AddGrid(const ImageMesh& image, MeshBuilder& mesh, bool tiled) {
  ForEachSlice(*image.sprite, image.rect, 0, image.pixels_per_unit, tiled, [&](SpriteSlice x) {
    ForEachSlice(*image.sprite, image.rect, 1, image.pixels_per_unit, tiled, [&](SpriteSlice y) {
      // Only the cells in the middle on both axes are the centre; the edges between the corners
      // stay.
      if (x.middle && y.middle && !image.fill_center) return;
      mesh.AddQuad({x.from, y.from, x.to, y.to}, {x.uv_from, y.uv_from, x.uv_to, y.uv_to}, image.color);
    });
  });
}

// The sprite's stored pixels, addressed as a unit square.
class Picture {
 public:
  explicit Picture(const ImageMesh& image) : color_(image.color) {
    Rect rect = image.rect;
    corners_ = EdgesOf(rect);
    if (!image.sprite) return;
    const Rect native = image.sprite->Rect();
    // Avoids dividing by zero below; the picture then fills the rectangle with the default texture
    // coordinates.
    if (native.width <= 0 || native.height <= 0) return;
    Vector2 scale{rect.width / native.width, rect.height / native.height};
    // The smaller scale fits both ways. A 50 by 50 sprite in 200 by 100 has scales 4 and 2, so it
    // takes 2 and is 100 wide; with pivot 0.5 the next line moves it 50 right. Without this,
    // nothing is left over and the pivot has no effect.
    if (image.preserve_aspect) scale.x = scale.y = std::min(scale.x, scale.y);
    rect.x += (rect.width - native.width * scale.x) * image.pivot.x;
    rect.y += (rect.height - native.height * scale.y) * image.pivot.y;
    const Vector4 padding = image.sprite->Padding();
    // The native size includes padding that the stored pixels do not cover, so the corners move
    // inwards by it, scaled. At scale 2, a left padding of 5 moves the left edge by 10.
    corners_ = {rect.x + padding.x * scale.x, rect.y + padding.y * scale.y,
                rect.x + (native.width - padding.z) * scale.x, rect.y + (native.height - padding.w) * scale.y};
    uv_ = image.sprite->OuterUV();
  }

  Vertex At(Vector2 point) const { return FlatVertex(Within(corners_, point), Within(uv_, point), color_); }

  void AddPart(MeshBuilder& mesh, Vector2 min, Vector2 max) const {
    const Vertex quad[] = {At(min), At({min.x, max.y}), At(max), At({max.x, min.y})};
    mesh.AddQuad(quad);
  }

 private:
  static Vector2 Within(Vector4 box, Vector2 point) {
    return {std::lerp(box.x, box.z, point.x), std::lerp(box.y, box.w, point.y)};
  }

  Vector4 corners_;
  Vector4 uv_{0, 0, 1, 1};
  Color32 color_;
};

// A fan about `centre`, whose rim follows a square that reaches `reach` from it: a vertex at every eighth of a turn.
void AddFan(MeshBuilder& mesh, const Picture& picture, Vector2 centre, Vector2 reach, float start, float sweep) {
  const auto rim = [&](float turned) {
    const float angle = (start + std::copysign(turned, sweep)) * kQuarterTurn;
    const Vector2 way{std::cos(angle), std::sin(angle)};
    // Dividing by the longer part pushes the point from the circle out to the square: at an eighth
    // of a turn both parts are equal, which gives the corner exactly.
    const float longer = std::max(std::abs(way.x), std::abs(way.y));
    return mesh.AddVertex(picture.At({centre.x + reach.x * way.x / longer, centre.y + reach.y * way.y / longer}));
  };
  const int32_t hub = mesh.AddVertex(picture.At(centre));
  int32_t previous = rim(0);
  // Steps of half a quarter turn put a vertex on each corner passed. The last step is cut short: a
  // sweep of 1.2 has rim points at 0, 0.5, 1 and 1.2, so three triangles.
  for (int32_t eighth = 0; eighth * 0.5f < std::abs(sweep); ++eighth) {
    const int32_t next = rim(std::min((eighth + 1) * 0.5f, std::abs(sweep)));
    mesh.AddTriangle(hub, previous, next);
    previous = next;
  }
}

// Angles are in quarter turns, counter-clockwise from the right.
void AddRadial(MeshBuilder& mesh, const Picture& picture, ImageFill fill) {
  static constexpr Vector2 kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  static constexpr Vector2 kSides[] = {{0.5f, 0}, {0, 0.5f}, {0.5f, 1}, {1, 0.5f}};
  const int32_t origin = fill.origin & 3;
  const auto fan = [&](Vector2 centre, Vector2 reach, float start, float whole) {
    // Each origin lies a quarter turn clockwise of the one before, hence the subtraction. A
    // clockwise fill starts at the far end and sweeps back: Radial90 from origin 0 with amount
    // 0.25 starts at 1, straight up, and sweeps -0.25.
    AddFan(mesh, picture, centre, reach, start - origin + (fill.clockwise ? whole : 0),
           whole * (fill.clockwise ? -fill.amount : fill.amount));
  };
  if (fill.method == FillMethod::Radial90) return fan(kCorners[origin], {1, 1}, 0, 1);
  if (fill.method == FillMethod::Radial360) return fan({0.5f, 0.5f}, {0.5f, 0.5f}, -1, 4);
  // From the middle of a side, the square reaches half a side along it and a whole one across.
  fan(kSides[origin], origin % 2 == 0 ? Vector2{0.5f, 1} : Vector2{1, 0.5f}, 0, 2);
}

}  // namespace

void ImageMesh::AddSimple(MeshBuilder& mesh) const { Picture(*this).AddPart(mesh, {0, 0}, {1, 1}); }

void ImageMesh::AddSliced(MeshBuilder& mesh) const { AddGrid(*this, mesh, false); }

void ImageMesh::AddTiled(MeshBuilder& mesh) const { AddGrid(*this, mesh, true); }

void ImageMesh::AddFilled(MeshBuilder& mesh, ImageFill fill) const {
  // Written this way round so that NaN also draws nothing.
  if (!(fill.amount > 0)) return;
  if (fill.amount >= 1) return AddSimple(mesh);
  const Picture picture(*this);
  // Odd origins fill from the right or the top: an amount of 0.25 covers 0.75 to 1.
  const float from = fill.origin % 2 == 0 ? 0 : 1 - fill.amount;
  if (fill.method == FillMethod::Horizontal) return picture.AddPart(mesh, {from, 0}, {from + fill.amount, 1});
  if (fill.method == FillMethod::Vertical) return picture.AddPart(mesh, {0, from}, {1, from + fill.amount});
  AddRadial(mesh, picture, fill);
}

}  // namespace Engine
