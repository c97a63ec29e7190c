// Makes the renderers on and below its object sort as one thing; their own orders then count only among themselves.
#pragma once

#include "platform/render/sorting_layer.h"
#include "platform/scene/component.h"

namespace Engine {

class SortingGroup : public Component, public Sorted {
 protected:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace Engine
