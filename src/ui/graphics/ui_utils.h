// The geometry behind the sliced images.
#pragma once

#include <span>
#include <vector>

#include "platform/ui/graphics/mesh_builder.h"
#include "platform/ui/rect_transform.h"

namespace LumoKit::UI::UiUtils {

// Lines across one axis, each with its texture coordinate.
struct SliceLines {
  std::vector<float> positions;
  std::vector<float> coordinates;
};

// Cuts the lines to the span between `l` and `r`, with a new line at each end. Outside the given lines the coordinate
// stays that of the outermost. No lines, lists of two lengths, or a limit that is not finite are an ArgumentError.
SliceLines Parse(std::span<const float> positions, std::span<const float> coordinates, float l, float r);

// With no normal and no tangent.
Engine::Vertex BareVertex(Engine::Vector2 position, Engine::Color32 color, Engine::Vector2 uv0,
                          Engine::Vector2 uv1 = {});
// From the lower left corner, clockwise. Each of the three is (min x, min y, max x, max y).
void AddQuad(Engine::MeshBuilder& mesh, Engine::Color32 color, Engine::Vector4 corners, Engine::Vector4 uv0,
             Engine::Vector4 uv1 = {});

// The size that anchors and offsets give, at the lower left corner in the parent less the pivot's share of that size.
Engine::Rect CalcRect(Engine::Vector2 parent_size, Engine::Vector2 pivot, Engine::Vector2 anchor_min,
                      Engine::Vector2 anchor_max, Engine::Vector2 offset_min, Engine::Vector2 offset_max);
// All zeros without a parent; a parent that is no rectangle is an InvalidCastError.
Engine::Rect CalcRect(const Engine::RectTransform& box);
Engine::Rect CalcRect(const Engine::RectTransform& box, Engine::Vector2 anchor_min, Engine::Vector2 anchor_max);

}  // namespace LumoKit::UI::UiUtils
