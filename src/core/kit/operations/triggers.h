// Operations that succeed when a condition comes true, and never inside Perform. Only Abort fails them.
#pragma once

#include "core/kit/operations/operation_base.h"

namespace Supports {

// Waits for real seconds, whatever the time scale. Perform it once: a new Start does not rewind it.
class TimeTrigger final : public OperationBase {
 public:
  explicit TimeTrigger(float seconds) : seconds_(seconds) {}
  void Update() override;

 private:
  float seconds_;
  float elapsed_ = 0;
};

// Waits until the network-state service reports a connection.
class NetworkConnectedTrigger final : public OperationBase {
 public:
  void Update() override;
};

}  // namespace Supports
