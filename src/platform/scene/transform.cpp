/*
 * Keeps each transform's values relative to its parent and derives world values by walking up the
 * tree, which the scene objects hold. The world matrix is cached: a change marks it and those
 * below it stale, and LocalToWorld rebuilds it on demand. The setters of world position and
 * rotation convert to the parent's space and then use the local setters, so they mark the cache as
 * well.
 */
#include "platform/scene/transform.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/text.h"
#include "platform/scene/scene_object.h"

namespace Engine {

const Transform* Transform::ParentOrNull() const {
  const SceneObject* parent = GetObject().Parent();
  return parent ? &parent->GetTransform() : nullptr;
}

void Transform::MarkStale() {
  // Nothing below a stale transform is fresh, so the walk can stop here. Moving a large tree twice
  // between reads walks it once.
  if (std::exchange(stale_, true)) return;
  for (const auto& child : GetObject().Children()) child->GetTransform().MarkStale();
}

const Matrix4& Transform::Recompute() const {
  const Transform* parent = ParentOrNull();
  // Asking the parent refreshes it first. If this one became fresh under a stale parent, a later
  // MarkStale would stop at the parent and leave an old matrix here.
  world_ = parent ? parent->LocalToWorld() * LocalToParent() : LocalToParent();
  stale_ = false;
  return world_;
}

Matrix4 Transform::LocalToAncestor(const Transform* ancestor) const {
  Matrix4 way;
  // Each step up multiplies from the left. `ancestor` itself is left out and must be this
  // transform, one above it, or null, which climbs through the root to world space.
  for (const Transform* step = this; step != ancestor; step = step->ParentOrNull()) way = step->LocalToParent() * way;
  return way;
}

Matrix4 Transform::LocalTo(const Transform& other) const {
  const Transform* common = &other;
  while (common && !IsChildOf(*common)) common = common->ParentOrNull();
  // For siblings B and C under A, B.LocalTo(C) finds A and gives C's local matrix inverted, times
  // B's. In separate trees `common` ends as null, and both sides go by world space.
  return other.LocalToAncestor(common).Inverse() * LocalToAncestor(common);
}

void Transform::SetLocalRotation(Quaternion rotation) {
  rotation_ = rotation.Normalized();
  MarkStale();
}

void Transform::SetLocalScale(Vector3 scale) {
  scale_ = scale;
  MarkStale();
}

void Transform::SetPosition(Vector3 position) {
  const Transform* parent = ParentOrNull();
  // SetLocalPosition rather than PlaceAt, so that a transform which watches its position gets the
  // notice.
  SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

Quaternion Transform::Rotation() const {
  const Transform* parent = ParentOrNull();
  // Multiplied up the tree rather than taken from the world matrix, whose axes uneven scales can
  // skew.
  return parent ? parent->Rotation() * rotation_ : rotation_;
}

void Transform::SetRotation(Quaternion rotation) {
  const Transform* parent = ParentOrNull();
  // The world rotation is the parent's times the local one, so the parent's inverse goes on the
  // left.
  SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
}

Vector3 Transform::LossyScale() const {
  const Transform* parent = ParentOrNull();
  return parent ? parent->LossyScale() * scale_ : scale_;
}

Ref<Transform> Transform::Parent() const { return const_cast<Transform*>(ParentOrNull()); }

void Transform::SetParent(Ref<Transform> parent, bool world_position_stays) {
  GetObject().MoveUnder(parent ? &parent->GetObject() : nullptr, world_position_stays);
}

Transform& Transform::Root() const {
  const Transform* parent = ParentOrNull();
  return parent ? parent->Root() : GetTransform();
}

bool Transform::IsChildOf(const Transform& ancestor) const {
  const Transform* step = this;
  while (step && step != &ancestor) step = step->ParentOrNull();
  return step != nullptr;
}

int32_t Transform::ChildCount() const { return static_cast<int32_t>(GetObject().Children().size()); }

Ref<Transform> Transform::GetChild(int32_t index) const {
  if (index >= 0 && index < ChildCount()) return GetObject().Children()[index]->GetTransform();
  throw OutOfRangeError(Format("'{0}' has no child {1}: the count is {2}", GetObject().Path(), index, ChildCount()));
}

std::vector<Ref<Transform>> Transform::Children() const {
  std::vector<Ref<Transform>> children;
  for (const auto& child : GetObject().Children()) children.push_back(child->GetTransform());
  return children;
}

Ref<Transform> Transform::Find(std::string_view path) const {
  if (path.empty()) return GetTransform();
  // Each step recurses, and with ".." the tree's own depth is no limit.
  constexpr int kMostSteps = 1024;
  // This counts slashes: 1024 pass and 1025 throw.
  if (std::ranges::count(path, '/') > kMostSteps) throw ArgumentError("The path has too many steps");
  const auto [name, rest] = Text::SplitOnce(path, "/");
  if (name == ".") return Find(rest);
  if (name == "..") return ParentOrNull() ? ParentOrNull()->Find(rest) : nullptr;
  for (const auto& child : GetObject().Children()) {
    if (child->Name() != name) continue;
    // Siblings may share a name: for "Panel/Title", if the first "Panel" has no "Title", the next
    // "Panel" is tried.
    if (const auto found = child->GetTransform().Find(rest)) return found;
  }
  return nullptr;
}

int32_t Transform::GetSiblingIndex() const { return GetObject().SiblingIndex(); }

void Transform::SetSiblingIndex(int32_t index) { GetObject().MoveToSiblingIndex(index); }

}  // namespace Engine
