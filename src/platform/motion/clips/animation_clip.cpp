/*
 * Resolves the names of animated properties to fields, and keeps a clip's curves and events
 * together with its length. SetCurves finds the type and shapes the keys of each entry, then
 * SetCurve has AnimatedProperty::Find check the property before it replaces a track. Events go
 * through AddEvent, which keeps them in order of time. Each change ends in Measure, so length_ and
 * version_ follow the tracks and events.
 */
#include "platform/motion/clips/animation_clip.h"

#include <algorithm>
#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/scene/scene_file.h"

namespace Engine {
namespace {

constexpr std::string_view kStoredPrefix = "m_";

// The name as given comes first, then the name without the prefix: "m_Speed" finds "Speed" if
// there is no field "m_Speed". A static field or one without a setter is refused.
const Field& WritableField(const Type& type, std::string_view name) {
  const Field* field = type.FindField(name);
  if (!field && name.starts_with(kStoredPrefix)) field = type.FindField(name.substr(kStoredPrefix.size()));
  if (!field || !field->setter || field->is_static) {
    throw ArgumentError(Format("{0} has no property '{1}' that can be set", type, name));
  }
  return *field;
}

bool IsScalar(TypeKind kind) {
  return kind == TypeKind::Number || kind == TypeKind::Integer || kind == TypeKind::Bool || kind == TypeKind::Enum;
}

}  // namespace

AnimatedProperty AnimatedProperty::Find(std::string path, const Type& type, std::string_view property) {
  if (&type != &ClassType<SceneObject>() && !type.IsA(ClassType<Component>())) {
    throw ArgumentError(Format("{0} is no component", type));
  }
  const size_t dot = property.find('.');
  const Field& field = WritableField(type, property.substr(0, dot));
  // "position.x" splits into the field "position" and its part "x". Only a plain type can be taken
  // apart; for any other, part stays null and the check below refuses the dot.
  const bool has_part = dot != std::string_view::npos && field.GetType().is_plain;
  const Field* part = has_part ? &WritableField(field.GetType(), property.substr(dot + 1)) : nullptr;
  if (!IsScalar((part ? *part : field).GetType().Kind()) || (dot != std::string_view::npos && !part)) {
    throw ArgumentError(Format("'{0}' of {1} is no number", property, type));
  }
  return {std::move(path), &type, &field, part};
}

bool AnimatedProperty::SameAs(const AnimatedProperty& other) const {
  // An inherited field may be named through the base or the derived class and is still one
  // property. Two classes that merely share a base stay apart.
  const bool related = type->IsA(*other.type) || other.type->IsA(*type);
  return related && path == other.path && field == other.field && part == other.part;
}

std::vector<ClipCurve> AnimationClip::Curves() const {
  std::vector<ClipCurve> curves;
  for (const auto& [property, curve] : tracks_) {
    curves.push_back({property.path, property.type->Name(), property.Name(), curve});
  }
  return curves;
}

void AnimationClip::SetCurves(const std::vector<ClipCurve>& curves) {
  tracks_.clear();
  // Measured while empty too, so that length and version are right if a curve below throws.
  Measure();
  for (ClipCurve curve : curves) {
    const Type& object = ClassType<SceneObject>();
    const bool of_object = curve.Type == object.ShortName() || curve.Type == object.Name();
    if (curve.Keys.Keys().empty()) throw ArgumentError(Format("the curve of '{0}' has no keys", curve.Property));
    // The shape is worked into the tangents of this copy, as a track keeps only the curve.
    curve.Keys.Reshape(curve.Shape);
    SetCurve(curve.Path, of_object ? object : FindComponentType(curve.Type), curve.Property, std::move(curve.Keys));
  }
}

void AnimationClip::SetCurve(std::string path, const Type& type, std::string_view property, AnimationCurve curve) {
  AnimatedProperty animated = AnimatedProperty::Find(std::move(path), type, property);
  // Runs after Find, so a property that is refused leaves the old track. An empty curve just
  // removes it.
  std::erase_if(tracks_, [&](const Track& track) { return track.property.SameAs(animated); });
  if (!curve.Keys().empty()) tracks_.push_back({std::move(animated), std::move(curve)});
  Measure();
}

void AnimationClip::SetEvents(std::vector<AnimationEvent> events) {
  events_.clear();
  Measure();
  for (AnimationEvent& event : events) AddEvent(std::move(event));
}

void AnimationClip::AddEvent(AnimationEvent event) {
  if (event.Function.empty() || !std::isfinite(event.Time) || event.Time < 0) {
    throw ArgumentError("an event needs a Function, and a Time of 0 or more");
  }
  // Behind events of the same time, so these keep the order in which they were added.
  events_.insert(std::ranges::upper_bound(events_, event.Time, {}, &AnimationEvent::Time), std::move(event));
  Measure();
}

void AnimationClip::Measure() {
  ++version_;
  // The events are sorted, so the last is the latest. With it at 1.5 and a curve that ends at 2,
  // the length is 2.
  length_ = events_.empty() ? 0 : events_.back().Time;
  for (const Track& track : tracks_) length_ = std::max(length_, track.curve.EndTime());
}

}  // namespace Engine
