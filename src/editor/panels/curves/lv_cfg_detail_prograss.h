// The bar chart of a step-progress curve: one bar for each step.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/ui/graphics/image.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

class LvCfgDetailPrograssItem final : public Engine::Component {
 public:
  // The height of the bar for the value 1.
  static constexpr float kFullHeight = 600;

  void SetData(float value, int32_t step);

  Engine::Ref<Engine::TextGraphic> prograssText;
  Engine::Ref<Engine::TextGraphic> stepText;
  Engine::Ref<Engine::RectTransform> prograssRect;
  Engine::Ref<Engine::Image> prograssImage;
};

class LvCfgDetailPrograss final : public Engine::Component {
 public:
  void SetData(const std::vector<float>& detail);

  Engine::Ref<LvCfgDetailPrograssItem> prograssItemMeta;
  Engine::Ref<Engine::Transform> prograssContainer;

 private:
  std::vector<Engine::Ref<LvCfgDetailPrograssItem>> bars_;
};

}  // namespace Match3Editor
