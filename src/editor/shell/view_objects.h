// What every view that builds itself from templates needs.
#pragma once

#include "platform/scene/scene_object.h"
#include "platform/scene/transform.h"
#include "platform/ui/rect_transform.h"

namespace Match3Editor {

// An active copy, as the last child of `parent`. `original` is an object or a component.
template <class T>
Engine::Ref<T> ActiveCopy(Engine::Ref<T> original, Engine::Ref<Engine::Transform> parent) {
  if (parent && parent->IsChildOf(original->GetTransform()))
    throw Engine::InvalidOperationError("The template '" + original->Name() + "' holds the place of its copies");
  const Engine::Ref<T> copy = Engine::Instantiate(original, parent);
  copy->GetTransform().GetObject().SetActive(true);
  return copy;
}

// Of an object or a component.
template <class T>
Engine::RectTransform& BoxOf(Engine::Ref<T> part) {
  return Engine::RectTransform::Of(part->GetTransform().GetObject());
}

// Switches the whole object of a component.
inline void SetShown(Engine::Ref<Engine::Component> part, bool shown) { part->GetObject().SetActive(shown); }

// At once, so that layouts and walks no longer find them.
inline void DestroyChildren(Engine::Transform& parent) {
  for (const Engine::Ref<Engine::Transform> child : parent.Children()) Engine::DestroyImmediate(child->GetObject());
}

}  // namespace Match3Editor
