// The two components that play a skeleton: one in the world, one on a canvas. Each builds its skeleton when it is
// created, or when its state is first asked for. Listeners of the state stay when the data is replaced.
#pragma once

#include <memory>
#include <string>

#include "platform/motion/skeleton/skeleton_state.h"
#include "platform/render/renderer.h"
#include "platform/ui/graphics/graphic.h"

namespace Engine {

class SkeletonPlayer {
 public:
  virtual ~SkeletonPlayer() = default;

  // Set on track 0 when the skeleton is built.
  std::string StartingAnimation;
  bool StartingLoop = false;
  float TimeScale = 1;

  const std::shared_ptr<SkeletonData>& Data() const { return data_; }
  void SetData(std::shared_ptr<SkeletonData> data);

  // Null until it is built.
  const std::shared_ptr<Skeleton>& GetSkeleton() const { return state_.GetSkeleton(); }
  SkeletonState& State();

 protected:
  void Step();

 private:
  std::shared_ptr<SkeletonData> data_;
  SkeletonState state_;
};

class WorldSkeleton : public Renderer, public SkeletonPlayer {
 public:
  Engine::Bounds LocalBounds() const override;

 protected:
  void OnCreate() override { State(); }

 private:
  void Update() override { Step(); }
  void Draw(const View& view, DrawList& list) override;
};

// The skeleton's origin lies on the rectangle's pivot; its size does not depend on the rectangle's.
class UiSkeleton : public MaskableGraphic, public SkeletonPlayer {
 public:
  // Canvas units for each unit of the skeleton.
  float Scale = Sprite::kDefaultPixelsPerUnit;

 protected:
  void OnCreate() override;
  void UpdateGeometry() override;
  void UpdateMaterial() override;

 private:
  void Update() override;
};

}  // namespace Engine
