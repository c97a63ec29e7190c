// What the shell needs of the windows that are built on it. Each interface is implemented by one component below the
// window root, and described with Implements.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "editor/model/level/item_property.h"
#include "editor/model/level/level_config.h"
#include "editor/shell/level_editor.h"
#include "platform/scene/task.h"

namespace Match3Editor {

// The side bar's editor of element records.
class PropertyEditor {
 public:
  virtual ~PropertyEditor() = default;
  // Edits the records in place. It switches its object on or off, as the first has properties to edit or not.
  virtual void SetProperties(const std::vector<ItemPtr>& properties, bool show_extra_properties) = 0;
};

class ConfigEditor {
 public:
  virtual ~ConfigEditor() = default;
  // Answers "SAVE" when it has changed the rules.
  virtual Engine::Task<std::string> EditConfig(std::shared_ptr<LevelConfig> config) = 0;
  // Whether closing it now would lose something.
  virtual bool HasEdits() const = 0;
};

// The body of "UseStepEnableChanged", by shared_ptr: the curve that test play is to use.
struct UseStepData {
  bool useStepOffset = false;
  int32_t currStepOffset = kNoStepOffset;
  Engine::List<float> prograss;
};

}  // namespace Match3Editor
