// One figure's own bones and slots. An animation writes only what it has curves for, so a value set from outside stays
// until one does.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "platform/base/matrix.h"
#include "platform/motion/skeleton/skeleton_data.h"

namespace Engine {

class Skeleton : public std::enable_shared_from_this<Skeleton> {
 public:
  // A slot as it is drawn: its corners run clockwise from the sprite's lower left.
  struct Quad {
    const Sprite* sprite;
    std::array<Vector2, 4> corners;
    std::array<Vector2, 4> uv;
    Color color;
  };

  explicit Skeleton(std::shared_ptr<SkeletonData> data);

  const std::shared_ptr<SkeletonData>& Data() const { return data_; }
  // The first of that name, or null. It keeps the skeleton alive.
  std::shared_ptr<Bone> FindBone(std::string_view name);
  std::shared_ptr<Slot> FindSlot(std::string_view name);

  void SetToSetupPose();
  // `animation` is one of its data's.
  void Apply(const SkeletonClip& animation, float time);
  // Gives what the animation has curves for the values of the file.
  void Undo(const SkeletonClip& animation);

  // The visible slots in drawing order. Valid until the next call.
  std::span<const Quad> Quads();

 private:
  std::shared_ptr<SkeletonData> data_;
  std::vector<Bone> bones_;
  std::vector<Slot> slots_;
  std::vector<Matrix4> matrices_;
  std::vector<Quad> quads_;
};

}  // namespace Engine
