// The step-progress tool's toasts and its waiting overlay.
#pragma once

#include <string>

#include "platform/scene/task.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

class LvCfgToastItem final : public Engine::Component {
 public:
  void SetText(const std::string& message) { text->SetText(message); }
  void FadeOut(float duration);

  Engine::Ref<Engine::TextGraphic> text;
  Engine::Ref<Engine::CanvasGroup> canvasGroup;
};

// Each toast is a copy of its own, so several can show at once.
class LvCfgToastPanel final : public Engine::Component {
 public:
  Engine::Ref<LvCfgToastItem> toastItemMeta;
  Engine::Ref<Engine::Transform> toastItemContainer;

 private:
  void OnCreate() override;
  Engine::Task<> ShowToast(std::string message);
};

// A switch, not a counter: one hide ends any number of shows.
class LvCfgWaitingPanel final : public Engine::Component {
 public:
  Engine::Ref<Engine::Transform> loadingIcon;
  Engine::Ref<Engine::SceneObject> root;

 private:
  void OnCreate() override;
  void Start() override;
  void Show() { root->SetActive(true); }
  void Hide() { root->SetActive(false); }
};

}  // namespace Match3Editor
