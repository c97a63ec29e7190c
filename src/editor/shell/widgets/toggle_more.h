// Shows its objects exactly while the toggle on its own object is on.
#pragma once

#include <vector>

#include "platform/ui/controls/toggle.h"

namespace Match3Editor {

class ToggleMore final : public Engine::Component {
 public:
  void UpdateVisible(bool visible) {
    for (const Engine::Ref<Engine::SceneObject> object : objects) object->SetActive(visible);
  }

  std::vector<Engine::Ref<Engine::SceneObject>> objects;

 private:
  void OnCreate() override {
    const Engine::Ref<Engine::Toggle> toggle = GetComponent<Engine::Toggle>();
    if (!toggle) return;
    UpdateVisible(toggle->IsOn());
    toggle->OnValueChanged.Add(Engine::Bind<&ToggleMore::UpdateVisible>(this));
  }
};

}  // namespace Match3Editor
