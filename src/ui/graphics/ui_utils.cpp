/*
 * Parse works on one axis at a time: its caller cuts the vertical and the horizontal lines
 * separately and joins neighbouring lines into cells, which AddQuad turns into vertices. CalcRect
 * works out a rectangle from anchors and offsets, so a caller can ask what a box would measure
 * with anchors other than its own.
 */
#include "ui/graphics/ui_utils.h"

#include <algorithm>
#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace LumoKit::UI::UiUtils {

using namespace Engine;

SliceLines Parse(std::span<const float> positions, std::span<const float> coordinates, float l, float r) {
  if (positions.empty() || positions.size() != coordinates.size()) {
    throw ArgumentError("slicing needs at least one line, and a coordinate for each");
  }
  if (!std::isfinite(l) || !std::isfinite(r)) throw ArgumentError("the limits of a slice must be finite");
  const float low = std::min(l, r), high = std::max(l, r);

  // The lines inside the span. Those of a border wider than the frame cross, so they need not ascend.
  size_t first = 0, end = positions.size();
  while (first < positions.size() && !(positions[first] > low)) ++first;
  while (end > 0 && !(positions[end - 1] < high)) --end;

  // The line before the position and the line after it never coincide, since the scans above stop
  // where one lies on each side of the limit. That keeps the divisor from being zero.
  const auto coordinate_before = [&](size_t line, float position) {
    if (line == 0) return coordinates.front();
    if (line == positions.size()) return coordinates.back();
    return coordinates[line - 1] + (position - positions[line - 1]) * (coordinates[line] - coordinates[line - 1]) /
                                       (positions[line] - positions[line - 1]);
  };
  SliceLines cut{{low}, {coordinate_before(first, low)}};
  for (size_t line = first; line < end; ++line) {
    cut.positions.push_back(positions[line]);
    cut.coordinates.push_back(coordinates[line]);
  }
  cut.positions.push_back(high);
  cut.coordinates.push_back(end < first ? cut.coordinates.front() : coordinate_before(end, high));
  return cut;
}

Vertex BareVertex(Vector2 position, Color32 color, Vector2 uv0, Vector2 uv1) {
  return {ToVector3(position), color, {}, {}, {uv0.x, uv0.y}, {uv1.x, uv1.y}};
}

// One pair of members picks the same corner from all three vectors, which keeps positions and
// texture coordinates matched.
void AddQuad(MeshBuilder& mesh, Color32 color, Vector4 corners, Vector4 uv0, Vector4 uv1) {
  const auto corner = [&](float Vector4::* x, float Vector4::* y) {
    return BareVertex({corners.*x, corners.*y}, color, {uv0.*x, uv0.*y}, {uv1.*x, uv1.*y});
  };
  mesh.AddQuad(std::array{corner(&Vector4::x, &Vector4::y), corner(&Vector4::x, &Vector4::w),
                          corner(&Vector4::z, &Vector4::w), corner(&Vector4::z, &Vector4::y)});
}

// With a parent 200 wide, anchors 0.25 and 0.75, offsets 10 and -10 and a pivot of 0.5, the corner
// is 60, the size 80 and the resulting x 20.
Rect CalcRect(Vector2 parent_size, Vector2 pivot, Vector2 anchor_min, Vector2 anchor_max, Vector2 offset_min,
              Vector2 offset_max) {
  const Vector2 corner = offset_min + parent_size * anchor_min;
  const Vector2 size = offset_max + parent_size * anchor_max - corner;
  return {corner.x - pivot.x * size.x, corner.y - pivot.y * size.y, size.x, size.y};
}

Rect CalcRect(const RectTransform& box) { return CalcRect(box, box.AnchorMin(), box.AnchorMax()); }

Rect CalcRect(const RectTransform& box, Vector2 anchor_min, Vector2 anchor_max) {
  // Tested apart from ParentBox, so that having no parent is told from having one of the wrong
  // kind.
  if (!box.Parent()) return {};
  const RectTransform* parent = box.ParentBox();
  if (!parent) throw InvalidCastError(Format("the parent of '{0}' has no RectTransform", box.Name()));
  return CalcRect(parent->Size(), box.Pivot(), anchor_min, anchor_max, box.OffsetMin(), box.OffsetMax());
}

}  // namespace LumoKit::UI::UiUtils
