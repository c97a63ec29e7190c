// Where a scene object is: its place in the tree, and its position, rotation and scale. World values are worked out
// when they are asked for and kept until something above them moves.
#pragma once

#include <string_view>
#include <vector>

#include "platform/base/matrix.h"
#include "platform/scene/component.h"

namespace Engine {

class Transform : public Component {
 public:
  Vector3 LocalPosition() const { return position_; }
  void SetLocalPosition(Vector3 position) {
    PlaceAt(position);
    if (watches_position_) OnLocalPositionSet();
  }
  Quaternion LocalRotation() const { return rotation_; }
  void SetLocalRotation(Quaternion rotation);
  Vector3 LocalEulerAngles() const { return rotation_.EulerAngles(); }
  void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
  Vector3 LocalScale() const { return scale_; }
  void SetLocalScale(Vector3 scale);

  Vector3 Position() const { return LocalToWorld().Position(); }
  void SetPosition(Vector3 position);
  Quaternion Rotation() const;
  void SetRotation(Quaternion rotation);
  Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
  void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
  // The product of the scales down to here; exact unless a rotation lies between uneven ones.
  Vector3 LossyScale() const;
  Vector3 Right() const { return Rotation() * Vector3::Right(); }
  Vector3 Up() const { return Rotation() * Vector3::Up(); }
  Vector3 Forward() const { return Rotation() * Vector3::Forward(); }

  const Matrix4& LocalToWorld() const { return stale_ ? Recompute() : world_; }
  Matrix4 WorldToLocal() const { return LocalToWorld().Inverse(); }
  // From here into the other's space, by way of their nearest common ancestor: what lies above that, such as a scale of
  // 0 or a long way, costs no precision.
  Matrix4 LocalTo(const Transform& other) const;
  Vector3 TransformPoint(Vector3 local) const { return LocalToWorld().MultiplyPoint(local); }
  Vector3 InverseTransformPoint(Vector3 world) const { return WorldToLocal().MultiplyPoint(world); }
  Vector3 TransformVector(Vector3 local) const { return LocalToWorld().MultiplyVector(local); }
  Vector3 InverseTransformVector(Vector3 world) const { return WorldToLocal().MultiplyVector(world); }
  Vector3 TransformDirection(Vector3 local) const { return Rotation() * local; }
  Vector3 InverseTransformDirection(Vector3 world) const { return Rotation().Inverse() * world; }

  // Along and about its own axes.
  void Translate(Vector3 offset) { SetPosition(Position() + TransformDirection(offset)); }
  void Rotate(Vector3 degrees) { SetLocalRotation(rotation_ * Quaternion::Euler(degrees)); }
  void LookAt(Vector3 target) { SetRotation(Quaternion::LookRotation(target - Position())); }

  // Empty for a root.
  Ref<Transform> Parent() const;
  // It becomes the last child, or a root of its scene. A parent at or below itself is an InvalidOperationError.
  void SetParent(Ref<Transform> parent, bool world_position_stays = true);
  Transform& Root() const;
  // True for itself as well.
  bool IsChildOf(const Transform& ancestor) const;
  int32_t ChildCount() const;
  Ref<Transform> GetChild(int32_t index) const;
  // A copy, so the tree may change during a walk.
  std::vector<Ref<Transform>> Children() const;
  // By names below this one, such as "Panel/Title", inactive ones included; ".." is the parent.
  Ref<Transform> Find(std::string_view path) const;
  int32_t GetSiblingIndex() const;
  // An index outside the siblings means the last place.
  void SetSiblingIndex(int32_t index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling() { SetSiblingIndex(-1); }

 protected:
  // For a transform whose position follows from other values: PlaceAt moves it without the notice that
  // SetLocalPosition gives once WatchPosition has been called.
  void WatchPosition() { watches_position_ = true; }
  void PlaceAt(Vector3 position) {
    position_ = position;
    if (!stale_) MarkStale();
  }
  virtual void OnLocalPositionSet() {}
  // It has been put on its object or under another parent. Unlike the callbacks, this also reaches an inactive one.
  virtual void OnAttached() {}

 private:
  friend class SceneObject;

  const Transform* ParentOrNull() const;
  Matrix4 LocalToParent() const { return Matrix4::Trs(position_, rotation_, scale_); }
  Matrix4 LocalToAncestor(const Transform* ancestor) const;
  const Matrix4& Recompute() const;
  void MarkStale();

  Vector3 position_;
  Quaternion rotation_;
  Vector3 scale_ = Vector3::One();
  bool watches_position_ = false;
  mutable bool stale_ = true;  // Then so is everything below it.
  mutable Matrix4 world_;
};

}  // namespace Engine
