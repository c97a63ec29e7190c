// Two graphics that lay a nine-sliced frame over a larger rectangle than their own, and draw the part that is inside
// their own. A border counts one unit a pixel, and does not shrink to fit.
#pragma once

#include "platform/ui/graphics/image.h"

namespace LumoKit::UI {

// The frame lies over the target image, or else over the canvas. The second UV channel runs from 0 to 1 across its own
// rectangle, for a material such as "UI/AlphaMasked".
class PartialSliced9 : public Engine::MaskableGraphic {
 public:
  // The main sprite's, never the target's.
  std::shared_ptr<Engine::Texture> MainTexture() const override;

  Engine::Ref<Engine::Image> target;  // Its sprite, if it has one, gives the slicing.
  std::shared_ptr<Engine::Sprite> mainSprite;
  std::shared_ptr<Engine::Sprite> alphaSprite;  // Shaders read its texture as _AlphaTex.

 protected:
  void OnPopulateMesh(Engine::MeshBuilder& mesh) override;
  void UpdateMaterial() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  std::optional<Engine::Rect> Frame() const;
  void FollowFrame();

  std::optional<Engine::Rect> followed_frame_;
};

// A sliced image whose frame is as large as it would be if its anchors spanned the parent, from its own lower left
// corner: a progress bar that is cut off and not squeezed.
class TruncatedSliced9 : public Engine::Image {
 protected:
  void OnPopulateMesh(Engine::MeshBuilder& mesh) override;
};

}  // namespace LumoKit::UI
