// What the debug console shows: values to read and edit, and buttons, in containers that may change at any time.
#pragma once

#include <vector>

#include "platform/base/event.h"
#include "platform/reflect/type.h"

namespace Engine {

// A button when it has `run`; otherwise a value, which is read-only without `set`. Their errors are logged.
struct DebugOption {
  const std::string& Label() const { return display_name.empty() ? name : display_name; }
  // Has the console read the value again.
  void NotifyChanged() { ++revision; }

  std::string name;
  std::string category;
  int32_t sort_priority = 0;  // Lowest first, within the category.
  std::string display_name;
  // A boolean gets a switch, an enumeration a list, and anything else a text field.
  const Type* type = nullptr;
  Delegate<Value()> get;
  Action<const Value&> set;
  Action<> run;
  uint32_t revision = 0;
};

class OptionContainer {
 public:
  using Option = std::shared_ptr<DebugOption>;

  const std::vector<Option>& Options() const { return options_; }
  // Both ignore an option that is as they would leave it.
  void Add(const Option& option);
  void Remove(const Option& option);

  Event<> Changed;

 private:
  std::vector<Option> options_;
};

}  // namespace Engine
