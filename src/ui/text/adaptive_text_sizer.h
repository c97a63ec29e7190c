// Makes the box of the TextEx beside it as wide as the text, up to a limit; beyond that the font shrinks to fit. It
// owns the text's font size, which it reads once, at creation. Without a text it does nothing.
#pragma once

#include <string>

#include "platform/base/vector.h"
#include "platform/scene/component.h"
#include "platform/scene/task.h"

namespace Engine {
class LayoutGroup;
}

namespace LumoKit::UI {

class TextEx;

class AdaptiveTextSizer : public Engine::Component {
 public:
  // Measures, unless both text and box are as they were after the last time.
  void UpdateTextSize();
  // Measures any text but the empty one.
  void ForceUpdate();
  // Measures now, and twice more while the layouts round it settle.
  void SetTextAndUpdate(const std::string& text);

  float maxWidth = 300;
  bool continuousUpdate = false;  // Looks at the box in every frame, and not only at the text.
  float updateDelay = 0.1f;       // From the first frame to a forced measurement.
  bool forceLayoutRefresh = true;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void Start() override { StartCoroutine(DelayedUpdate()); }

 private:
  void Update() override;
  void ForceLayoutRefresh();
  void RebuildLayouts(bool canvases);
  Engine::Task<> DelayedUpdate();
  Engine::Task<> RefreshNextFrame();
  Engine::Task<> DelayedForceUpdate();

  Engine::Ref<TextEx> textComponent;
  Engine::Ref<Engine::LayoutGroup> parentLayoutGroup;
  float originalFontSize = 0;
  std::string lastText;
  Engine::Vector2 lastSize;
  bool isInitialized = false;
};

}  // namespace LumoKit::UI
