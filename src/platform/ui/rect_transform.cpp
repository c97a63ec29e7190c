/*
 * Derives a box's local position and rectangle from its shape and its parent's rectangle. Setters
 * change shape_ and call Resolve, which moves the box, then passes a changed rectangle down to the
 * child boxes before marking layout and telling the components. OnLocalPositionSet goes the other
 * way, from position to anchored position. The rectangle is relative to the pivot, which is the
 * local origin.
 */
#include "platform/ui/rect_transform.h"

#include <cmath>

#include "platform/ui/hierarchy.h"
#include "platform/ui/layout/layout_rebuilder.h"
#include "platform/ui/ui_component.h"

namespace Engine {

RectTransform& RectTransform::Of(SceneObject& object) {
  RectTransform* box = AsBox(object.GetTransform());
  return box ? *box : *object.AddComponent<RectTransform>();
}

RectTransform& RectTransform::Create(std::string name, Transform& parent) {
  const Ref<SceneObject> object = SceneObject::Create(std::move(name));
  object->SetLayer(parent.GetObject().Layer());
  RectTransform& box = Of(*object);
  box.SetParent(parent, false);
  return box;
}

void RectTransform::SetShape(const Shape& shape) {
  if (Change(shape_, shape)) Resolve(ParentRect());
}

void RectTransform::Set(Vector2 Shape::* part, Vector2 value) {
  if (Change(shape_.*part, value)) Resolve(ParentRect());
}

Vector3 RectTransform::AnchoredPosition3D() const {
  return {shape_.anchored_position.x, shape_.anchored_position.y, LocalPosition().z};
}

void RectTransform::SetAnchoredPosition3D(Vector3 position) {
  // Depth is not part of shape_, so it is set apart while x and y stay as they are.
  PlaceAt({LocalPosition().x, LocalPosition().y, position.z});
  SetAnchoredPosition(position.XY());
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
  SetShape({shape_.anchor_min, shape_.anchor_max, shape_.pivot, min + (max - min) * shape_.pivot, max - min});
}

void RectTransform::Stretch(Vector4 margins) {
  const Vector2 min{margins.x, margins.y};
  // Margins run left, bottom, right, top. Left 10 and right 30 give a delta of -40 and, with pivot
  // 0.5, a position of 10 - 20 = -10.
  const Vector2 delta = -min - Vector2{margins.z, margins.w};
  SetShape({{0, 0}, {1, 1}, shape_.pivot, min + delta * shape_.pivot, delta});
}

void RectTransform::SetSizeWithCurrentAnchors(int32_t axis, float size) {
  Vector2 delta = shape_.size_delta;
  // The anchors already span part of the parent: for a size of 150 in a parent 200 wide, anchors 0
  // and 1 need -50.
  delta[axis] = size - (ParentRect().Size() * (shape_.anchor_max - shape_.anchor_min))[axis];
  SetSizeDelta(delta);
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
  return {TransformPoint({rect_.x, rect_.y, 0}), TransformPoint({rect_.x, rect_.YMax(), 0}),
          TransformPoint({rect_.XMax(), rect_.YMax(), 0}), TransformPoint({rect_.XMax(), rect_.y, 0})};
}

Rect RectTransform::WorldRect() const { return BoxAround(rect_, LocalToWorld()); }

RectTransform* RectTransform::ParentBox() const {
  Transform* parent = ParentOf(*this);
  return parent ? AsBox(*parent) : nullptr;
}

Canvas* RectTransform::NearestCanvas() const {
  for (const Transform* above = this; above; above = ParentOf(*above)) {
    if (Canvas* canvas = PartsOf(*above).canvas) return canvas;
  }
  return nullptr;
}

Rect RectTransform::ParentRect() const {
  const RectTransform* parent = ParentBox();
  // Without a parent box the anchors fall on the origin and size_delta is the whole size.
  return parent ? parent->rect_ : Engine::Rect{};
}

Vector2 RectTransform::AnchorPoint(Engine::Rect parent) const {
  return parent.Min() + parent.Size() * (shape_.anchor_min + (shape_.anchor_max - shape_.anchor_min) * shape_.pivot);
}

void RectTransform::Resolve(Engine::Rect parent) {
  const Vector2 position = AnchorPoint(parent) + shape_.anchored_position;
  if (position != LocalPosition().XY()) PlaceAt({position.x, position.y, LocalPosition().z});

  const Vector2 size = parent.Size() * (shape_.anchor_max - shape_.anchor_min) + shape_.size_delta;
  // A mere move ends here, as the children's positions are relative to this box. The position
  // therefore has to be set before this return.
  if (!Change(rect_, {-size.x * shape_.pivot.x, -size.y * shape_.pivot.y, size.x, size.y})) return;
  ForEachChild(*this, [&](Transform& child) {
    if (RectTransform* box = AsBox(child)) box->Resolve(rect_);
  });
  // Inactive boxes still pass their size down, but mark no layout and tell no component.
  if (!GetObject().ActiveInHierarchy()) return;
  LayoutRebuilder::MarkLayoutForRebuild(*this);
  ForEachEnabled<UiComponent>(*this, [](UiComponent& component) { component.OnRectChanged(); });
}

void RectTransform::MarkParentLayout() {
  RectTransform* parent = ParentBox();
  if (parent && parent->GetObject().ActiveInHierarchy()) LayoutRebuilder::MarkLayoutForRebuild(*parent);
}

// It stays where the plain transform was; later it keeps its anchored position under each new parent.
void RectTransform::OnAttached() {
  // Only the first attachment derives the anchored position from the current place, so the Resolve
  // below leaves the box there. Later ones skip this, and Resolve moves the box.
  if (!std::exchange(attached_, true)) OnLocalPositionSet();
  Resolve(ParentRect());
}

void RectTransform::OnLocalPositionSet() {
  shape_.anchored_position = LocalPosition().XY() - AnchorPoint(ParentRect());
}

Rect BoxAround(Rect rect, const Matrix4& transform) {
  const Vector2 centre = transform.MultiplyPoint({rect.Center().x, rect.Center().y, 0}).XY();
  const Vector2 across = transform.columns[0].XYZ().XY() * (rect.width / 2);
  const Vector2 up = transform.columns[1].XYZ().XY() * (rect.height / 2);
  // Absolute values make the reach cover every corner: a 100 by 40 box turned a quarter reaches 20
  // across and 50 up.
  const Vector2 reach{std::abs(across.x) + std::abs(up.x), std::abs(across.y) + std::abs(up.y)};
  return Rect::FromMinMax(centre - reach, centre + reach);
}

}  // namespace Engine
