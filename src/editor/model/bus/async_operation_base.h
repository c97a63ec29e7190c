// Work that can be awaited and answers with itself, also when it has failed: the waiter reads the error fields.
// T is the class that derives from this one, and is owned by shared_ptr.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "platform/scene/task.h"

namespace Match3Editor {

template <class T>
class AsyncOperationBase : public std::enable_shared_from_this<T> {
 public:
  virtual ~AsyncOperationBase() = default;

  int32_t ErrorCode() const { return error_code_; }
  const std::optional<std::string>& ErrorInfo() const { return error_info_; }

  Engine::Task<std::shared_ptr<T>> Perform() {
    auto task = pending_.emplace().GetTask();
    Execute();
    return task;
  }

  void SetSuccess() { Complete(0, std::nullopt); }
  void SetFailure(int32_t code, std::string info) { Complete(code, std::move(info)); }

 protected:
  // Starts the work, which ends with SetSuccess or SetFailure.
  virtual void Execute() = 0;

 private:
  void Complete(int32_t code, std::optional<std::string> info) {
    error_code_ = code;
    error_info_ = std::move(info);
    // The result holds the operation, so the operation must let go of it.
    if (const auto pending = std::exchange(pending_, std::nullopt)) pending->SetResult(this->shared_from_this());
  }

  int32_t error_code_ = 0;
  std::optional<std::string> error_info_;
  std::optional<Engine::CompletionSource<std::shared_ptr<T>>> pending_;
};

}  // namespace Match3Editor
