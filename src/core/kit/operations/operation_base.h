// An operation whose failure is also a KQError, which named events pass on to the scripts. A later outcome overwrites
// an earlier one, but Error stays through a new Start and a success.
//
// A class that overrides one SetFailure keeps the others with `using OperationBase::SetFailure`.
#pragma once

#include "core/kit/operations/operation.h"
#include "core/kit/sdk_values/kq_error.h"

namespace Supports {

class OperationBase : public LumoKit::Operation {
 public:
  OperationBase() = default;

  const std::shared_ptr<brisvanegame::KQError>& Error() const { return error_; }
  void SetError(std::shared_ptr<brisvanegame::KQError> error) { error_ = std::move(error); }

  void SetFailure(int32_t code, std::optional<std::string> info) override;
  // ErrorInfo becomes the error's JSON text.
  virtual void SetFailure(std::shared_ptr<brisvanegame::KQError> error);
  // The same, after the full type name of the step that failed and " : ".
  virtual void SetFailure(const LumoKit::Operation& step, std::shared_ptr<brisvanegame::KQError> error);

 private:
  void Fail(std::string info_prefix, std::shared_ptr<brisvanegame::KQError> error);

  std::shared_ptr<brisvanegame::KQError> error_;
};

}  // namespace Supports
