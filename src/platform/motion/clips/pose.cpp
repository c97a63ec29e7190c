/*
 * Mixes animation clips layer by layer and sets the results on the fields they animate. Add binds
 * a clip to channels, one for each number, and sums weighted curve values there; NextLayer folds
 * those sums into the blend so far, and Write folds the last layer before it sets the fields.
 * Bound clips hold plain pointers to channels, which stay valid because targets and channels are
 * only appended to deques.
 */
#include "platform/motion/clips/pose.h"

#include <algorithm>

#include "platform/reflect/convert.h"
#include "platform/scene/scene_object.h"

namespace Engine {
namespace {

float NumberOf(const Value& value) {
  if (value.Kind() == ValueKind::Bool) return value.AsBool() ? 1 : 0;
  return value.IsNil() ? 0 : static_cast<float>(value.AsNumber());
}

// Turns a blended number back into the field's kind: 0.6 becomes true for a Bool, and 2.7 becomes
// 3 in the default case.
Value ValueFor(const Field& field, float number) {
  switch (field.GetType().Kind()) {
    case TypeKind::Number: return number;
    case TypeKind::Bool: return number >= 0.5f;
    default: return Mathf::RoundToInt(number);
  }
}

}  // namespace

// A clip whose version has changed is bound again. The reference lasts until another clip is
// bound, since clips_ may then move its elements.
const Pose::BoundClip& Pose::Bound(const std::shared_ptr<AnimationClip>& clip) {
  for (const BoundClip& bound : clips_) {
    if (bound.version == clip->Version() && bound.clip.lock() == clip) return bound;
  }
  std::erase_if(clips_, [&](const BoundClip& bound) { return bound.clip.expired() || bound.clip.lock() == clip; });
  BoundClip bound{clip, clip->Version()};
  for (const AnimationClip::Track& track : clip->Tracks()) bound.channels.push_back(Bind(track.property));
  return clips_.emplace_back(std::move(bound));
}

Pose::Channel* Pose::Bind(const AnimatedProperty& property) {
  Transform& root = root_->GetTransform();
  const Ref<Transform> found = property.path.empty() ? Ref(root) : root.Find(property.path);
  if (!found) return nullptr;
  SceneObject& object = found->GetObject();
  const bool of_object = property.type == &ClassType<SceneObject>();
  const Value owner = of_object ? ToValue(object) : ToValue(object.FindComponent(*property.type));
  if (owner.IsNil()) return nullptr;
  const Value now = property.field->Get(owner);
  if (now.IsNil() && property.part) return nullptr;

  // Clips that animate the same field of the same owner share a target, whose channels keep the
  // rest value read at their first binding.
  const auto known = std::ranges::find_if(targets_, [&](const Target& target) {
    return target.field == property.field && target.owner.Guard() == owner.Guard();
  });
  const Value kept = property.field->name.ends_with("EulerAngles") ? now : Value();
  Target& target = known != targets_.end() ? *known : targets_.emplace_back(object, owner, property.field, kept);
  const auto channel = std::ranges::find(target.channels, property.part, &Channel::part);
  if (channel != target.channels.end()) return &*channel;
  return &target.channels.emplace_back(property.part, NumberOf(property.part ? property.part->Get(now) : now));
}

void Pose::Add(const std::shared_ptr<AnimationClip>& clip, float time, float weight) {
  if (!clip || !root_) return;
  const BoundClip& bound = Bound(clip);
  for (size_t i = 0; i < bound.channels.size(); ++i) {
    if (Channel* channel = bound.channels[i]) {
      channel->sum += clip->Tracks()[i].curve.Evaluate(time) * weight;
      channel->weight += weight;
    }
  }
}

void Pose::Channel::EndLayer() {
  // With rest 10, a layer of 20 at weight 0.5 gives 10 + 10 * 0.5 = 15; a next layer of 30 at
  // weight 0.25 gives 7.5 + 15 * 0.75 = 18.75.
  if (weight > 0) blended = sum + blended.value_or(rest) * (1 - weight);
  sum = weight = 0;
}

void Pose::NextLayer() {
  for (Target& target : targets_) std::ranges::for_each(target.channels, &Channel::EndLayer);
}

void Pose::Write() {
  // By index: a setter may play another clip, which adds targets.
  for (size_t i = 0; i < targets_.size(); ++i) Write(targets_[i]);
}

void Pose::Write(Target& target) {
  const bool reachable =
      root_ && !target.owner.IsDestroyed() && target.object->GetTransform().IsChildOf(root_->GetTransform());
  Value whole = target.kept;
  bool changed = false;
  for (Channel& channel : target.channels) {
    channel.EndLayer();
    // Both exchanges come before the test below, so the blend starts afresh even for an
    // unreachable object, and a rest value is put back once, by the first Write without a blend.
    const std::optional<float> blended = std::exchange(channel.blended, std::nullopt);
    const bool was_written = std::exchange(channel.was_written, blended.has_value());
    if (!reachable || (!blended && !(restores_ && was_written))) continue;
    const float number = blended.value_or(channel.rest);
    changed = true;
    if (channel.part) {
      // Starting from the present value lets the parts that no clip animates keep what they hold.
      if (whole.IsNil()) whole = target.field->Get(target.owner);
      channel.part->Set(whole, ValueFor(*channel.part, number));
    } else {
      whole = ValueFor(*target.field, number);
    }
  }
  if (changed) target.field->Set(target.owner, whole);
}

}  // namespace Engine
