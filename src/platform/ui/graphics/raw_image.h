// A whole texture, or a part of one, in a rectangle: for pictures that are no sprites, such as videos and render
// targets.
#pragma once

#include "platform/ui/graphics/graphic.h"

namespace Engine {

class RawImage : public MaskableGraphic {
 public:
  const std::shared_ptr<Engine::Texture>& Texture() const { return texture_; }
  void SetTexture(std::shared_ptr<Engine::Texture> texture) {
    if (Change(texture_, texture)) SetMaterialDirty();
  }
  Rect UvRect() const { return uv_; }
  void SetUvRect(Rect uv) {
    if (Change(uv_, uv)) SetVerticesDirty();
  }

  std::shared_ptr<Engine::Texture> MainTexture() const override { return texture_ ? texture_ : Graphic::MainTexture(); }

 protected:
  void OnPopulateMesh(MeshBuilder& mesh) override {
    mesh.AddQuad(EdgesOf(Box().Rect()), EdgesOf(uv_), Color32::From(Color()));
  }

 private:
  std::shared_ptr<Engine::Texture> texture_;
  Rect uv_{0, 0, 1, 1};
};

}  // namespace Engine
