// Keeping one view for each entry of a list.
#pragma once

#include <vector>

#include "editor/shell/view_objects.h"

namespace Match3Editor {

// Destroys views from the end, or appends copies of `model` to `parent`, until there are `count`.
template <class View>
void ResizeViews(std::vector<Engine::Ref<View>>& views, size_t count, Engine::Ref<View> model,
                 Engine::Ref<Engine::Transform> parent) {
  while (views.size() > count) {
    const Engine::Ref<View> last = views.back();
    views.pop_back();
    Engine::DestroyImmediate(last->GetObject());
  }
  while (views.size() < count) views.push_back(ActiveCopy(model, parent));
}

}  // namespace Match3Editor
