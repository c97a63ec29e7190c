/*
 * Copies the vertices and triangles of the mesh unchanged into the renderer's layer when the
 * geometry is rebuilt.
 */
#include "script_api/scene/ui_mesh_renderer.h"

using namespace Engine;

namespace Match3 {

void UIMeshRenderer::SetMesh(std::shared_ptr<Engine::Mesh> mesh) {
  mesh_ = std::move(mesh);
  SetVerticesDirty();
}

void UIMeshRenderer::UpdateGeometry() {
  MeshBuilder& shown = Renderer().GetLayer().mesh;
  shown.Clear();
  // Without a mesh the layer stays empty, since it is cleared first.
  if (!mesh_) return;
  for (const Vertex& vertex : mesh_->VertexData()) shown.AddVertex(vertex);
  const std::vector<int32_t>& corners = mesh_->Triangles();
  for (size_t i = 0; i < corners.size(); i += 3) shown.AddTriangle(corners[i], corners[i + 1], corners[i + 2]);
}

}  // namespace Match3
