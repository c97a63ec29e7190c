// The base of the editor's windows. Each operation raises its event, also when the window was in that state already.
#pragma once

#include "platform/base/event.h"
#include "platform/scene/scene_object.h"

namespace Match3Editor {

class UINode : public Engine::Component {
 public:
  void Show() {
    GetObject().SetActive(true);
    Shown.Invoke();
  }

  void Hide() {
    GetObject().SetActive(false);
    Hidden.Invoke();
  }

  void Close() {
    Closed.Invoke();
    Engine::Destroy(GetObject());
  }

  Engine::Event<> Shown;
  Engine::Event<> Hidden;
  Engine::Event<> Closed;
};

}  // namespace Match3Editor
