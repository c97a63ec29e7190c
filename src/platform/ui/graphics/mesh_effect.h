// Rewrites the mesh of the graphic on its object at each rebuild, in the order of the components. An effect is called
// even while it is disabled: one that should then do nothing asks IsActive().
#pragma once

#include "platform/ui/graphics/graphic.h"

namespace Engine {

class MeshEffect : public UiComponent {
 public:
  virtual void ModifyMesh(MeshBuilder& mesh) = 0;
  // Empty when the object has none.
  Ref<Graphic> TargetGraphic() { return GetComponent<Graphic>(); }

 protected:
  void SetVerticesDirty() {
    if (const auto graphic = TargetGraphic()) graphic->SetVerticesDirty();
  }

  void OnEnable() override { SetVerticesDirty(); }
  void OnDisable() override { SetVerticesDirty(); }
  // The mesh has been through it even if it was disabled.
  void OnDestroy() override { SetVerticesDirty(); }
  void OnPropertiesAnimated() override { SetVerticesDirty(); }
};

}  // namespace Engine
