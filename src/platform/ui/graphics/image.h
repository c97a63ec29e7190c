// A sprite in a rectangle: stretched, nine-sliced, tiled or partly filled. Without a sprite, a plain rectangle.
#pragma once

#include "platform/render/sprite.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/graphics/image_mesh.h"
#include "platform/ui/layout/layout_roles.h"

namespace Engine {

// Simple is also the fallback, for Sliced without a border and for Tiled without a sprite.
enum class ImageType : int32_t { Simple, Sliced, Tiled, Filled };
LUMO_ENUM_NAMES(ImageType, Simple, Sliced, Tiled, Filled)

class Image : public MaskableGraphic, public LayoutSource {
 public:
  const std::shared_ptr<Engine::Sprite>& Sprite() const { return sprite_; }
  void SetSprite(std::shared_ptr<Engine::Sprite> sprite);
  // Shown in place of the sprite while it is set.
  const std::shared_ptr<Engine::Sprite>& OverrideSprite() const { return override_sprite_; }
  void SetOverrideSprite(std::shared_ptr<Engine::Sprite> sprite);
  // The reference is to a member, which may hold null; setting a sprite changes what it refers to.
  const std::shared_ptr<Engine::Sprite>& ActiveSprite() const { return override_sprite_ ? override_sprite_ : sprite_; }

  ImageType Type() const { return type_; }
  void SetType(ImageType type);
  bool PreserveAspect() const { return preserve_aspect_; }
  // This and the setters below go through SetShape: they alter neither the texture nor the
  // preferred size, so only the vertices are marked.
  void SetPreserveAspect(bool preserve) { SetShape(preserve_aspect_, preserve); }
  bool FillCenter() const { return fill_center_; }
  void SetFillCenter(bool fill) { SetShape(fill_center_, fill); }
  Engine::FillMethod FillMethod() const { return fill_.method; }
  void SetFillMethod(Engine::FillMethod method) { SetShape(fill_.method, method); }
  int32_t FillOrigin() const { return fill_.origin; }
  // Stored unchecked. The radial methods use its lowest two bits, so 6 acts as 2; the straight
  // ones only ask whether it is even.
  void SetFillOrigin(int32_t origin) { SetShape(fill_.origin, origin); }
  float FillAmount() const { return fill_.amount; }
  // Clamped before the comparison, so setting 1.4 on a full image changes nothing.
  void SetFillAmount(float amount) { SetShape(fill_.amount, Mathf::Clamp01(amount)); }
  bool FillClockwise() const { return fill_.clockwise; }
  // Horizontal and Vertical ignore it.
  void SetFillClockwise(bool clockwise) { SetShape(fill_.clockwise, clockwise); }
  // Larger values make borders and tiles smaller.
  float PixelsPerUnitMultiplier() const { return multiplier_; }
  // The floor keeps a multiplier of zero or less from making MultipliedPixelsPerUnit() zero or
  // negative.
  void SetPixelsPerUnitMultiplier(float multiplier) { SetShape(multiplier_, Mathf::Max(multiplier, 0.01f)); }

  // Sprite pixels for each canvas unit: 1 for a sprite of 100 pixels per unit.
  float PixelsPerUnit() const;
  // Used for the mesh only; the preferred and native sizes leave the multiplier out. A sprite of
  // 200 pixels per unit with multiplier 2 gives 4.
  float MultipliedPixelsPerUnit() const { return PixelsPerUnit() * multiplier_; }
  // One side that is not zero is enough.
  bool HasBorder() const { return ActiveSprite() && ActiveSprite()->Border() != Vector4{}; }
  void SetNativeSize();

  std::shared_ptr<Texture> MainTexture() const override;
  LayoutSize SizeOnAxis(int32_t axis) override;

 protected:
  void OnPopulateMesh(MeshBuilder& mesh) override;

 private:
  template <class T>
  void SetShape(T& field, T value) {
    if (Change(field, value)) SetVerticesDirty();
  }

  std::shared_ptr<Engine::Sprite> sprite_;
  std::shared_ptr<Engine::Sprite> override_sprite_;
  ImageType type_ = ImageType::Simple;
  // Kept while the type is another one, and used again when it returns to Filled.
  ImageFill fill_;
  float multiplier_ = 1;
  bool preserve_aspect_ = false;
  bool fill_center_ = true;
};

}  // namespace Engine
