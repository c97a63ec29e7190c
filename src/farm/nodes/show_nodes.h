// The nodes that make one object appear or disappear. Most hang it, under the name "obj", into a pooled instance of a
// template, play that once, and put it back; however they end, the object is in its place again.
//
// A target that is no scene object is an InvalidCastError. A node whose target is missing or destroyed does nothing and
// ends. A missing template or animator is an error of the first step, before anything has moved.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "animation/timeline/tl_node.h"
#include "farm/nodes/placement.h"
#include "platform/base/errors.h"

namespace Engine {
class Animator;
class SpriteRenderer;
}  // namespace Engine

namespace Match3::Mainland {

class PelkAnimFactory;

LUMO_ERROR(NotImplementedError, Engine::Error);

// Runs until its animator's state has played once, or the animator is hidden within its area. It must be held by
// shared_ptr.
class AnimatorNode : public Timeline::TlLifeNode, public std::enable_shared_from_this<AnimatorNode> {
 protected:
  explicit AnimatorNode(Engine::Ref<Engine::Object> target);

  // Both are false when the scripts that heard of it have ended the node or destroyed the target. The first ends the
  // node that is playing the target already.
  bool HoldTarget();
  bool ActivateTarget();
  // A skipped animator first races to the end of its clip.
  void StopAnimator();

  Engine::Ref<Engine::SceneObject> _target;
  Engine::Ref<Engine::Animator> _animator;

 private:
  void Vary(float delta_time) override;
};

// Its animator is that of a template's instance.
class TemplateNode : public AnimatorNode {
 public:
  TemplateNode(Engine::Ref<Engine::Object> target, Engine::Ref<PelkAnimFactory> factory, std::string template_name)
      : AnimatorNode(target), _factory(factory), _templateName(std::move(template_name)) {}

 protected:
  // The animator is then off. False when the target cannot be held.
  bool Acquire();
  void Release();

  Engine::Ref<Engine::Transform> _hangTf;

 private:
  Engine::Ref<PelkAnimFactory> _factory;
  std::string _templateName;
};

class PelkAnimShowObject : public TemplateNode {
 public:
  using TemplateNode::TemplateNode;

 protected:
  void Init() override;
  void Free() override;

 private:
  std::optional<TransformReplacement> _tr;
};

// Also gives the target's sprites the template's mask interaction while it plays.
class PelkAnimShowOne : public PelkAnimShowObject {
 public:
  using PelkAnimShowObject::PelkAnimShowObject;

 private:
  void Init() override;
  void Free() override;

  bool masked_ = false;
};

// Ends with the target inactive, even if it never started.
class PelkAnimHideOne : public PelkAnimShowObject {
 public:
  using PelkAnimShowObject::PelkAnimShowObject;

 private:
  void Free() override;
};

// Reveals the target through the template's sprite mask. Sprites below it that are switched off when the node is made
// stay out of this.
class PelkAnimMask : public TemplateNode {
 public:
  PelkAnimMask(Engine::Ref<Engine::Object> target, Engine::Ref<PelkAnimFactory> factory, std::string template_name);

 private:
  void Init() override;
  void Free() override;

  std::vector<Engine::Ref<Engine::SpriteRenderer>> _spriteRenderers;
  std::optional<TransformHandler> _th;
};

// Plays the target's own animator.
class PelkAnimShowOneAnimator : public AnimatorNode {
 public:
  // `args` is "state", "keep" or "state;keep". Without a state it plays the one that is named like the controller's
  // first clip; with "keep" the animator runs on afterwards.
  PelkAnimShowOneAnimator(Engine::Ref<Engine::Object> target, std::string_view args);

 private:
  void Init() override;
  void Free() override;

  std::optional<std::string> _defaultStateName;
  bool _keep = false;
};

}  // namespace Match3::Mainland
