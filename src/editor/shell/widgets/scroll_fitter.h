// On a scroll view's content: has the view ask its layout for the content's height, so that it scrolls only once the
// content is higher than `maxHeight`.
#pragma once

#include <algorithm>

#include "platform/ui/layout/layout_element.h"

namespace Match3Editor {

class ScrollFitter final : public Engine::UiComponent {
 public:
  void OnRectChanged() override { view->SetPreferredHeight(std::min(Box().Size().y, maxHeight)); }

  Engine::Ref<Engine::LayoutElement> view;
  float maxHeight = 0;
};

}  // namespace Match3Editor
