// The base of the toolkit's components: their object has a RectTransform, and they hear about changes round them.
#pragma once

#include <type_traits>

#include "platform/scene/task.h"
#include "platform/ui/rect_transform.h"

namespace Engine {

// Stores the value and says whether it differs from the one before.
template <class T>
bool Change(T& field, const std::type_identity_t<T>& value) {
  if (field == value) return false;
  field = value;
  return true;
}

class UiComponent : public Component {
 public:
  RectTransform& Box() const { return RectTransform::Of(GetObject()); }
  // Enabled, on an object that is active in the hierarchy.
  bool IsActive() const { return IsActiveAndEnabled() && GetObject().ActiveInHierarchy(); }
  // Has the layout that this object is part of done again before the frame is drawn.
  void SetLayoutDirty();

  // These reach enabled components only.
  virtual void OnRectChanged() {}
  // A canvas group on or above the object has changed what it allows.
  virtual void OnCanvasGroupChanged() {}
  // The canvas has another scale, or the glyph atlas was emptied.
  virtual void OnGlyphsStale() {}
  // For whoever has written to fields behind the setters' backs, as an animation may.
  virtual void OnPropertiesAnimated() {}
};

// Gives a notice to the enabled UI components on and below an object.
void NotifyBelow(Transform& root, void (UiComponent::*notice)());

}  // namespace Engine
