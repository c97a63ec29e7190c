// Plain pictures of the elements, by element name, with a pool of spare copies for each.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "editor/model/bus/pool.h"
#include "platform/base/ordered_map.h"
#include "platform/scene/scene_object.h"

namespace Match3Editor {

class ElementsPool {
 public:
  using Element = Engine::Ref<Engine::SceneObject>;

  ElementsPool() = default;
  // Two templates of one name are an error.
  explicit ElementsPool(const std::vector<Element>& templates);

  // Both give an active object, or none for an unknown name. New never takes a spare one.
  Element Generate(std::string_view name);
  Element New(std::string_view name) const;
  // An object whose name has no pool is left alone.
  void Recycle(Element element);

 private:
  Engine::OrderedMap<std::string, Element> templates_;
  Engine::OrderedMap<std::string, Pool<Element>> pools_;
};

}  // namespace Match3Editor
