// The base of the components that draw an object in the world: its place in the drawing order, and its materials.
//
// A subclass gives LocalBounds and Draw, and takes its paint from PaintFor. One that overrides OnEnable or OnDisable
// must call these too.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/render/draw_list.h"
#include "platform/render/drawable.h"
#include "platform/render/material.h"
#include "platform/render/sorting_layer.h"
#include "platform/scene/component.h"

namespace Engine {

class Renderer : public Component, public Sorted, private Drawable {
 public:
  using MaterialList = std::vector<std::shared_ptr<Engine::Material>>;

  SpriteMaskInteraction MaskInteraction = SpriteMaskInteraction::None;

  // A missing material is drawn as Material::Default(). Changing a shared one changes all who use it.
  std::shared_ptr<Engine::Material> SharedMaterial() const;
  void SetSharedMaterial(std::shared_ptr<Engine::Material> material);
  MaterialList SharedMaterials() const;
  void SetSharedMaterials(const MaterialList& materials);
  // These first replace the materials with copies of this renderer's own, which ends its batching with others.
  std::shared_ptr<Engine::Material> Material();
  MaterialList Materials();

  // Overrides are copied in and out. Those of one material index take the place of the whole renderer's.
  bool HasPropertyBlock() const;
  void GetPropertyBlock(MaterialPropertyBlock& block) const { block = overrides_; }
  void GetPropertyBlock(MaterialPropertyBlock& block, int32_t material_index) const;
  void SetPropertyBlock(const MaterialPropertyBlock& block) { overrides_ = block; }
  void SetPropertyBlock(const MaterialPropertyBlock& block, int32_t material_index);

  virtual Engine::Bounds LocalBounds() const = 0;
  // In world space.
  Engine::Bounds Bounds() const;

 protected:
  void OnEnable() override { SetShown(true); }
  void OnDisable() override { SetShown(false); }

  // From the space of LocalBounds: the object's, unless the geometry is in world space already.
  virtual Matrix4 ToWorld() const;
  // An index beyond the last material gives the last.
  Paint PaintFor(size_t material_index, const Texture* texture = nullptr) const;

 private:
  struct Slot {
    std::shared_ptr<Engine::Material> material;
    bool is_own_copy = false;
    MaterialPropertyBlock overrides;

    void Share(std::shared_ptr<Engine::Material> shared);
    const std::shared_ptr<Engine::Material>& Own();
  };

  std::optional<Placement> Place(const View& view) final;

  // Never empty.
  std::vector<Slot> slots_{1};
  MaterialPropertyBlock overrides_;
};

}  // namespace Engine
