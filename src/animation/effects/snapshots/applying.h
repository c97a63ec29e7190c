// The steps of applying a snapshot that both families share.
#pragma once

#include <algorithm>

#include "animation/effects/snapshots/object_state.h"
#include "core/kit/logging/lumo_log.h"
#include "platform/base/checked.h"
#include "platform/base/errors.h"
#include "platform/base/list.h"

namespace Engine {
class LayoutGroup;
class RectTransform;
class RichText;
}  // namespace Engine

namespace LumoKit::UI {
class TextEx;
}

namespace Match3::Applying {

// An entry in the codes that the families have in common.
struct Entry {
  template <class Code>
  Entry(const PropertyOf<Code>& entry) : code(static_cast<EObjectProperty>(entry.property)), index(entry.index) {}

  EObjectProperty code;
  int32_t index;
};

// Each is false for a code that is not for its kind of target.
bool ToRectTransform(Engine::RectTransform& box, Entry entry, const SnapshotVectors& vectors);
bool ToRichText(Engine::RichText& text, Entry entry);
bool ToTextPresets(LumoKit::UI::TextEx& text, Entry entry);
bool ToLayoutGroup(Engine::LayoutGroup& group, Entry entry, const SnapshotVectors& vectors);
// Activates a scene object, or enables a component.
bool ToSwitch(Engine::Object& target, Entry entry);

// False when it is gone, or when there is nothing to set on it: a plain transform.
bool IsTarget(Engine::Ref<Engine::Object> target);

// Calls `apply` for each entry while the target lives. One that it refuses, or fails on, is logged, and the rest go on.
template <class Code, class Apply>
void EachEntry(const StateOf<Code>& state, Apply apply) {
  // A setter may run a script, which may change the state.
  const StateOf<Code> copy = state;
  for (const auto& entry : copy.properties) {
    if (!entry || !IsTarget(copy.target)) continue;
    Engine::Object& target = *copy.target;
    std::exception_ptr cause;
    try {
      if (apply(target, PropertyOf<Code>(*entry))) continue;
    } catch (...) {
      cause = std::current_exception();
    }
    const Engine::OutOfRangeError error(Engine::Format("{0}/{1}", copy.target, entry->property), cause);
    LumoKit::LumoLog::Exception(std::make_exception_ptr(error));
  }
}

// The first of that key, or null.
template <class Snapshot>
std::shared_ptr<Snapshot> Find(const Engine::List<std::shared_ptr<Snapshot>>& snapshots, std::string_view key) {
  if (!snapshots) return nullptr;
  const auto found = std::ranges::find_if(*snapshots, [&](const auto& each) { return each && each->key == key; });
  return found == snapshots->end() ? nullptr : *found;
}

template <class Snapshot>
std::shared_ptr<Snapshot> Find(const Engine::List<std::shared_ptr<Snapshot>>& snapshots, int32_t index) {
  return snapshots && index >= 0 && index < std::ssize(*snapshots) ? (*snapshots)[index] : nullptr;
}

// The same by key or index, with a warning when there is none.
template <class Save, class Key>
auto FindOrWarn(const Save& save, Key key) {
  const auto snapshot = Find(save.snapshots, key);
  if (!snapshot) {
    LumoKit::LumoLog::WarningFormat("proj/comp/> ObjectsStateSave[{0}] has no snapshot {1}{2}", save,
                                    std::is_integral_v<Key> ? "index " : "", key);
  }
  return snapshot;
}

}  // namespace Match3::Applying
