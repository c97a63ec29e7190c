/*
 * Takes over the player's texture in LateUpdate, rebuilding the mesh only when that texture is
 * another one; without a texture the mesh stays empty.
 */
#include "platform/vendor/video/video_display.h"

#include "platform/render/texture.h"

namespace Engine {

void VideoDisplay::OnPopulateMesh(MeshBuilder& mesh) {
  if (Texture()) RawImage::OnPopulateMesh(mesh);
}

void VideoDisplay::LateUpdate() {
  const auto frames = Player ? Player->Texture() : nullptr;
  if (frames == Texture()) return;
  SetTexture(frames);
  SetVerticesDirty();
}

}  // namespace Engine
