// What both families of snapshots are made of. `Code` is the family's enumeration.
#pragma once

#include <memory>
#include <vector>

#include "animation/effects/snapshots/property_codes.h"
#include "platform/base/ref.h"
#include "platform/base/vector.h"

namespace Match3 {

template <class Code>
struct PropertyOf {
  Code property = Code::Empty;
  // By the code: a flag, a number, an enumeration's value, or an index into a list of values or of presets.
  int32_t index = 0;
};

template <class Code>
struct StateOf {
  Engine::Ref<Engine::Object> target;  // A scene object or a component; skipped once it is gone.
  std::vector<std::shared_ptr<PropertyOf<Code>>> properties;
};

// Where entries find their vectors.
struct SnapshotVectors {
  virtual ~SnapshotVectors() = default;
  virtual Engine::Vector2 GetVector2(int32_t index) const = 0;
  virtual Engine::Vector3 GetVector3(int32_t index) const = 0;
};

}  // namespace Match3
