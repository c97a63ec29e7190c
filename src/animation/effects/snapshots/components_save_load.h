// Authored states of a screen whose vectors, colours, sprites and materials lie in one storage. A bad entry is logged,
// and the rest of its snapshot is applied all the same.
#pragma once

#include <optional>
#include <string>

#include "animation/effects/snapshots/object_state.h"
#include "platform/base/list.h"
#include "platform/render/material.h"
#include "platform/render/sprite.h"
#include "platform/scene/component.h"

namespace Match3 {

class ComponentsSaveLoad : public Engine::Component {
 public:
  using ObjectProperty = PropertyOf<EStoredProperty>;
  using ObjectState = StateOf<EStoredProperty>;

  // An index outside a list gives zero, white or nothing.
  struct Storage : SnapshotVectors {
    Engine::Vector2 GetVector2(int32_t index) const override;
    Engine::Vector3 GetVector3(int32_t index) const override;
    Engine::Color GetColor(int32_t index) const;
    std::shared_ptr<Engine::Sprite> GetSprite(int32_t index) const;
    std::shared_ptr<Engine::Material> GetMaterial(int32_t index) const;
    std::optional<std::string> GetString(int32_t index) const;

    Engine::List<std::string> StringList;
    Engine::List<Engine::Vector2> Vector2List;
    Engine::List<Engine::Vector3> Vector3List;
    Engine::List<Engine::Color> ColorList;
    Engine::List<std::shared_ptr<Engine::Sprite>> SpriteList;
    Engine::List<std::shared_ptr<Engine::Material>> MaterialList;
  };

  struct Snapshot {
    void Apply(const Storage& storage) const;

    std::string key;
    std::vector<std::shared_ptr<ObjectState>> objectStates;
  };

  // A snapshot that there is not is a warning, except for TryApplyKey.
  void ApplyIndex(int32_t index);
  void ApplyKey(std::string_view key);
  bool TryApplyKey(std::string_view key);
  bool HasKey(std::string_view key) const;

  Engine::List<std::shared_ptr<Snapshot>> snapshots = Engine::MakeList<std::shared_ptr<Snapshot>>();
  std::shared_ptr<Storage> storage = std::make_shared<Storage>();

 private:
  bool Apply(const std::shared_ptr<Snapshot>& snapshot) const;
};

}  // namespace Match3
