// Outlines a graphic with the material "material/UIOutlineEx". Each triangle grows by the width without stretching its
// picture, and tells the shader in uv1 and uv2 which part of the texture is its own. The colour and the width are set
// on the material, so all outlines that share it look like the one that started last.
#pragma once

#include "platform/ui/graphics/mesh_effect.h"

namespace Match3 {

class UIOutlineEx : public Engine::MeshEffect {
 public:
  void ModifyMesh(Engine::MeshBuilder& mesh) override;
  // Applies the two settings.
  void Refresh();

  Engine::Color OutlineColor = Engine::Color::White();
  int32_t OutlineWidth = 0;  // In the graphic's units.

 protected:
  void Start() override;
};

}  // namespace Match3
