// Outlines a graphic with a copy of the material "material/UIOutlineEx", on which it sets the colour and the width.
// Each triangle grows by the width without stretching its picture, and tells the shader in uv1 and uv2 which part of
// the texture is its own. It does not grow where the picture goes on in the next one, as within a sliced image.
#pragma once

#include "platform/ui/graphics/mesh_effect.h"

namespace Match3 {

class UIOutlineEx : public Engine::MeshEffect {
 public:
  void ModifyMesh(Engine::MeshBuilder& mesh) override;
  // Applies the two settings.
  void Refresh();

  Engine::Color OutlineColor = Engine::Color::White();
  // In the graphic's units. The outline stays while the component is disabled: destroy it to take that away.
  int32_t OutlineWidth = 0;

 protected:
  void Start() override;
  void OnDestroy() override;

 private:
  bool started_ = false;
};

}  // namespace Match3
