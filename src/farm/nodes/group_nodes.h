// The nodes that show or hide many objects with one template. They choose their parts in their first step, and a skip
// brings every part to its end state. After a stop, what was hidden for a part that never began is shown again.
#pragma once

#include <string>
#include <vector>

#include "animation/timeline/tl_container.h"
#include "platform/base/ref.h"

namespace Engine {
class SceneObject;
}

namespace Match3::Mainland {

class PelkAnimFactory;

class ITargetSelector {
 public:
  virtual ~ITargetSelector() = default;
  virtual std::vector<Engine::Ref<Engine::SceneObject>> GetObjects() const = 0;
};

// The objects of the sprites on and below the root, depth first.
class SelectAllSprites : public ITargetSelector {
 public:
  SelectAllSprites(Engine::Ref<Engine::SceneObject> root, bool include_inactive)
      : root_(root), include_inactive_(include_inactive) {}
  std::vector<Engine::Ref<Engine::SceneObject>> GetObjects() const override;

 private:
  Engine::Ref<Engine::SceneObject> root_;
  bool include_inactive_;
};

// The root's direct children.
class SelectLevel1Objects : public ITargetSelector {
 public:
  explicit SelectLevel1Objects(Engine::Ref<Engine::SceneObject> root) : root_(root) {}
  std::vector<Engine::Ref<Engine::SceneObject>> GetObjects() const override;

 private:
  Engine::Ref<Engine::SceneObject> root_;
};

class CompositeNode : public Timeline::TlLifeNode {
 public:
  void Skip() override;

 protected:
  CompositeNode(Engine::Ref<Engine::Object> target, Engine::Ref<PelkAnimFactory> factory, std::string template_name,
                bool use_show_one);

  // One that shows hides the object until then.
  Timeline::TlNodePtr PartFor(Engine::Ref<Engine::SceneObject> object);

  Engine::Ref<Engine::SceneObject> _target;
  bool _useShowOne;
  std::shared_ptr<Timeline::TlContainer> _container;

 private:
  void Vary(float delta_time) override;
  void Free() override;

  Engine::Ref<PelkAnimFactory> _factory;
  std::string _templateName;
  // What this node has hidden, with the parts that are to show it.
  std::vector<std::pair<Engine::Ref<Engine::SceneObject>, std::shared_ptr<Timeline::TlLifeNode>>> hidden_;
};

// Every sprite of the target: all at once, or each a moment after the one before has ended.
class PelkAnimGroup : public CompositeNode {
 public:
  PelkAnimGroup(Engine::Ref<Engine::Object> target, Engine::Ref<PelkAnimFactory> factory, std::string template_name,
                bool play_sequence, bool use_show_one)
      : CompositeNode(target, factory, std::move(template_name), use_show_one), _playSequence(play_sequence) {}

 private:
  void Init() override;

  bool _playSequence;
};

// The selected objects, each `interval` seconds after the one before has started.
class PelkAnimList : public CompositeNode {
 public:
  PelkAnimList(Engine::Ref<Engine::Object> target, Engine::Ref<PelkAnimFactory> factory, std::string template_name,
               std::shared_ptr<ITargetSelector> selector, float interval, bool use_show_one)
      : CompositeNode(target, factory, std::move(template_name), use_show_one),
        _targetSelector(std::move(selector)),
        _interval(interval) {}

 private:
  void Init() override;

  std::shared_ptr<ITargetSelector> _targetSelector;
  float _interval;
};

}  // namespace Match3::Mainland
