/*
 * Chooses how a sprite covers the rectangle and what size it asks of the layout. The setters mark
 * the graphic dirty on a real change; the rebuild then calls OnPopulateMesh, which copies the
 * state into an ImageMesh and lets that write the geometry. Both paths use the active sprite, so
 * an override changes size, texture and mesh together.
 */
#include "platform/ui/graphics/image.h"

namespace Engine {
namespace {

constexpr float kReferencePixelsPerUnit = 100;

}  // namespace

void Image::SetSprite(std::shared_ptr<Engine::Sprite> sprite) {
  if (Change(sprite_, sprite)) SetAllDirty();
}

void Image::SetOverrideSprite(std::shared_ptr<Engine::Sprite> sprite) {
  if (Change(override_sprite_, sprite)) SetAllDirty();
}

// The type also decides the preferred size, so more than the vertices is marked.
void Image::SetType(ImageType type) {
  if (Change(type_, type)) SetAllDirty();
}

float Image::PixelsPerUnit() const {
  return ActiveSprite() ? ActiveSprite()->PixelsPerUnit() / kReferencePixelsPerUnit : 1;
}

void Image::SetNativeSize() {
  if (!ActiveSprite()) return;
  // With both anchors at one point, the size delta is the size itself. A sprite of 200 by 100
  // pixels at 200 pixels per unit becomes 100 by 50.
  Box().SetAnchorMax(Box().AnchorMin());
  Box().SetSizeDelta(ActiveSprite()->Rect().Size() / PixelsPerUnit());
}

std::shared_ptr<Texture> Image::MainTexture() const {
  return ActiveSprite() ? ActiveSprite()->Texture() : Graphic::MainTexture();
}

LayoutSize Image::SizeOnAxis(int32_t axis) {
  if (!ActiveSprite()) return {};
  const Vector4 border = ActiveSprite()->Border();
  const bool stretches = type_ == ImageType::Sliced || type_ == ImageType::Tiled;
  // Borders are what a stretched sprite cannot give up: x and z for axis 0, y and w for axis 1.
  // Borders of 10 and 10 at PixelsPerUnit() 1 prefer 20.
  const float pixels = stretches ? border[axis] + border[axis + 2] : ActiveSprite()->Rect().Size()[axis];
  return {.preferred = pixels / PixelsPerUnit()};
}

void Image::OnPopulateMesh(MeshBuilder& mesh) {
  // The sprite pointer is borrowed for this call only. Without a border there is no frame to leave
  // standing, so the centre is then kept whatever fill_center_ says.
  const ImageMesh image{.sprite = ActiveSprite().get(),
                        .rect = Box().Rect(),
                        .color = Color32::From(Color()),
                        .pixels_per_unit = MultipliedPixelsPerUnit(),
                        .preserve_aspect = preserve_aspect_,
                        .pivot = Box().Pivot(),
                        .fill_center = fill_center_ || !HasBorder()};
  if (type_ == ImageType::Filled) return image.AddFilled(mesh, fill_);
  // HasBorder() implies a sprite, which AddSliced dereferences. Tiling works without a border, so
  // it tests the sprite itself.
  if (type_ == ImageType::Sliced && HasBorder()) return image.AddSliced(mesh);
  if (type_ == ImageType::Tiled && image.sprite) return image.AddTiled(mesh);
  image.AddSimple(mesh);
}

}  // namespace Engine
