/*
 * Spreads one fade value over a set of renderers. The component writes to meshes and sprites, and
 * can let a tween call its setter, with at most one tween held at a time. The modifier has no
 * tween and writes to each material slot.
 */
#include "farm/materials/fades.h"

#include <algorithm>

#include "platform/motion/tween/tween_engine.h"
#include "platform/render/sprite_renderer.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

MaterialPropertyBlock FadeOverride(float fade) {
  MaterialPropertyBlock block;
  block.SetFloat("_Fade", fade);
  return block;
}

}  // namespace

void PelkRendererFade::SetFade(float fade) {
  _fade = fade;
  for (const Ref<Renderer> mesh : meshRenderers) {
    if (mesh) mesh->SetPropertyBlock(FadeOverride(fade));
  }
  for (const Ref<SpriteRenderer> sprite : spriteRenderers) {
    if (sprite) sprite->Color.a = fade;
  }
}

void PelkRendererFade::Reset() {
  // The tween must go first, or its next update would overwrite the full fade.
  StopFade(false);
  SetFade(1);
}

void PelkRendererFade::StartFade(float from, float to, float duration, Action<> on_complete) {
  StopFade(false);
  _tween = TweenEngine::A().Between(from, to, duration, Bind<&PelkRendererFade::SetFade>(this));
  _tween.SetTarget(this).OnComplete(on_complete);
}

// The member is emptied before the kill, so a completion callback may start a new fade without its
// tween being lost.
void PelkRendererFade::StopFade(bool complete) { std::exchange(_tween, {}).Kill(complete); }

void RendererMaterialModifier::SetFade(float fade) {
  fade_ = fade;
  const MaterialPropertyBlock block = FadeOverride(fade);
  for (const Ref<Renderer> renderer : renderers_) {
    // A missing renderer counts as having no materials, which skips the inner loop.
    const auto materials = static_cast<int32_t>(renderer ? renderer->SharedMaterials().size() : 0);
    for (int32_t index = 0; index < materials; ++index) renderer->SetPropertyBlock(block, index);
  }
}

void RendererMaterialModifier::Add(Ref<Renderer> renderer) {
  if (std::ranges::find(renderers_, renderer) == renderers_.end()) renderers_.push_back(renderer);
}

void RendererMaterialModifier::AddRange(const Renderers& renderers) {
  for (const Ref<Renderer> renderer : renderers) Add(renderer);
}

}  // namespace Match3::Mainland
