#include "farm/nodes/placement.h"

#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;

TransformHandler::TransformHandler(Handle target, std::string_view new_name) : _target(target), _name(target->Name()) {
  target->GetObject().SetName(std::string(new_name));
}

TransformHandler& TransformHandler::SaveLocal() {
  _localPosition = _target->LocalPosition();
  _localRotation = _target->LocalRotation();
  _localScale = _target->LocalScale();
  return *this;
}

TransformHandler& TransformHandler::SaveParent() {
  _parent = _target->Parent();
  return *this;
}

TransformHandler& TransformHandler::SaveSiblingIndex() {
  _siblingIndex = _target->GetSiblingIndex();
  return *this;
}

TransformHandler& TransformHandler::SetDefault(Handle tf) {
  Transform& moved = *(tf ? tf : _target);
  moved.SetLocalPosition(Vector3::Zero());
  moved.SetLocalRotation(Quaternion::Identity());
  moved.SetLocalScale(Vector3::One());
  return *this;
}

TransformHandler& TransformHandler::LoadLocal(Handle tf) {
  Transform& moved = *(tf ? tf : _target);
  moved.SetLocalPosition(_localPosition);
  moved.SetLocalRotation(_localRotation);
  moved.SetLocalScale(_localScale);
  return *this;
}

// An empty `tf` must not reach LoadLocal, which would move the target instead. The parent comes
// first, because the sibling index and the local values are relative to it.
TransformHandler& TransformHandler::ApplyTo(Handle tf) {
  if (tf) tf->SetParent(_parent);
  if (tf) tf->SetSiblingIndex(_siblingIndex);
  return tf ? LoadLocal(tf) : *this;
}

// When the target is gone, both steps do nothing.
TransformHandler& TransformHandler::Recover() {
  if (_target) _target->GetObject().SetName(_name);
  return ApplyTo(_target);
}

TransformHandler& TransformHandler::SetParent(Handle tf, bool world_position_stays) {
  _target->SetParent(tf, world_position_stays);
  return *this;
}

void TransformReplacement::Replace() {
  TransformHandler& original = original_.emplace(_target, _newName);
  original.SaveLocal().SaveParent().SaveSiblingIndex().ApplyTo(_replace);
  // A pooled instance is still in the pose in which its last play ended.
  if (_hangTo != _replace) {
    // Must precede hanging the target, which would otherwise be turned and scaled along. When both
    // handles are the same transform, a reset would wipe out the place just applied to it.
    _hangTo->SetLocalRotation(Quaternion::Identity());
    _hangTo->SetLocalScale(Vector3::One());
  }
  original.SetParent(_hangTo, true);
}

void TransformReplacement::Recover() {
  if (original_) original_->Recover();
}

}  // namespace Match3::Mainland
