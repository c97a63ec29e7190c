/*
 * Steps the root nodes of a timeline and lets an owner stop those it started. Update walks the
 * system's list with `next_`, an index that Del and Clear adjust under it, while a scope holds a
 * second pointer to the same nodes. A node stopped through its scope is over, and the system drops
 * it when Update next reaches it.
 */
#include "animation/timeline/tl_system.h"

#include <algorithm>

#include "platform/base/checked.h"
#include "platform/base/log.h"
#include "platform/scene/world.h"

namespace Timeline {
namespace {

using namespace Engine;

struct FirstSystem {
  std::shared_ptr<TlSystem> system;
};

// Nobody would step it again, so it would never be over, nor give back what it holds.
void StepOrStop(TlNode& node, float delta) {
  try {
    node.Step(delta);
  } catch (...) {
    // If Stop fails as well, the base Stop still marks the node over, and the step's own error is
    // the one rethrown.
    if (!CatchAndLog([&] { node.Stop(); })) node.TlNode::Stop();
    throw;
  }
}

}  // namespace

std::shared_ptr<TlSystem> TlSystem::Create() {
  std::shared_ptr<TlSystem> system(new TlSystem());
  if (!DefaultSystem()) World::Get<FirstSystem>().system = system;
  return system;
}

std::shared_ptr<TlSystem> TlSystem::DefaultSystem() { return World::Get<FirstSystem>().system; }

TlNodePtr TlSystem::Add(TlNodePtr node) {
  Deref(node, "the node");
  return _list.emplace_back(std::move(node));
}

void TlSystem::Del(const TlNodePtr& node) {
  const auto found = std::ranges::find(_list, node);
  if (found != _list.end()) RemoveAt(found - _list.begin());
}

void TlSystem::RemoveAt(size_t index) {
  // Keeps the walk in place. With A, B and C listed and B being stepped, `next_` is 2; if B
  // deletes A it becomes 1, which is now C's index.
  if (index < next_) --next_;
  _list.erase(_list.begin() + static_cast<ptrdiff_t>(index));
}

void TlSystem::Clear() {
  for (std::vector nodes = _list; !nodes.empty(); nodes.pop_back()) {
    if (!nodes.back()->IsOver()) nodes.back()->Stop();
  }
  _list.clear();
  next_ = 0;
}

void TlSystem::Update(float delta) {
  if (std::exchange(updating_, true)) throw InvalidOperationError("A timeline cannot update inside its own update");
  const ScopeExit leave([&] { updating_ = false; });
  for (next_ = 0; next_ < _list.size();) {
    const TlNodePtr node = _list[next_++];
    // Unless its step has removed it already.
    ScopeExit drop([&] {
      if (next_ > 0 && _list[next_ - 1] == node) RemoveAt(next_ - 1);
    });
    if (!node->IsOver()) StepOrStop(*node, delta);
    if (!node->IsOver()) drop.Dismiss();
  }
}

TlScope::TlScope(std::shared_ptr<TlSystem> system) : _system(system ? std::move(system) : TlSystem::DefaultSystem()) {}

TlNodePtr TlScope::Register(TlNodePtr node) {
  Deref(node, "the node");
  return _list.emplace_back(std::move(node));
}

void TlScope::Unregister(const TlNodePtr& node) {
  const auto found = std::ranges::find(_list, node);
  if (found != _list.end()) _list.erase(found);
}

void TlScope::RunTimeline(TlNodePtr node) {
  if (!_system) throw InvalidOperationError("The scope was made before any timeline system");
  _system->Add(Register(std::move(node)));
}

bool TlScope::IsEmpty() {
  std::erase_if(_list, [](const TlNodePtr& node) { return node->IsOver(); });
  return _list.empty();
}

void TlScope::Dispose() {
  // The list is emptied before the first Stop, so a Stop that unregisters its node does not
  // disturb the loop.
  for (const TlNodePtr& node : std::exchange(_list, {})) node->Stop();
}

}  // namespace Timeline
