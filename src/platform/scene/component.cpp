#include "platform/scene/component.h"

#include <algorithm>

#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/reflect/convert.h"
#include "platform/scene/lifecycle.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/waits.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

Task<> CallLater(Component& component, const Method* method, float delay) {
  co_await Seconds(delay);
  method->Call({ToValue(component)});
}

}  // namespace

struct Component::DelayedCall {
  bool Matches(std::string_view name) const { return task.IsRunning() && (name.empty() || name == method->name); }

  const Method* method;
  TaskHandle task;
};

Component::Component() = default;
Component::~Component() = default;

Transform& Component::GetTransform() const { return object_->GetTransform(); }

const std::string& Component::Name() const { return object_->Name(); }

std::string Component::ToString() const { return Format("{0} ({1})", Name(), GetType()); }

void Component::SetEnabled(bool enabled) {
  enabled_ = enabled;
  // A constructor may switch itself off before it has an object.
  if (object_) Refresh();
}

void Component::Refresh() {
  const auto active = [this] { return object_->ActiveInHierarchy() && !destroying_; };
  if (creating_) return;
  if (active() && !created_) {
    created_ = creating_ = true;
    CatchAndLog([this] { OnCreate(); });
    creating_ = false;
  }
  if (!object_->ActiveInHierarchy() || destroying_) StopAllCoroutines();
  if (running_ == (active() && enabled_)) return;
  running_ = !running_;
  if (running_) World::Get<Lifecycle>().Enlist(*this);
  CatchAndLog([this] { running_ ? OnEnable() : OnDisable(); });
}

void Component::RunOnDestroy() {
  destroying_ = true;
  Refresh();
  if (std::exchange(created_, false)) CatchAndLog([this] { OnDestroy(); });
}

TaskHandle Component::StartCoroutine(const TaskHandle& task) {
  if (!task.IsRunning()) return task;
  if (object_->ActiveInHierarchy() && !destroying_) {
    std::erase_if(tasks_, [](const auto& other) { return other->Status() != TaskStatus::Running; });
    tasks_.push_back(task.State());
  } else {
    if (!destroying_) Log::Error(Format("A task cannot run on '{0}', which is inactive", Name()));
    task.Stop();
  }
  return task;
}

void Component::StopAllCoroutines() {
  for (const auto& task : std::exchange(tasks_, {})) task->Stop();
}

void Component::Invoke(std::string_view method, float delay) {
  const Method* found = GetType().FindMethod(method);
  if (!found) throw MissingMethodError(Format("{0} has no method '{1}'", GetType(), method));
  std::erase_if(delayed_calls_, [](const DelayedCall& call) { return call.task.IsDone(); });
  delayed_calls_.push_back({found, CallLater(*this, found, delay)});
}

void Component::CancelInvoke(std::string_view method) {
  for (const DelayedCall& call : delayed_calls_) {
    if (call.Matches(method)) call.task.Stop();
  }
}

bool Component::IsInvoking(std::string_view method) const {
  return std::ranges::any_of(delayed_calls_, [&](const DelayedCall& call) { return call.Matches(method); });
}

}  // namespace Engine
