// Authored states of a screen that each carry their own values. An entry may apply a snapshot of another such
// component. A bad entry is logged, and the rest of its snapshot is applied all the same.
#pragma once

#include <string>

#include "animation/effects/snapshots/object_state.h"
#include "platform/base/list.h"
#include "platform/ui/layout/layout_group.h"

namespace Match3 {

using ObjectProperty = PropertyOf<EObjectProperty>;
using ObjectState = StateOf<EObjectProperty>;

class Snapshot : public SnapshotVectors {
 public:
  void Apply();
  bool IsBeingApplied() const { return applying_ > 0; }

  // An index outside a list is an OutOfRangeError.
  Engine::Vector2 GetVector2(int32_t index) const override { return Engine::At(vector2List, index); }
  Engine::Vector3 GetVector3(int32_t index) const override { return Engine::At(vector3List, index); }

  std::string key;
  std::vector<std::shared_ptr<ObjectState>> objectStates;
  std::vector<Engine::Vector2> vector2List;
  std::vector<Engine::Vector3> vector3List;
  std::vector<Engine::RectOffset> rectList;

 private:
  int32_t applying_ = 0;
};

class ObjectsStateSave : public Engine::Component {
 public:
  // A snapshot that there is not is a warning.
  void ApplyIndex(int32_t index);
  void ApplyKey(std::string_view key);

  Engine::List<std::shared_ptr<Snapshot>> snapshots = Engine::MakeList<std::shared_ptr<Snapshot>>();
};

}  // namespace Match3
