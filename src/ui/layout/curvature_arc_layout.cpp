/*
 * Widths and gaps are lengths along the arc, which AngleOf turns into degrees at the current
 * radius. UpdateLayout walks the children from the highest angle down and places each relative to
 * the middle of the arc, so the circle's centre never appears in the result. Changes only raise
 * needsUpdate, and Update does the work once for however many came before it.
 */
#include "ui/layout/curvature_arc_layout.h"

#include <cmath>

#include "platform/base/format.h"
#include "platform/ui/hierarchy.h"

namespace LumoKit::UI {
namespace {

using namespace Engine;

// One over this is the largest radius, so the radius does not jump where the limit takes over.
constexpr float kFlattestCurvature = 0.0001f;
constexpr float kLargestRadius = 10000;

float GetItemWidth(const RectTransform& child) { return child.Size().x * child.LocalScale().x; }

// With a gap between each two.
float LengthOf(const CurvatureArcLayout::Children& children, float gap) {
  float length = children.empty() ? 0 : gap * (children.size() - 1);
  for (const auto& child : children) length += GetItemWidth(*child);
  return length;
}

}  // namespace

// Writing the public field directly skips both the clamp and the flag.
void CurvatureArcLayout::SetCurvature(float factor) {
  curvature = Mathf::Clamp01(factor);
  needsUpdate = true;
}

void CurvatureArcLayout::SetSpacing(float length) {
  spacing = Mathf::Max(length, 0);
  needsUpdate = true;
}

// The reference points into the cache, which OnTransformChildrenChanged drops, so a caller that
// goes on to move children should hold a copy.
const CurvatureArcLayout::Children& CurvatureArcLayout::GetChildren(bool force_refresh) {
  if (force_refresh || !cachedChildren) {
    cachedChildren.emplace();
    ForEachChild(GetTransform(), [&](Transform& child) {
      if (includeInactive || child.GetObject().ActiveSelf()) cachedChildren->emplace_back(AsBox(child));
    });
  }
  // Runs on a cached list too, so callers may dereference each entry.
  std::erase(*cachedChildren, nullptr);
  return *cachedChildren;
}

void CurvatureArcLayout::UpdateLayout(bool force_refresh) {
  const Children children = GetChildren(force_refresh);
  if (alignment < Alignment::Left || alignment > Alignment::Justified) return;
  float gap = spacing;
  if (alignment == Alignment::Justified && children.size() > 1) {
    // At radius 100 half the circle is about 314; three children of 50 leave 164, or 82 for each
    // of the two gaps. Children that are too long for it get no gap.
    gap = Mathf::Max(0, Mathf::kPi * GetCurrentRadius() - LengthOf(children, 0)) / (children.size() - 1);
  }
  const float middle = GetDirectionAngle();
  // At the default radius of about 333, three children of 100 with gaps of 20 stand about 20.6
  // degrees apart: at +20.6, 0 and -20.6 from the middle.
  float edge = AngleOf(LengthOf(children, gap)) / 2;
  for (const auto& child : children) {
    const float width = AngleOf(GetItemWidth(*child));
    const float angle = middle + edge - width / 2;
    child->SetAnchoredPosition(PointAt(angle) - PointAt(middle));
    child->SetLocalEulerAngles({0, 0, CalculateRotation(angle)});
    edge -= width + AngleOf(gap);
  }
}

float CurvatureArcLayout::GetCurrentRadius() const {
  const float bend = curvature * maxCurvature;
  return bend > kFlattestCurvature ? 1 / bend : kLargestRadius;
}

float CurvatureArcLayout::GetCurrentTotalAngle() {
  return AngleOf(LengthOf(GetChildren(false), alignment == Alignment::Justified ? 0 : spacing));
}

// The pair after ParentPos is the middle of the arc seen from the circle's centre, not a position
// of the object.
std::string CurvatureArcLayout::GetDebugInfo() {
  const size_t count = GetChildren(false).size();
  if (count == 0) return "No children";
  const Vector2 middle = PointAt(GetDirectionAngle());
  return Format("Children: {0}, Radius: {1:F1}, TotalAngle: {2:F1}°, ParentPos: ({3:F1}, {4:F1}), Direction: {5}",
                count, GetCurrentRadius(), GetCurrentTotalAngle(), middle.x, middle.y, direction);
}

// The angle from the circle's centre to the middle of the arc. For Up it is -90, the bottom of the
// circle, from where both ends rise.
float CurvatureArcLayout::GetDirectionAngle() const {
  switch (direction) {
    case ArcDirection::Up: return directionOffset - 90;
    case ArcDirection::Down: return directionOffset + 90;
    case ArcDirection::Left: return directionOffset + 180;
    default: return directionOffset;
  }
}

Vector2 CurvatureArcLayout::PointAt(float degrees) const {
  return Vector2{std::cos(degrees * Mathf::kDeg2Rad), std::sin(degrees * Mathf::kDeg2Rad)} * GetCurrentRadius();
}

float CurvatureArcLayout::CalculateRotation(float degrees) const {
  const bool flipped = direction == ArcDirection::Up || direction == ArcDirection::Left;
  switch (rotationMode) {
    case RotationMode::Tangent: return degrees + (flipped ? 270 : 90) + rotationOffset;
    case RotationMode::Radial: return 180 - degrees + rotationOffset;
    case RotationMode::Custom: return 2 * rotationOffset;
    default: return rotationOffset;
  }
}

void CurvatureArcLayout::OnTransformChildrenChanged() {
  cachedChildren.reset();
  needsUpdate = true;
}

void CurvatureArcLayout::Update() {
  if (!autoUpdate || !needsUpdate) return;
  UpdateLayout(false);
  // UpdateLayout itself leaves the flag alone, so a layout forced while it is set is followed by
  // another here.
  needsUpdate = false;
}

}  // namespace LumoKit::UI
