// The RtmProxy's ear on the client's threads. It has no state that changes: it only posts to the main thread, where
// what it posted does nothing if the proxy has gone.
#pragma once

#include "core/kit/events/event_dispatcher.h"
#include "services/chat/rtm_proxy.h"

namespace Supports {

class RtmProxy::ProcessorWorker final : public Engine::ChatProcessor,
                                        public std::enable_shared_from_this<ProcessorWorker> {
 public:
  explicit ProcessorWorker(std::weak_ptr<RtmProxy> proxy) : proxy_(std::move(proxy)) {}

  // The arguments are copied here, and become values on the main thread.
  template <class... Args>
  void PostEvent(const char* name, Args... args) const {
    Post([=](RtmProxy&) { NotifyEvent(name, args...); });
  }

  // A send's callback, which raises that event with the message's id and the error code.
  Engine::ChatClient::SendDone SendResult(const char* name) const;

  void SessionClosed(int32_t error) override;
  bool ReloginWillStart(int32_t last_error, int32_t retry_count) override;
  void ReloginCompleted(bool successful, bool retry_again, int32_t error, int32_t retry_count) override;
  void Kickout() override;
  void KickoutRoom(int64_t room_id) override;
  void Push(const Engine::ChatMessage& message) override;
  void PushGroup(const Engine::ChatMessage& message) override;

 private:
  void Post(std::function<void(RtmProxy&)> step) const;

  const Engine::MainThread main_thread_;
  const std::weak_ptr<RtmProxy> proxy_;
};

}  // namespace Supports
