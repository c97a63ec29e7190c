// The vertex that meshes and UI graphics are built from, and the small one that suffices for most drawing.
#pragma once

#include "platform/base/color.h"
#include "platform/base/vector.h"

namespace Engine {

struct Vertex {
  Vector3 position;
  Color32 color{255, 255, 255, 255};
  Vector3 normal{0, 0, -1};
  Vector4 tangent{1, 0, 0, -1};
  // The origin of a texture is its lower left corner.
  Vector4 uv0;
  Vector4 uv1;
  Vector4 uv2;
  Vector4 uv3;
};

struct PlainVertex {
  Vector3 position;
  Color32 color{255, 255, 255, 255};
  Vector2 uv;
};

}  // namespace Engine
