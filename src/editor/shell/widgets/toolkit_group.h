// A titled group of element views, in the palette and in the element picker.
#pragma once

#include <string>

#include "editor/shell/view_objects.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

class ToolkitGroup final : public Engine::Component {
 public:
  void SetName(const std::string& name) { groupName->SetText(name); }
  void AddChild(Engine::Transform& child, bool world_position_stays) {
    child.SetParent(groupRoot, world_position_stays);
  }
  void ClearChildren() { DestroyChildren(*groupRoot); }

  Engine::Ref<Engine::TextGraphic> groupName;
  Engine::Ref<Engine::Transform> groupRoot;
};

}  // namespace Match3Editor
