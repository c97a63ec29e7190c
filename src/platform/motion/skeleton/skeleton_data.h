// A flat figure as its file gives it: bones, slots that hang sprites on them, and named animations. It does not change
// once it is loaded. Lengths are in the sprites' units.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/motion/animation_curve.h"
#include "platform/render/sprite.h"

namespace Engine {

// Values are relative to the parent; the rotation is in degrees, anticlockwise.
struct Bone {
  std::string Name;
  // An earlier bone; empty for a root.
  std::string Parent;
  float X = 0;
  float Y = 0;
  float Rotation = 0;
  float ScaleX = 1;
  float ScaleY = 1;
};

// Slots are drawn in order, each with its sprite's pivot on its bone.
struct Slot {
  std::string Name;
  std::string Bone;
  std::shared_ptr<Engine::Sprite> Sprite;
  Engine::Color Color = Engine::Color::White();
};

// The first five are a bone's, the rest a slot's.
enum class SkeletonProperty : int32_t { X, Y, Rotation, ScaleX, ScaleY, Red, Green, Blue, Alpha };
LUMO_ENUM_NAMES(SkeletonProperty, X, Y, Rotation, ScaleX, ScaleY, Red, Green, Blue, Alpha)

struct SkeletonCurve {
  bool OfBone() const { return Property < SkeletonProperty::Red; }

  // The bone's or the slot's name.
  std::string Target;
  SkeletonProperty Property = SkeletonProperty::X;
  AnimationCurve Keys;
  CurveShape Shape = CurveShape::AsKeyed;
  size_t index = 0;  // Of the target.
};

struct SkeletonEvent {
  float Time = 0;
  std::string Name;
};

struct SkeletonClip {
  std::string Name;
  std::vector<SkeletonCurve> Curves;
  std::vector<SkeletonEvent> Events;
  // The time of the last key or event.
  float Duration = 0;
};

class SkeletonData : public Asset {
 public:
  // Raises FormatError for a name that is missing or used twice.
  SkeletonData(std::vector<Bone> bones, std::vector<Slot> slots, std::vector<SkeletonClip> animations);

  const std::vector<Bone>& Bones() const { return bones_; }
  const std::vector<Slot>& Slots() const { return slots_; }
  // In the file's order.
  std::vector<std::string> AnimationNames() const;
  // Null when there is none.
  const SkeletonClip* FindAnimation(std::string_view name) const;

  // A root is its own parent.
  size_t ParentOf(size_t bone) const { return parents_[bone]; }
  size_t BoneOf(size_t slot) const { return slot_bones_[slot]; }

 private:
  void Resolve(SkeletonClip& animation) const;

  std::vector<Bone> bones_;
  std::vector<Slot> slots_;
  std::vector<SkeletonClip> animations_;
  std::vector<size_t> parents_;
  std::vector<size_t> slot_bones_;
};

}  // namespace Engine
