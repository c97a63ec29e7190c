// An ordered list of listeners that can also be removed by id. Ids count from 1, are drawn from one counter for each T,
// and never come again. Invoke behaves as an Event's does. Main thread only.
#pragma once

#include <algorithm>
#include <vector>

#include "platform/base/delegate.h"
#include "platform/scene/world.h"

namespace LumoKit::Quasi {

template <class T>
class ListenerGroup {
 public:
  using Listener = Engine::Action<T>;

  // An empty listener gets an id too, and is never called.
  int32_t AddListener(Listener listener) {
    const int32_t id = ++Engine::World::Get<Counter>().last_id;
    std::erase_if(_entries, [](const Entry& entry) { return entry.Fn && entry.Fn.GetBody()->Expired(); });
    _entries.push_back({id, std::move(listener)});
    return id;
  }
  // Each removes the first entry that matches, if any.
  void RemoveListener(int32_t listener_id) { Erase(std::ranges::find(_entries, listener_id, &Entry::Id)); }
  void RemoveListener(const Listener& listener) { Erase(std::ranges::find(_entries, listener, &Entry::Fn)); }
  void Clear() { _entries.clear(); }

  void Invoke(const T& argument) const {
    for (const Entry& entry : std::vector(_entries)) {
      if (entry.Fn) entry.Fn(argument);
    }
  }

 private:
  struct Entry {
    int32_t Id;
    Listener Fn;
  };
  struct Counter {
    int32_t last_id = 0;
  };

  void Erase(std::vector<Entry>::iterator entry) {
    if (entry != _entries.end()) _entries.erase(entry);
  }

  std::vector<Entry> _entries;
};

}  // namespace LumoKit::Quasi
