// How scripts choose among several components of one kind on an object.
#pragma once

#include <string>
#include <string_view>

#include "platform/scene/scene_object.h"

namespace Match3::Animation {

// The first on the same object whose `id` is `wanted`; the one that was asked when there is none.
template <class T>
Engine::Ref<T> FindById(T& asked, std::string T::* id, std::string_view wanted) {
  for (const Engine::Ref<T> candidate : asked.template GetComponents<T>()) {
    if (*candidate.*id == wanted) return candidate;
  }
  return asked;
}

}  // namespace Match3::Animation
