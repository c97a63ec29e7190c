// The nodes that animate a cloud group, each with one sequence of tween engine A. The target is the scene object that
// has the PelkClouds. Clouds that are missing, or have nothing to fade, are left out.
#pragma once

#include <vector>

#include "animation/timeline/tl_node.h"
#include "platform/base/color.h"
#include "platform/base/vector.h"
#include "platform/motion/tween/tween.h"

namespace Engine {
class Image;
class SceneObject;
class SpriteRenderer;
}  // namespace Engine

namespace Match3::Mainland {

class PelkClouds;

// Ends with its sequence, also when somebody else kills that. It must be held by shared_ptr.
class CloudNode : public Timeline::TlLifeNode, public std::enable_shared_from_this<CloudNode> {
 protected:
  explicit CloudNode(Engine::Ref<Engine::Object> target);

  virtual void Fill(Engine::Sequence sequence) = 0;
  void Init() override;
  void Free() override { _seq.Kill(); }

  Engine::Ref<PelkClouds> _target;
  // As the group listed them when the node was made.
  std::vector<Engine::Ref<Engine::SceneObject>> _clouds;

 private:
  void Vary(float delta_time) override;

  Engine::Sequence _seq;
};

// Fades to the colour's alpha. Ended early, it leaves the clouds as they are.
class PelkAnimCloudsFadeTo : public CloudNode {
 public:
  PelkAnimCloudsFadeTo(Engine::Ref<Engine::Object> target, Engine::Color color, float duration)
      : CloudNode(target), _color(color), _duration(duration) {}

 private:
  void Fill(Engine::Sequence sequence) override;

  Engine::Color _color;
  float _duration;
};

// Pushes the clouds away from the group's centre as they fade. However it ends, the group is then inactive, and the
// clouds that it moved are back in place and white.
class PelkAnimCloudsDisperse : public CloudNode {
 public:
  explicit PelkAnimCloudsDisperse(Engine::Ref<Engine::Object> target) : CloudNode(target) {}

 private:
  void Init() override;
  void Fill(Engine::Sequence sequence) override;
  void Free() override;

  std::vector<std::pair<Engine::Ref<Engine::SpriteRenderer>, Engine::Vector3>> _positions;
};

// The same for clouds that are UI images. In reverse they fade in and go to the group's saved positions.
class PelkAnimCloudsDisperseUI : public CloudNode {
 public:
  PelkAnimCloudsDisperseUI(Engine::Ref<Engine::Object> target, bool reverse) : CloudNode(target), _reverse(reverse) {}

 private:
  void Fill(Engine::Sequence sequence) override;
  void Free() override;

  bool _reverse;
  // Read as anchored positions and written as local ones: the clouds are anchored at their group's pivot.
  std::vector<std::pair<Engine::Ref<Engine::Image>, Engine::Vector3>> _positions;
};

}  // namespace Match3::Mainland
