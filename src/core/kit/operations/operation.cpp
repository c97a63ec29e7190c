/*
 * Keeps the outcome of an operation apart from its announcement. Start, SetSuccess and SetFailure
 * replace status, result and error together through SetOutcome, so nothing of an earlier outcome
 * is left over. The callbacks wait until the service calls Finish.
 */
#include "core/kit/operations/operation.h"

#include "core/kit/operations/operation_service.h"
#include "platform/base/errors.h"

using namespace Engine;

namespace LumoKit {

void Operation::CompletedEvent::Add(const Callback& callback) const {
  if (!operation_.IsDone()) return operation_.completed_.Add(callback);
  // Holds the operation while the callback runs, since the callback may drop the last other
  // reference to it.
  const auto alive = operation_.weak_from_this().lock();
  if (callback) callback(operation_);
}

std::shared_ptr<Operation> Operation::Perform() {
  const Ref<OperationService> service = OperationService::DefaultService();
  if (!service) throw InvalidOperationError("Default Operation Service NOT ready !!");
  // Needs an owning shared_ptr; without one, shared_from_this throws std::bad_weak_ptr.
  const auto self = shared_from_this();
  service->StartOperation(self);
  return self;
}

void Operation::Start() { SetOutcome(EStatus::Running, {}, 0, std::nullopt); }

void Operation::Finish() {
  progress_ = 1;
  const auto alive = weak_from_this().lock();
  completed_.Invoke(*this);
}

void Operation::SetSuccess(Value result) { SetOutcome(EStatus::Succeed, std::move(result), 0, std::nullopt); }

void Operation::SetFailure(int32_t code, std::optional<std::string> info) {
  SetOutcome(EStatus::Failed, {}, code, std::move(info));
}

void Operation::SetOutcome(EStatus status, Value result, int32_t code, std::optional<std::string> info) {
  status_ = status;
  object_ = std::move(result);
  error_code_ = code;
  error_info_ = std::move(info);
}

}  // namespace LumoKit
