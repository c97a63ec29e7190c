#include "platform/scene/lifecycle.h"

#include "platform/scene/scene_object.h"
#include "platform/scene/task_scheduler.h"
#include "platform/scene/time.h"

namespace Engine {

void Lifecycle::Enlist(Component& component) {
  if (!component.started_) unstarted_.push_back(component);
  for (size_t i = 0; i < listed_.size(); ++i) {
    const uint8_t bit = Component::Bit(static_cast<FrameCallback>(i));
    if ((component.ignored_ | component.listed_) & bit) continue;
    component.listed_ |= bit;
    listed_[i].push_back(component);
  }
}

void Lifecycle::RunStarts() {
  // A Start may enable further components, which are started in the same pass.
  for (size_t i = 0; i < unstarted_.size(); ++i) {
    Component* component = unstarted_[i].Get();
    if (!component || !component->running_ || std::exchange(component->started_, true)) continue;
    CatchAndLog([&] { component->Start(); });
  }
  unstarted_.clear();
}

void Lifecycle::Run(FrameCallback callback) {
  static constexpr void (Component::* kMethods[])() = {&Component::FixedUpdate, &Component::Update,
                                                       &Component::LateUpdate};
  RunStarts();
  const auto method = kMethods[static_cast<size_t>(callback)];
  std::vector<Ref<Component>>& listed = listed_[static_cast<size_t>(callback)];
  for (size_t i = 0, count = listed.size(); i < count; ++i) {
    Component* component = listed[i].Get();
    if (component && component->running_ && component->started_) CatchAndLog([&] { (component->*method)(); });
  }
  Prune(callback);
}

void Lifecycle::Prune(FrameCallback callback) {
  std::erase_if(listed_[static_cast<size_t>(callback)], [bit = Component::Bit(callback)](Ref<Component> entry) {
    Component* component = entry.Get();
    if (component && component->running_ && !(component->ignored_ & bit)) return false;
    if (component) component->listed_ &= ~bit;
    return true;
  });
}

void Lifecycle::DestroyLater(Object& object, float delay) {
  doomed_.push_back({object, Time::NowAsDouble() + (delay > 0 ? delay : 0)});
}

void Lifecycle::DestroyDue() {
  // What an OnDestroy dooms goes in the same pass.
  for (size_t i = 0; i < doomed_.size(); ++i) {
    if (doomed_[i].due <= Time::NowAsDouble()) DestroyImmediate(doomed_[i].object);
  }
  std::erase_if(doomed_, [](const Doomed& doomed) { return !doomed.object; });
}

void Lifecycle::FreeDestroyed() {
  // While time stands still no fixed step comes to do this.
  if (HasDestroyed()) Prune(FrameCallback::FixedUpdate);
  // A destructor, or the clean-up of a task, may destroy more.
  while (HasDestroyed()) {
    const auto batch = std::exchange(destroyed_, {});
    // Tasks go before the memory of their owners does, since their clean-up may touch it.
    World::Get<TaskScheduler>().StopOrphans();
  }
}

}  // namespace Engine
