// A MeshFilter holds an object's mesh; a MeshRenderer on the same object draws it.
#pragma once

#include <memory>

#include "platform/render/mesh.h"
#include "platform/render/renderer.h"

namespace Engine {

class MeshFilter : public Component {
 public:
  std::shared_ptr<Engine::Mesh> SharedMesh;

  // First replaces the mesh with a copy of this filter's own, or with a new one.
  std::shared_ptr<Engine::Mesh> Mesh();
  void SetMesh(std::shared_ptr<Engine::Mesh> mesh) { own_ = SharedMesh = std::move(mesh); }

 private:
  std::weak_ptr<Engine::Mesh> own_;
};

class MeshRenderer : public Renderer {
 public:
  Engine::Bounds LocalBounds() const override;

 private:
  const Mesh* FindMesh() const;
  void Draw(const View& view, DrawList& list) override;
};

}  // namespace Engine
