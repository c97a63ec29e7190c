// Whatever the farm does to an object may run scripts, and those may change the list that is being walked.
#pragma once

#include "platform/base/list.h"

namespace Match3::Mainland {

// The elements as they are now; none of an absent list.
template <class T>
std::vector<T> CopyOf(const Engine::List<T>& list) {
  return list ? *list : std::vector<T>();
}

}  // namespace Match3::Mainland
