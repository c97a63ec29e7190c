// Two images that feed a second picture to their material.
#pragma once

#include "platform/ui/graphics/image.h"

namespace Match3 {

// Its main texture is that of a colour sprite, stretched over the whole rectangle: the first UV channel has the
// coordinates in that sprite in x and y, and those in the image's own sprite in z and w.
class LayeredImage : public Engine::Image {
 public:
  std::shared_ptr<Engine::Texture> MainTexture() const override;

  std::shared_ptr<Engine::Sprite> colorSprite;

 protected:
  void OnPopulateMesh(Engine::MeshBuilder& mesh) override;
};

// When it starts it takes a copy of its material, whose "_SecoTex" is the effect texture from then on.
class UfxFlowing : public Engine::Image {
 public:
  const std::shared_ptr<Engine::Texture>& Effect() const { return m_Texture; }
  void SetEffect(std::shared_ptr<Engine::Texture> texture);

 protected:
  void Start() override;
  void UpdateMaterial() override;

 private:
  std::shared_ptr<Engine::Texture> m_Texture;
  std::shared_ptr<Engine::Material> _material;
};

}  // namespace Match3
