// A graphic that draws a given mesh, as it is, in place of its rectangle.
#pragma once

#include "platform/render/mesh.h"
#include "platform/ui/graphics/graphic.h"

namespace Match3 {

class UIMeshRenderer : public Engine::MaskableGraphic {
 public:
  const std::shared_ptr<Engine::Mesh>& Mesh() const { return mesh_; }
  void SetMesh(std::shared_ptr<Engine::Mesh> mesh);

 protected:
  void UpdateGeometry() override;

 private:
  std::shared_ptr<Engine::Mesh> mesh_;
};

}  // namespace Match3
