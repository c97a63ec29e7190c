/*
 * Hands each sub-mesh of the object's MeshFilter to the draw list with the paint of the same
 * index; without a filter or a mesh, nothing is drawn and the bounds are the default ones.
 */
#include "platform/render/mesh_renderer.h"

#include "platform/scene/scene_object.h"

namespace Engine {

std::shared_ptr<Mesh> MeshFilter::Mesh() {
  if (!SharedMesh) SetMesh(std::make_shared<Engine::Mesh>());
  // SetMesh records what it stores in own_. A mesh assigned straight to SharedMesh differs from
  // that and is copied once; later calls return the same copy.
  if (SharedMesh != own_.lock()) SetMesh(SharedMesh->Copy());
  return SharedMesh;
}

const Mesh* MeshRenderer::FindMesh() const {
  const Ref<MeshFilter> filter = GetComponent<MeshFilter>();
  return filter ? filter->SharedMesh.get() : nullptr;
}

Bounds MeshRenderer::LocalBounds() const { return FindMesh() ? FindMesh()->Bounds() : Engine::Bounds{}; }

void MeshRenderer::Draw(const View&, DrawList& list) {
  const Mesh* mesh = FindMesh();
  for (int32_t i = 0; mesh && i < mesh->SubMeshCount(); ++i) {
    list.Add(PaintFor(i), mesh->VertexData(), mesh->Triangles(i), ToWorld());
  }
}

}  // namespace Engine
