/*
 * Keeps options in the order added, compared by pointer, and raises Changed after an Add or Remove
 * that altered the list.
 */
#include "platform/vendor/console/debug_option.h"

#include <algorithm>

namespace Engine {

void OptionContainer::Add(const Option& option) {
  if (std::ranges::find(options_, option) != options_.end()) return;
  options_.push_back(option);
  Changed.Invoke();
}

void OptionContainer::Remove(const Option& option) {
  if (std::erase(options_, option) > 0) Changed.Invoke();
}

}  // namespace Engine
