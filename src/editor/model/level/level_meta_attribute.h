// How the configuration dialog shows a field or a record. It is an attribute of their type descriptions:
//
//   field->attributes.Find<LevelMetaAttribute>()
#pragma once

#include <cstdint>
#include <string_view>

namespace Match3Editor {

enum class LevelMetaAttributeType {
  UNKNOWN,
  NUMBER,
  ITEM_ARRAY,      // Element ids.
  ITEM_NUM_ARRAY,  // Pairs of an element id and a number.
  ITEM_SELECTOR,   // One element id.
  GROUP,
  ARRAY,  // Records.
  SPAWN,  // Spawn configurations, each in a dialog of its own.
  OBJECT,
  ORDER_TARGETS,
};

struct LevelMetaAttribute {
  std::string_view DisplayName = {};  // When empty, the field's name is shown.
  LevelMetaAttributeType Type = LevelMetaAttributeType::UNKNOWN;
  bool WithTitle = false;
  std::string_view SpecialType = {};
  bool filterTargetItem = false;  // The picker offers only elements that can be targets.
  bool filterDropItem = false;    // The picker offers only elements that can drop.
  bool filterDance = false;       // Only in dance levels.
  bool FilterOrder = false;       // Only in order levels.
  bool HideInOrder = false;
  int32_t DefaultIntValue = 100;  // The number of a newly picked element.
  float DefaultFloatValue = -1;   // When positive, the width of the number's field.
};

}  // namespace Match3Editor
