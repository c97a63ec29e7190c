// Steps the running operations once in each frame, in the order in which they were started.
//
// An operation gets at least one Update, even when it ended inside Start, and then exactly one Finish. One started
// during a step waits for the next. An operation's error is logged and does not hold up the others.
#pragma once

#include <memory>
#include <vector>

#include "core/kit/registry/service_interfaces.h"
#include "platform/scene/component.h"

namespace LumoKit {

class OperationService final : public Engine::Component, public IOperationService {
 public:
  // Makes and registers the default service unless there is one, and places it under `root` if that is given.
  static void Launch(Engine::Ref<Engine::SceneObject> root = nullptr);
  static Engine::Ref<OperationService> DefaultService();

  void StartOperation(std::shared_ptr<IOperation> operation) override;
  // Forgets every operation without finishing any.
  void DestroyAll();

 private:
  void Update() override;

  std::vector<std::shared_ptr<IOperation>> running_;
  std::vector<std::shared_ptr<IOperation>> appended_;
};

}  // namespace LumoKit
