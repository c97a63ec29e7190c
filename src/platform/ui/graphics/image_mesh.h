// The geometry of an image: the ways in which a sprite can cover a rectangle.
#pragma once

#include "platform/base/enum_names.h"
#include "platform/base/rect.h"
#include "platform/ui/graphics/mesh_builder.h"

namespace Engine {

class Sprite;

enum class FillMethod : int32_t { Horizontal, Vertical, Radial90, Radial180, Radial360 };
LUMO_ENUM_NAMES(FillMethod, Horizontal, Vertical, Radial90, Radial180, Radial360)

struct ImageFill {
  FillMethod method = FillMethod::Radial360;
  // Horizontal: left, right. Vertical: bottom, top. Radial90: the corners, clockwise from the bottom left one. The
  // others: the sides, clockwise from the bottom.
  int32_t origin = 0;
  float amount = 1;
  bool clockwise = true;
};

struct ImageMesh {
  void AddSimple(MeshBuilder& mesh) const;
  void AddSliced(MeshBuilder& mesh) const;
  void AddTiled(MeshBuilder& mesh) const;
  void AddFilled(MeshBuilder& mesh, ImageFill fill) const;

  const Sprite* sprite = nullptr;  // Null: the whole texture. Slicing and tiling need a sprite.
  Rect rect;
  Color32 color;
  float pixels_per_unit = 1;  // Sprite pixels for each unit of `rect`; sizes borders and tiles.
  bool preserve_aspect = false;
  Vector2 pivot;  // Where a picture that keeps its aspect sits in `rect`.
  bool fill_center = true;
};

}  // namespace Engine
