// The two ways to cut the graphics below an object. Both also keep the pointer from what lies outside their rectangle.
#pragma once

#include "platform/base/vector_int.h"
#include "platform/ui/ui_component.h"

namespace Engine {

// Cuts to the opaque pixels of the graphic on its own object.
class Mask : public UiComponent {
 public:
  bool ShowMaskGraphic = true;

 protected:
  void OnEnable() override { Box().Parts.mask = this; }
  void OnDisable() override { Box().Parts.mask = nullptr; }
};

// Cuts to its rectangle (to the box round it, when it is turned). The cheaper one: what lies outside is not drawn.
class RectMask : public UiComponent {
 public:
  // How far inside the rectangle it cuts: left, bottom, right, top.
  Vector4 Padding;
  // The width and the height of the bands along its edges in which graphics fade out.
  Vector2Int Softness;

  Rect CutRect() const {
    const Rect whole = Box().Rect();
    const Vector2 min = whole.Min() + Vector2{Padding.x, Padding.y};
    return Rect::FromMinMax(min, Vector2::Max(min, whole.Max() - Vector2{Padding.z, Padding.w}));
  }

 protected:
  void OnEnable() override { Box().Parts.clips = true; }
  void OnDisable() override { Box().Parts.clips = false; }
};

}  // namespace Engine
