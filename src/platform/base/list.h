// A list with identity: it may be absent, and all who hold it, scripts included, see the same elements.
#pragma once

#include <initializer_list>
#include <memory>
#include <vector>

namespace Engine {

template <class T>
using List = std::shared_ptr<std::vector<T>>;

template <class T>
List<T> MakeList(std::vector<T> elements = {}) {
  return std::make_shared<std::vector<T>>(std::move(elements));
}

template <class T>
List<T> MakeList(std::initializer_list<T> elements) {
  return std::make_shared<std::vector<T>>(elements);
}

}  // namespace Engine
