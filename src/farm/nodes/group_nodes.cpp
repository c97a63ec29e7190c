/*
 * Plays one template on many objects by giving each object a node of its own and driving them
 * through one container. Init ends the holds below the target, lists the objects and stores the
 * container. Vary then steps it until it is over, and Free stops it. When Init returns early there
 * is no container, and Vary ends the node.
 */
#include "farm/nodes/group_nodes.h"

#include "animation/timeline/tl_leaves.h"
#include "farm/nodes/holds.h"
#include "farm/nodes/show_nodes.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using namespace Timeline;

constexpr float kPauseBetweenParts = 0.05f;
constexpr float kLeastInterval = 0.001f;

template <class T>
std::vector<Ref<SceneObject>> ObjectsOf(const std::vector<Ref<T>>& components) {
  std::vector<Ref<SceneObject>> objects;
  for (const Ref<T> component : components) objects.push_back(component->GetObject());
  return objects;
}

}  // namespace

std::vector<Ref<SceneObject>> SelectAllSprites::GetObjects() const {
  return ObjectsOf(root_->GetComponentsInChildren<SpriteRenderer>(include_inactive_));
}

std::vector<Ref<SceneObject>> SelectLevel1Objects::GetObjects() const {
  return ObjectsOf(root_->GetTransform().Children());
}

CompositeNode::CompositeNode(Ref<Object> target, Ref<PelkAnimFactory> factory, std::string template_name,
                             bool use_show_one)
    : _target(AsSceneObject(target)),
      _useShowOne(use_show_one),
      _factory(factory),
      _templateName(std::move(template_name)) {
  if (!_target) TlLifeNode::Stop();
}

// The object of a part that shows is switched off now and recorded, so that Free can undo it. An
// object that was off already is not recorded, and stays off if its part never begins.
TlNodePtr CompositeNode::PartFor(Ref<SceneObject> object) {
  if (!_useShowOne) return std::make_shared<PelkAnimHideOne>(object, _factory, _templateName);
  const auto part = std::make_shared<PelkAnimShowOne>(object, _factory, _templateName);
  if (object && object->ActiveSelf()) {
    hidden_.emplace_back(object, part);
    object->SetActive(false);
  }
  return part;
}

// The local copy keeps the container alive when a part's step stops this node and Free empties
// _container.
void CompositeNode::Vary(float delta_time) {
  const auto container = _container;
  if (container && !IsOver()) container->Step(delta_time);
  if (!container || container->IsOver()) Stop();
}

// The parts must be skipped first, because Free would merely stop them.
void CompositeNode::Skip() {
  if (const auto container = _container) container->Skip();
  TlNode::Skip();
}

void CompositeNode::Free() {
  if (const auto container = std::exchange(_container, nullptr)) container->Stop();
  for (const auto& [object, part] : std::exchange(hidden_, {})) {
    // A part that has begun answers for its object itself.
    if (object && !part->IsInitialized()) object->SetActive(true);
  }
}

void PelkAnimGroup::Init() {
  EndHoldsBelow(_target);
  // Stopping the holders may have run scripts that destroyed the target.
  if (!_target) return;
  const auto objects = SelectAllSprites(_target, true).GetObjects();
  _target->SetActive(true);
  std::shared_ptr<TlContainer> parts = std::make_shared<TlSequence>();
  if (!_playSequence) parts = std::make_shared<TlParallel>(0);
  for (const Ref<SceneObject> object : objects) {
    const TlNodePtr part = PartFor(object);
    // PartFor has already done this for a part that shows. The object of one that hides stays off
    // until the part activates it.
    if (object) object->SetActive(false);
    parts->Add(_playSequence ? std::make_shared<TlDelayWrap>(kPauseBetweenParts, part) : part);
  }
  _container = parts;
}

void PelkAnimList::Init() {
  EndHoldsBelow(_target);
  if (!_target) return;
  const auto objects = Deref(_targetSelector, "the selector").GetObjects();
  _target->SetActive(true);
  const auto parts = std::make_shared<TlParallel>(0);
  float delay = 0;
  for (const Ref<SceneObject> object : objects) {
    const TlNodePtr part = PartFor(object);
    // With an interval of 0.2, three objects get delays of 0, 0.2 and 0.4. At 0.001 or less
    // nothing is wrapped, and all start together.
    parts->Add(_interval > kLeastInterval ? std::make_shared<TlDelayWrap>(delay, part) : part);
    delay += _interval;
  }
  _container = parts;
}

}  // namespace Match3::Mainland
