// Walks over the scene tree that allocate nothing, for the work that the toolkit does in every frame. They go by index,
// so a visitor that changes the tree is safe, though it may make the walk miss a neighbour.
#pragma once

#include <concepts>
#include <optional>
#include <unordered_map>

#include "platform/ui/rect_transform.h"

namespace Engine {

// What dynamic_cast gives, for any base or interface. That compares the names of types, letter by letter, and took half
// of every layout.
template <class T>
T* CastTo(Component& component) {
  if constexpr (std::derived_from<Component, T>) return &component;
  // How far from its beginning a component of each type keeps its T.
  [[clang::no_destroy]] static std::unordered_map<const Type*, std::optional<ptrdiff_t>> places;
  auto* const begin = reinterpret_cast<char*>(&component);
  const auto [place, is_new] = places.try_emplace(&component.GetType());
  if (is_new) {
    if (T* part = dynamic_cast<T*>(&component)) place->second = reinterpret_cast<char*>(part) - begin;
  }
  return place->second ? reinterpret_cast<T*>(begin + *place->second) : nullptr;
}

inline RectTransform* AsBox(Transform& transform) { return dynamic_cast<RectTransform*>(&transform); }

inline Transform* ParentOf(const Transform& transform) {
  const SceneObject* parent = transform.GetObject().Parent();
  return parent ? &parent->GetTransform() : nullptr;
}

inline const UiParts& PartsOf(const Transform& transform) {
  static constexpr UiParts kNone;
  const auto* box = dynamic_cast<const RectTransform*>(&transform);
  return box ? box->Parts : kNone;
}

template <class Visit>
void ForEachChild(const Transform& parent, Visit visit) {
  const SceneObject::List& children = parent.GetObject().Children();
  for (size_t i = 0; i < children.size(); ++i) visit(children[i]->GetTransform());
}

// Those that are rectangles.
template <class Visit>
void ForEachActiveChild(const Transform& parent, Visit visit) {
  ForEachChild(parent, [&](Transform& child) {
    if (RectTransform* box = AsBox(child); box && child.GetObject().ActiveSelf()) visit(*box);
  });
}

template <class T, class Visit>
void ForEachComponent(const Transform& owner, Visit visit) {
  const SceneObject& object = owner.GetObject();
  for (size_t i = 1; i < object.Components().size(); ++i) {
    if (T* component = CastTo<T>(*object.Components()[i])) visit(*component);
  }
}

// Enabled ones, whether or not the object is active: a window can be laid out before it is shown.
template <class T, class Visit>
void ForEachEnabled(const Transform& owner, Visit visit) {
  ForEachComponent<Component>(owner, [&](Component& component) {
    if (T* wanted = component.Enabled() ? CastTo<T>(component) : nullptr) visit(*wanted);
  });
}

template <class T>
T* FindEnabled(const Transform& owner) {
  T* first = nullptr;
  ForEachEnabled<T>(owner, [&](T& component) { first = first ? first : &component; });
  return first;
}

}  // namespace Engine
