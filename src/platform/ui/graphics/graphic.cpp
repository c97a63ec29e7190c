/*
 * Setters only mark what is out of date and queue the graphic; Rebuild later redoes the marked
 * parts and writes them to the renderer's first layer. Several changes before a rebuild therefore
 * cost one. Fades take another path: a coroutine changes the renderer's tint, which needs no
 * rebuild.
 */
#include "platform/ui/graphics/graphic.h"

#include "platform/scene/time.h"
#include "platform/scene/waits.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/graphics/mesh_effect.h"
#include "platform/ui/hierarchy.h"

namespace Engine {

void Graphic::SetColor(Engine::Color color) {
  if (Change(color_, color)) SetVerticesDirty();
}

std::shared_ptr<Material> Graphic::Material() const { return material_ ? material_ : Material::Default(); }

void Graphic::SetMaterial(std::shared_ptr<Engine::Material> material) {
  if (Change(material_, material)) SetMaterialDirty();
}

std::shared_ptr<Texture> Graphic::MainTexture() const {
  auto texture = material_ ? material_->MainTexture() : nullptr;
  return texture ? texture : Texture2D::WhiteTexture();
}

void Graphic::SetAllDirty() {
  SetLayoutDirty();
  SetVerticesDirty();
  SetMaterialDirty();
}

void Graphic::SetVerticesDirty() {
  vertices_dirty_ = true;
  Enqueue();
}

void Graphic::SetMaterialDirty() {
  material_dirty_ = true;
  Enqueue();
}

void Graphic::Enqueue() {
  // The flag keeps the graphic from being queued twice. An inactive one just keeps its marks, and
  // OnEnable marks everything again.
  if (IsActive() && Change(queued_, true)) CanvasUpdates::Shared().Enqueue(*this);
}

void Graphic::Rebuild() {
  // Each mark is cleared before the work, so one that is set during the work is not lost.
  if (std::exchange(vertices_dirty_, false)) UpdateGeometry();
  if (std::exchange(material_dirty_, false)) UpdateMaterial();
}

void Graphic::OnPopulateMesh(MeshBuilder& mesh) {
  mesh.AddQuad(EdgesOf(Box().Rect()), {0, 0, 1, 1}, Color32::From(color_));
}

void Graphic::UpdateGeometry() {
  MeshBuilder& mesh = renderer_.GetLayer().mesh;
  mesh.Clear();
  const Vector2 size = Box().Size();
  // A rectangle with a negative side leaves the mesh empty, though the effects still run on it.
  if (size.x >= 0 && size.y >= 0) OnPopulateMesh(mesh);
  ApplyMeshEffects(mesh);
}

void Graphic::ApplyMeshEffects(MeshBuilder& mesh) {
  ForEachComponent<MeshEffect>(Box(), [&](MeshEffect& effect) { effect.ModifyMesh(mesh); });
}

void Graphic::UpdateMaterial() {
  CanvasRenderer::Layer& layer = renderer_.GetLayer();
  layer.material = Material();
  layer.texture = MainTexture();
}

void Graphic::CrossFadeColor(Engine::Color target, float seconds, bool ignore_time_scale, bool use_alpha) {
  if (!use_alpha) target.a = renderer_.Tint.a;
  // Outdates a fade that is still running, even when the new tint is set at once below.
  ++fade_number_;
  if (seconds > 0 && IsActive() && target != renderer_.Tint) {
    StartCoroutine(Fade(target, seconds, ignore_time_scale));
  } else {
    renderer_.Tint = target;
  }
}

void Graphic::CrossFadeAlpha(float alpha, float seconds, bool ignore_time_scale) {
  CrossFadeColor(renderer_.Tint.WithAlpha(alpha), seconds, ignore_time_scale, true);
}

Task<> Graphic::Fade(Engine::Color target, float seconds, bool ignore_time_scale) {
  const uint32_t number = fade_number_;
  const Engine::Color start = renderer_.Tint;
  // Also when it is hidden in the middle, which ends the task.
  const ScopeExit finish([self = Ref(this), number, target] {
    // A fade that a newer one has replaced must not write its own target over it.
    if (self && self->fade_number_ == number) self->renderer_.Tint = target;
  });
  for (float elapsed = 0; elapsed < seconds;) {
    co_await NextFrame();
    if (number != fade_number_) co_return;
    elapsed += ignore_time_scale ? Time::UnscaledDeltaTime() : Time::DeltaTime();
    // The last frame may carry the elapsed time past the duration; the exit handler above then
    // sets the exact target.
    renderer_.Tint = Color::Lerp(start, target, elapsed / seconds);
  }
}

void Graphic::OnEnable() {
  Box().Parts.graphic = this;
  SetAllDirty();
}

void Graphic::OnDisable() {
  Box().Parts.graphic = nullptr;
  // The box has room for one graphic. If others on the object are still active, the last one
  // visited takes the place.
  ForEachEnabled<Graphic>(Box(), [&](Graphic& other) {
    if (other.IsActive()) Box().Parts.graphic = &other;
  });
  SetLayoutDirty();
}

}  // namespace Engine
