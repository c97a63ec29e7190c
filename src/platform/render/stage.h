// Everything that is shown, and the order it is drawn in. Turns a view into a DrawList; knows nothing of the driver.
#pragma once

#include <compare>
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "platform/render/drawable.h"

namespace Engine {

class SceneObject;
class SortingGroup;
class SpriteMask;

class Stage {
 public:
  static Stage& Get();

  Stage() = default;
  Stage(const Stage&) = delete;
  Stage& operator=(const Stage&) = delete;
  ~Stage();

  // Replaces the list's contents. Allocates nothing once the scene has stopped growing.
  void Collect(const View& view, DrawList& list);

  // For the components themselves, as they are enabled and disabled.
  void Add(Drawable& drawable);
  void Remove(Drawable& drawable);
  void Add(const SortingGroup& group);
  void Remove(const SortingGroup& group);
  void Add(const SpriteMask& mask);
  void Remove(const SpriteMask& mask);

 private:
  struct Key {
    int32_t layer;
    int32_t order;
    int32_t queue;
    float nearness;
    uint64_t serial;

    auto operator<=>(const Key&) const = default;
  };

  // Its keys are those of its sorting groups, outermost first, and then its own.
  struct Item {
    Drawable* drawable;
    uint32_t first_key;
    uint32_t key_count;
    SpriteMaskInteraction mask_interaction;
  };

  struct Group {
    const SortingGroup* component;
    uint64_t serial;
  };

  struct Mask {
    const SpriteMask* component;
    // For the view being collected: the serial of the innermost group around the mask, or 0.
    uint64_t scope = 0;
  };

  void AddItem(const View& view, Drawable& drawable, const Placement& placement);
  uint64_t ScopeOf(const SceneObject& object) const;
  bool Covers(const Mask& mask, const Item& item) const;
  void UseMasks(const View& view, const Item& item, DrawList& list);

  std::vector<Drawable*> drawables_;
  std::unordered_map<const SceneObject*, Group> groups_;
  std::vector<Mask> masks_;
  uint64_t last_serial_ = 0;

  std::vector<Key> keys_;
  std::vector<Item> items_;
  // The masks whose shapes are in the stencil buffer, and those that the next item needs there.
  std::vector<const SpriteMask*> written_masks_;
  std::vector<const SpriteMask*> wanted_masks_;
};

}  // namespace Engine
