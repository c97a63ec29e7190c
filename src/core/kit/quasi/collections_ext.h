// Walks that let the callback change the container: a vector in any way, a linked list by removing the current node.
// An empty callback does nothing.
#pragma once

#include <list>
#include <type_traits>
#include <vector>

#include "platform/base/delegate.h"
#include "platform/base/errors.h"

namespace LumoKit::Quasi::CollectionsExt {

template <class T>
using Node = std::list<T>::iterator;
// Keeps T from being deduced from a callback, so that a lambda will do.
template <class Signature>
using Callback = std::type_identity_t<Engine::Delegate<Signature>>;

template <class T>
void ForEach(const std::vector<T>& list, const Callback<void(T)>& action) {
  for (size_t i = 0; action && i < list.size(); ++i) action(list[i]);
}

template <class T>
void ForEachNode(std::list<T>& list, const Callback<void(Node<T>)>& action) {
  for (auto next = list.begin(); action && next != list.end();) action(next++);
}

template <class T>
void ForEach(const std::list<T>& list, const Callback<void(T)>& action) {
  for (auto next = list.begin(); action && next != list.end();) action(*next++);
}

// The list's end when nothing matches.
template <class T>
Node<T> Find(std::list<T>& list, const Callback<bool(T)>& match) {
  for (auto next = list.begin(); match && next != list.end();) {
    if (const auto node = next++; match(*node)) return node;
  }
  return list.end();
}

template <class T>
std::vector<T> SubArray(const std::vector<T>& data, int32_t index, uint32_t length) {
  if (index < 0 || std::cmp_greater(int64_t{index} + length, data.size())) {
    throw Engine::ArgumentError("The range lies outside the array");
  }
  return {data.begin() + index, data.begin() + index + length};
}

}  // namespace LumoKit::Quasi::CollectionsExt
