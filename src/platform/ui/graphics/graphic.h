// Something that a canvas draws and a pointer can hit. Its mesh, its material and its layout have separate dirty marks;
// what is marked is rebuilt once, before the frame is drawn. On its own it is a plain rectangle of its colour.
#pragma once

#include <memory>

#include "platform/ui/graphics/canvas_renderer.h"
#include "platform/ui/ui_component.h"

namespace Engine {

class Graphic : public UiComponent {
 public:
  Engine::Color Color() const { return color_; }
  virtual void SetColor(Engine::Color color);
  // The one that was set, or else the default one.
  virtual std::shared_ptr<Engine::Material> Material() const;
  virtual void SetMaterial(std::shared_ptr<Engine::Material> material);
  // Null unless one was set.
  const std::shared_ptr<Engine::Material>& OwnMaterial() const { return material_; }
  virtual std::shared_ptr<Texture> MainTexture() const;
  bool RaycastTarget() const { return raycast_target_; }
  void SetRaycastTarget(bool target) { raycast_target_ = target; }
  // Whether the masks above apply.
  virtual bool Maskable() const { return false; }
  CanvasRenderer& Renderer() { return renderer_; }
  // A view draws it, if it snaps to pixels, with this many screen pixels for each of its units.
  virtual void OnDrawn(float /*pixels_per_unit*/) {}

  void SetAllDirty();
  void SetVerticesDirty();
  void SetMaterialDirty();
  // Rebuilds what is marked, now.
  void Rebuild();

  // These fade the renderer's tint, which lies over the graphic's own colour. A new fade ends the one before.
  void CrossFadeColor(Engine::Color target, float seconds, bool ignore_time_scale, bool use_alpha);
  void CrossFadeAlpha(float alpha, float seconds, bool ignore_time_scale);

 protected:
  // Fills the empty builder, in the space of the rectangle.
  virtual void OnPopulateMesh(MeshBuilder& mesh);
  // Populates the renderer's first layer and runs the mesh effects over it.
  virtual void UpdateGeometry();
  virtual void UpdateMaterial();
  void ApplyMeshEffects(MeshBuilder& mesh);

  void OnEnable() override;
  void OnDisable() override;
  void OnRectChanged() override { SetVerticesDirty(); }
  void OnPropertiesAnimated() override { SetAllDirty(); }

 private:
  friend class CanvasUpdates;

  void Enqueue();
  Task<> Fade(Engine::Color target, float seconds, bool ignore_time_scale);

  Engine::Color color_ = Engine::Color::White();
  std::shared_ptr<Engine::Material> material_;
  CanvasRenderer renderer_;
  uint32_t fade_number_ = 0;
  bool raycast_target_ = true;
  bool vertices_dirty_ = true;
  bool material_dirty_ = true;
  bool queued_ = false;
};

// A graphic that masks cut.
class MaskableGraphic : public Graphic {
 public:
  bool Maskable() const override { return maskable_; }
  void SetMaskable(bool maskable) { maskable_ = maskable; }

 private:
  bool maskable_ = true;
};

}  // namespace Engine
