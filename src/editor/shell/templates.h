// The children of this object by name: templates that any window may copy.
#pragma once

#include <string>
#include <string_view>

#include "platform/base/ordered_map.h"
#include "platform/scene/component.h"

namespace Match3Editor {

class Templates final : public Engine::Component {
 public:
  // A MissingKeyError when there is none.
  static Engine::Ref<Engine::SceneObject> GetTemplateObject(std::string_view name);
  // Empty when there is none.
  static Engine::Ref<Engine::SceneObject> TryGetTemplateObject(std::string_view name);

 private:
  void OnCreate() override;

  Engine::OrderedMap<std::string, Engine::Ref<Engine::SceneObject>> template_map_;
};

}  // namespace Match3Editor
