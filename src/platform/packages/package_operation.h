// Work of a package that may take frames. It ends once, as succeeded or failed, and reports a failure in its error text
// instead of raising it. What needs no network may be done when the call that starts it returns. Tasks await the
// shared_ptr; the work goes on whether or not anybody holds it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/delegate.h"
#include "platform/base/enum_names.h"
#include "platform/scene/task.h"

namespace Engine {

enum class PackageStatus { None, Processing, Succeeded, Failed };
LUMO_ENUM_NAMES(PackageStatus, None, Processing, Succeeded, Failed)

class PackageOperation : public std::enable_shared_from_this<PackageOperation> {
 public:
  virtual ~PackageOperation() = default;

  PackageStatus Status() const { return status_; }
  bool IsDone() const { return Succeeded() || status_ == PackageStatus::Failed; }
  bool Succeeded() const { return status_ == PackageStatus::Succeeded; }
  // Empty unless it failed.
  const std::string& ErrorText() const { return error_; }

  // Calls back when it ends; at once if it has. A callback's error is logged.
  void OnCompleted(Action<std::shared_ptr<PackageOperation>> callback);

 protected:
  friend class Package;
  friend class VersionPreparation;

  // Ends as `work` does.
  void Run(Task<> work);
  // Marks it as under way, with a task that is stopped when it ends.
  void Own(TaskHandle task);
  void Succeed() { End(PackageStatus::Succeeded, {}); }
  void Fail(std::string error) { End(PackageStatus::Failed, std::move(error)); }
  void DropCallbacks() { callbacks_.clear(); }

 private:
  Task<> Follow(Task<> work);
  void End(PackageStatus status, std::string error);

  PackageStatus status_ = PackageStatus::None;
  std::string error_;
  std::vector<TaskHandle> tasks_;
  std::vector<Action<std::shared_ptr<PackageOperation>>> callbacks_;
};

}  // namespace Engine
