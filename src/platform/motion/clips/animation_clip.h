// Curves that animate the described properties of objects below an animated root, and events at fixed times.
// A curve is checked against the descriptions when it is set, so a clip never holds one that cannot be played.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/motion/animation_curve.h"
#include "platform/reflect/type.h"
#include "platform/scene/asset.h"

namespace Engine {

// A curve as a file or a script gives it.
struct ClipCurve {
  // Names below the root; empty for the root itself.
  std::string Path;
  // A component, or "SceneObject".
  std::string Type = "Transform";
  // A number or a switch, or one part of a vector or colour: "Alpha", "LocalPosition.x". The prefix "m_", with which
  // stored scene data names properties, is allowed.
  std::string Property;
  AnimationCurve Keys;
  CurveShape Shape = CurveShape::AsKeyed;
};

// Calls the described method `Function` on the components of the animated root.
struct AnimationEvent {
  float Time = 0;
  std::string Function;
  Value Argument;
};

// What a curve writes to.
struct AnimatedProperty {
  // Raises ArgumentError for what a curve cannot animate.
  static AnimatedProperty Find(std::string path, const Type& type, std::string_view property);

  // As ClipCurve::Property, without the prefix.
  std::string Name() const { return part ? field->name + "." + part->name : field->name; }
  // Also when one of the two names the component by a base class.
  bool SameAs(const AnimatedProperty& other) const;

  std::string path;
  const Type* type;
  const Field* field;
  const Field* part;  // Of the field's value; null when the field itself is the number.
};

class AnimationClip : public Asset {
 public:
  struct Track {
    AnimatedProperty property;
    AnimationCurve curve;
  };

  bool Loop = false;

  std::shared_ptr<AnimationClip> Copy() const { return std::make_shared<AnimationClip>(*this); }

  // The time of the last key or event.
  float Length() const { return length_; }

  const std::vector<Track>& Tracks() const { return tracks_; }
  std::vector<ClipCurve> Curves() const;
  void SetCurves(const std::vector<ClipCurve>& curves);
  // Replaces the property's curve; one without keys removes it.
  void SetCurve(std::string path, const Type& type, std::string_view property, AnimationCurve curve);
  // Changes whenever the tracks do.
  uint32_t Version() const { return version_; }

  // In order of time.
  const std::vector<AnimationEvent>& Events() const { return events_; }
  void SetEvents(std::vector<AnimationEvent> events);
  void AddEvent(AnimationEvent event);

 private:
  void Measure();

  std::vector<Track> tracks_;
  std::vector<AnimationEvent> events_;
  float length_ = 0;
  uint32_t version_ = 0;
};

}  // namespace Engine
