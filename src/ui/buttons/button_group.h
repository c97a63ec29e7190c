// Turns the toolkit buttons below a container into one event. It binds those that are active when it is created, and
// no others ever. A toolkit button on its own object can fold the container in and out.
#pragma once

#include "platform/scene/scene_object.h"
#include "ui/buttons/component_identity.h"
#include "ui/shared_event.h"

namespace LumoKit::UI {

class ButtonGroup : public Engine::Component {
 public:
  bool isOn = true;                            // Whether the container starts out shown.
  bool isToggle = false;                       // Whether the own button shows and hides it.
  Engine::Ref<Engine::SceneObject> container;  // By default the first child.
  // With the button's object and its identity, if it has one.
  SharedEvent<Engine::Ref<Engine::SceneObject>, Engine::Ref<ComponentIdentity>> onClick = kNoListeners;

 protected:
  void OnCreate() override;

 private:
  void OnBodyToggle();
  void OnSubButtonClicked(Engine::Ref<Engine::SceneObject> button);
};

}  // namespace LumoKit::UI
