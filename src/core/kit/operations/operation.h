// Asynchronous work with a status, a result and completion callbacks. Make one with make_shared and Perform it: it
// starts at once, is updated in each frame, and is finished in the frame in which it is found done. A task can co_await
// it. Main thread only.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/base/enum_names.h"
#include "platform/base/event.h"
#include "platform/reflect/value.h"

namespace LumoKit {

class IOperation {
 public:
  virtual ~IOperation() = default;

  virtual bool IsDone() const = 0;
  virtual void Start() = 0;
  virtual void Update() = 0;
  virtual void Finish() = 0;
};

class Operation : public IOperation, public std::enable_shared_from_this<Operation> {
 public:
  enum class EStatus : int32_t { None, Running, Succeed, Failed };
  using Callback = Engine::Action<Operation&>;

  static constexpr int32_t kAbortCode = -6;

  class CompletedEvent {
   public:
    explicit CompletedEvent(Operation& operation) : operation_(operation) {}
    // On an operation that is done, the callback is called at once and not kept.
    void Add(const Callback& callback) const;
    void Remove(const Callback& callback) const { operation_.completed_.Remove(callback); }

   private:
    Operation& operation_;
  };

  EStatus Status() const { return status_; }
  bool IsDone() const final { return IsSuccess() || IsFailure(); }
  bool IsRunning() const { return status_ == EStatus::Running; }
  bool IsSuccess() const { return status_ == EStatus::Succeed; }
  bool IsFailure() const { return status_ == EStatus::Failed; }
  int32_t ErrorCode() const { return error_code_; }
  const std::optional<std::string>& ErrorInfo() const { return error_info_; }
  // The result of a success.
  const Engine::Value& Object() const { return object_; }
  float Progress() const { return progress_; }
  CompletedEvent Completed() { return CompletedEvent(*this); }

  // Hands it to the default OperationService; InvalidOperationError when there is none.
  std::shared_ptr<Operation> Perform();

  // Overrides of Start and Finish call these. The callbacks stay after Finish, for a further run.
  void Start() override;
  void Update() override {}
  void Finish() override;
  virtual void SetSuccess(Engine::Value result);
  virtual void SetFailure(int32_t code, std::optional<std::string> info);
  // Drops the callbacks.
  virtual void Clear() { completed_.Clear(); }
  // Fails it with kAbortCode. The callbacks run in the service's next step, as for any other end.
  virtual void Abort() { SetFailure(kAbortCode, "Abort"); }

  // For the caller's own use.
  int32_t Magic = 0;

 protected:
  Operation() = default;
  void SetProgress(float progress) { progress_ = progress; }

 private:
  void SetOutcome(EStatus status, Engine::Value result, int32_t code, std::optional<std::string> info);

  EStatus status_ = EStatus::None;
  int32_t error_code_ = 0;
  std::optional<std::string> error_info_;
  Engine::Value object_;
  float progress_ = 0;
  Engine::Event<Operation&> completed_;
};
LUMO_ENUM_NAMES(Operation::EStatus, None, Running, Succeed, Failed)

}  // namespace LumoKit
