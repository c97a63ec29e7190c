/*
 * Passes operations through two lists: StartOperation starts one at once and puts it in appended_,
 * and the next Update moves it to running_ before the walk.
 */
#include "core/kit/operations/operation_service.h"

#include "core/kit/operations/operation.h"
#include "core/kit/registry/service_object.h"
#include "platform/base/checked.h"
#include "platform/base/log.h"

using namespace Engine;

namespace LumoKit {

void OperationService::Launch(Ref<SceneObject> root) {
  ServiceObject<OperationService>::Launch<IOperationService>("OperationService", root);
}

Ref<OperationService> OperationService::DefaultService() { return ServiceObject<OperationService>::Instance(); }

void OperationService::StartOperation(std::shared_ptr<IOperation> operation) {
  IOperation& started = Deref(operation, "the operation");
  // Queued before Start, so that an operation started from inside Start comes after this one.
  appended_.push_back(operation);
  started.Start();
}

void OperationService::DestroyAll() {
  // The lists are empty before any operation's destructor runs.
  const auto running = std::exchange(running_, {});
  const auto appended = std::exchange(appended_, {});
}

void OperationService::Update() {
  running_.insert(running_.end(), appended_.begin(), appended_.end());
  appended_.clear();
  // The list does not grow during the walk, but DestroyAll may empty it.
  for (size_t i = 0; i < running_.size(); ++i) {
    // A copy, so that the operation outlives a DestroyAll called from its own Update.
    const auto operation = running_[i];
    CatchAndLog([&] { operation->Update(); });
    if (i >= running_.size() || !operation->IsDone()) continue;
    // Emptied before Finish, which may call DestroyAll and leave no such slot. The erase waits
    // until after the walk to keep the indices steady.
    running_[i] = nullptr;
    CatchAndLog([&] { operation->Finish(); });
  }
  std::erase(running_, nullptr);
}

}  // namespace LumoKit
