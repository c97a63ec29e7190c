/*
 * Keeps a renderer's materials and property overrides in slots, and works out from them the paint,
 * world bounds and drawing place. A slot holds a shared material until Own replaces it with a
 * copy, and Share puts a shared one back.
 */
#include "platform/render/renderer.h"

#include <algorithm>

#include "platform/render/camera.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/transform.h"

namespace Engine {

void Renderer::Slot::Share(std::shared_ptr<Engine::Material> shared) {
  // Setting the material that is already there keeps the mark. Writing back what Material()
  // returned therefore does not cause a second copy.
  if (shared != material) is_own_copy = false;
  material = std::move(shared);
}

const std::shared_ptr<Material>& Renderer::Slot::Own() {
  // The exchange sets the mark and returns its old value, so later calls give the same copy. An
  // empty slot gets a copy of the default material.
  if (!std::exchange(is_own_copy, true)) material = (material ? material : Engine::Material::Default())->Copy();
  return material;
}

std::shared_ptr<Material> Renderer::SharedMaterial() const { return slots_[0].material; }

void Renderer::SetSharedMaterial(std::shared_ptr<Engine::Material> material) { slots_[0].Share(std::move(material)); }

Renderer::MaterialList Renderer::SharedMaterials() const {
  MaterialList materials;
  for (const Slot& slot : slots_) materials.push_back(slot.material);
  return materials;
}

void Renderer::SetSharedMaterials(const MaterialList& materials) {
  // An empty list still leaves one slot, with no material. Slots cut off here lose their overrides
  // too.
  slots_.resize(std::max<size_t>(materials.size(), 1));
  for (size_t i = 0; i < slots_.size(); ++i) slots_[i].Share(i < materials.size() ? materials[i] : nullptr);
}

std::shared_ptr<Material> Renderer::Material() { return slots_[0].Own(); }

Renderer::MaterialList Renderer::Materials() {
  for (Slot& slot : slots_) slot.Own();
  return SharedMaterials();
}

bool Renderer::HasPropertyBlock() const {
  return !overrides_.IsEmpty() ||
         std::ranges::any_of(slots_, [](const Slot& slot) { return !slot.overrides.IsEmpty(); });
}

void Renderer::GetPropertyBlock(MaterialPropertyBlock& block, int32_t material_index) const {
  block = At(slots_, material_index).overrides;
}

void Renderer::SetPropertyBlock(const MaterialPropertyBlock& block, int32_t material_index) {
  At(slots_, material_index).overrides = block;
}

Matrix4 Renderer::ToWorld() const { return GetTransform().LocalToWorld(); }

Bounds Renderer::Bounds() const {
  const Engine::Bounds local = LocalBounds();
  const Matrix4 to_world = ToWorld();
  Engine::Bounds world{to_world.MultiplyPoint(local.center)};
  // Adds up how far each local axis reaches along the world axes, signs removed. A square with
  // extents of 1, turned by 45 degrees, gets 0.71 + 0.71 = 1.41 in x and in y.
  for (int32_t axis = 0; axis < 3; ++axis) {
    const Vector3 reach = to_world.columns[axis].XYZ() * local.extents[axis];
    world.extents += Vector3::Max(reach, -reach);
  }
  return world;
}

Paint Renderer::PaintFor(size_t material_index, const Texture* texture) const {
  // With two slots, index 5 gives slot 1. The subtraction cannot wrap, as there is always a slot.
  const Slot& slot = slots_[std::min(material_index, slots_.size() - 1)];
  const MaterialPropertyBlock& overrides = slot.overrides.IsEmpty() ? overrides_ : slot.overrides;
  // These pointers refer into the slots, so the paint must not outlive a change to them.
  return {slot.material.get(), texture, overrides.IsEmpty() ? nullptr : &overrides};
}

std::optional<Placement> Renderer::Place(const View& view) {
  if (!view.camera || !view.camera->SeesLayer(GetObject().Layer())) return std::nullopt;
  const Transform& transform = GetTransform();
  // The first material alone decides the queue, even when there are several.
  const int32_t queue = slots_[0].material ? slots_[0].material->RenderQueue() : Engine::Material::kDefaultRenderQueue;
  return Placement{SortingLayerID, SortingOrder, queue, transform.Position(), &transform, MaskInteraction};
}

}  // namespace Engine
