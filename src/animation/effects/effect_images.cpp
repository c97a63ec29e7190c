/*
 * Adjusts what the base image produces: one class rewrites the UVs of the finished mesh, the other
 * sets a texture on its own copy of the material. Both overrides therefore call the base method
 * first.
 */
#include "animation/effects/effect_images.h"

namespace Match3 {

using namespace Engine;

std::shared_ptr<Texture> LayeredImage::MainTexture() const {
  return colorSprite ? colorSprite->Texture() : Texture2D::WhiteTexture();
}

void LayeredImage::OnPopulateMesh(MeshBuilder& mesh) {
  Image::OnPopulateMesh(mesh);
  const Rect rect = Box().Rect();
  const Vector4 area = colorSprite ? colorSprite->OuterUV() : Vector4{};
  for (Vertex& vertex : mesh.Vertices()) {
    // A vertex halfway across, with a sprite area from 0.2 to 0.6, gets 0.4. The old x and y are
    // read before the assignment replaces them.
    vertex.uv0 = {Mathf::Lerp(area.x, area.z, Mathf::InverseLerp(rect.x, rect.XMax(), vertex.position.x)),
                  Mathf::Lerp(area.y, area.w, Mathf::InverseLerp(rect.y, rect.YMax(), vertex.position.y)), vertex.uv0.x,
                  vertex.uv0.y};
  }
}

void UfxFlowing::SetEffect(std::shared_ptr<Texture> texture) {
  // The material itself receives the texture in UpdateMaterial.
  if (Change(m_Texture, texture)) SetAllDirty();
}

void UfxFlowing::Start() {
  _material = Material()->Copy();
  SetMaterial(_material);
}

void UfxFlowing::UpdateMaterial() {
  Image::UpdateMaterial();
  // Before the start, and without one of its own, the material belongs to others too.
  if (_material && OwnMaterial()) OwnMaterial()->SetTexture("_SecoTex", m_Texture);
}

}  // namespace Match3
