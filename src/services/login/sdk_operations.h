// Requests to the platform SDK as operations. Each ends when its answer arrives as a named event, whoever asked for
// that, and none has a time-out.
#pragma once

#include <vector>

#include "core/kit/events/event_args.h"
#include "core/kit/operations/operation_base.h"
#include "core/kit/sdk_values/kq_session.h"

namespace Supports {

class SdkEventOperation : public OperationBase {
 public:
  void Finish() override;

 protected:
  using Outcome = Engine::Value (*)(const std::shared_ptr<EventArgs>& payload);

  // From now until Finish. The result is what `outcome` makes of the payload, and nil without one.
  void SucceedOn(std::string event_name, Outcome outcome = nullptr);
  // With the event's first argument, which must be a KQError.
  void FailOn(std::string event_name);

 private:
  void Listen(std::string event_name, EventHandler handler);

  std::vector<std::pair<std::string, EventHandler>> handlers_;
};

// The SDK proxy installs by itself, and does not use this.
class TovikInitOperation final : public SdkEventOperation {
 public:
  void Start() override;
};

// Logs in to the cached account, or else as a guest, once the game server has answered a probe in any way at all.
class TovikLoginOperation final : public SdkEventOperation {
 public:
  std::shared_ptr<brisvanegame::KQSession> Session() const;
  void Start() override;

 private:
  void OnProbeResult(int32_t code, const std::string& data);
};

class TovikLogoutOperation final : public SdkEventOperation {
 public:
  void Start() override;
};

class TovikBindOperation final : public SdkEventOperation {
 public:
  explicit TovikBindOperation(brisvanegame::KQAccountType account_type) : account_type_(account_type) {}

  brisvanegame::KQAccountType AccountType() const { return account_type_; }
  // A bind stores no result, so this is null: the session comes with "KQAccount_OnBindOrLoginSuccess".
  std::shared_ptr<brisvanegame::KQSession> Session() const;
  void Start() override;

 private:
  brisvanegame::KQAccountType account_type_;
};

// These two succeed whether or not the permission is granted.
class RequestIdfaTrackingOperation final : public SdkEventOperation {
 public:
  void Start() override;
};

class RequestNotificationOperation final : public SdkEventOperation {
 public:
  void Start() override;
};

class HelpshiftUnreadOperation final : public SdkEventOperation {
 public:
  // InvalidCastError before it has succeeded.
  int32_t UnreadCount() const { return Engine::FromValue<int32_t>(Object()); }
  void Start() override;
};

}  // namespace Supports
