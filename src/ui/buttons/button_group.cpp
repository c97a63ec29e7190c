#include "ui/buttons/button_group.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/ui/controls/button.h"

namespace LumoKit::UI {

using namespace Engine;

void ButtonGroup::OnCreate() {
  if (!container) {
    if (GetObject().Children().empty()) return LumoLog::Error("err/> ButtonGroup, child transform is 0");
    container = GetObject().Children().front().get();
  }
  if (container->ActiveInHierarchy()) {
    for (const auto& button : container->GetComponentsInChildren<Engine::Button>()) {
      button->OnClick.Add(Guarded(this, [this, object = Ref(button->GetObject())] { OnSubButtonClicked(object); }));
    }
  }
  container->SetActive(isOn);
  if (const auto body = GetComponent<Engine::Button>()) body->OnClick.Add(Bind<&ButtonGroup::OnBodyToggle>(this));
}

void ButtonGroup::OnBodyToggle() {
  if (isToggle) container->SetActive(!container->ActiveSelf());
}

void ButtonGroup::OnSubButtonClicked(Ref<SceneObject> button) {
  if (button && onClick) onClick->Invoke(button, button->GetComponent<ComponentIdentity>());
}

}  // namespace LumoKit::UI
