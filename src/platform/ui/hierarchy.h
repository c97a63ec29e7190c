// Walks over the scene tree that allocate nothing, for the work that the toolkit does in every frame. They go by index,
// so a visitor that changes the tree is safe, though it may make the walk miss a neighbour.
#pragma once

#include "platform/ui/rect_transform.h"

namespace Engine {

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
    if (T* component = dynamic_cast<T*>(object.Components()[i].get())) visit(*component);
  }
}

// Enabled ones, whether or not the object is active: a window can be laid out before it is shown.
template <class T, class Visit>
void ForEachEnabled(const Transform& owner, Visit visit) {
  ForEachComponent<Component>(owner, [&](Component& component) {
    if (T* wanted = component.Enabled() ? dynamic_cast<T*>(&component) : nullptr) visit(*wanted);
  });
}

template <class T>
T* FindEnabled(const Transform& owner) {
  T* first = nullptr;
  ForEachEnabled<T>(owner, [&](T& component) { first = first ? first : &component; });
  return first;
}

}  // namespace Engine
