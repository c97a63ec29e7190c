// Pools that hand the same objects out again. Main thread only.
#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "core/kit/logging/lumo_log.h"
#include "platform/base/checked.h"
#include "platform/base/delegate.h"
#include "platform/base/list.h"
#include "platform/scene/world.h"

namespace Match3::Core {

template <class T>
class ObjectPool {
 public:
  // Either callback may be empty.
  ObjectPool(Engine::Action<T&> on_get, Engine::Action<T&> on_free)
      : on_get_(std::move(on_get)), on_free_(std::move(on_free)) {}

  int32_t CountAll() const { return count_all_; }
  int32_t CountInactive() const { return static_cast<int32_t>(free_.size()); }
  int32_t CountActive() const { return CountAll() - CountInactive(); }

  std::shared_ptr<T> Get() {
    if (free_.empty()) {
      free_.push_back(std::make_shared<T>());
      ++count_all_;
    }
    const std::shared_ptr<T> element = std::move(free_.back());
    free_.pop_back();
    if (on_get_) on_get_(*element);
    return element;
  }

  // An element that is free already is refused, or it would be handed out twice.
  void Free(std::shared_ptr<T> element) {
    T& freed = Engine::Deref(element, "the element");
    if (std::ranges::find(free_, element) != free_.end()) {
      return LumoKit::LumoLog::Error("ObjectPool: element freed twice.");
    }
    if (on_free_) on_free_(freed);
    free_.push_back(std::move(element));
  }

 private:
  Engine::Action<T&> on_get_;
  Engine::Action<T&> on_free_;
  std::vector<std::shared_ptr<T>> free_;
  int32_t count_all_ = 0;
};

// Empty lists that keep their capacity.
template <class T>
class ListPool {
 public:
  static Engine::List<T> Get() { return Engine::World::Get<ListPool>().pool_.Get(); }
  static void Free(Engine::List<T> list) { Engine::World::Get<ListPool>().pool_.Free(std::move(list)); }
  static void Clear(std::vector<T>& list) { list.clear(); }

 private:
  ObjectPool<std::vector<T>> pool_{nullptr, &Clear};
};

}  // namespace Match3::Core
