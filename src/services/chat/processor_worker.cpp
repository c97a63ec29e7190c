/*
 * Turns what the chat client reports on its own threads into steps on the main thread. Post wraps
 * each step with a weak reference to the proxy and runs it only if the proxy can still be locked.
 * Most callbacks just raise an event through PostEvent, while a closed session or a relogin given
 * up also changes the proxy and invokes ConnectionLost.
 */
#include "services/chat/processor_worker.h"

#include "core/kit/events/m3_events.h"
#include "platform/base/log.h"

namespace Supports {

using Engine::ChatMessage;
using namespace M3Events;

namespace {

const char* EventFor(const ChatMessage& message, const char* command, const char* chat, const char* other) {
  if (message.message_type == ChatMessage::kCommand) return command;
  return message.message_type == ChatMessage::kChat ? chat : other;
}

}  // namespace

void RtmProxy::ProcessorWorker::Post(std::function<void(RtmProxy&)> step) const {
  main_thread_.Post([weak = proxy_, step = std::move(step)] {
    if (const auto proxy = weak.lock()) step(*proxy);
  });
}

// The callback owns the worker until the client lets go of it, but the worker holds the proxy
// weakly, so a pending send does not keep the proxy alive.
Engine::ChatClient::SendDone RtmProxy::ProcessorWorker::SendResult(const char* name) const {
  return [self = shared_from_this(), name](int64_t message_id, int32_t error) {
    self->PostEvent(name, message_id, error);
  };
}

void RtmProxy::ProcessorWorker::SessionClosed(int32_t error) {
  Post([error](RtmProxy& proxy) {
    // A script's error in its handler of the closing must not cost the recovery.
    Engine::CatchAndLog([&] { proxy.Close(); });
    // By now Close has erased token and login, so recovery starts from nothing.
    proxy.ConnectionLost.Invoke();
    NotifyEvent(M3_RtmSessionClosed, error);
  });
}

bool RtmProxy::ProcessorWorker::ReloginWillStart(int32_t last_error, int32_t retry_count) {
  PostEvent(M3_RtmReloginWillStart, last_error, retry_count);
  // The answer is due on the client's thread, so no event handler can influence it.
  return false;
}

void RtmProxy::ProcessorWorker::ReloginCompleted(bool successful, bool retry_again, int32_t error,
                                                 int32_t retry_count) {
  Post([=](RtmProxy& proxy) {
    // Only a final failure drops the login. The token stays, unlike in SessionClosed.
    if (!successful && !retry_again) {
      proxy.LoginErase();
      proxy.ConnectionLost.Invoke();
    }
    NotifyEvent(M3_RtmReloginCompleted, successful, retry_again, error, retry_count);
  });
}

void RtmProxy::ProcessorWorker::Kickout() { PostEvent(M3_RtmKickout); }

void RtmProxy::ProcessorWorker::KickoutRoom(int64_t room_id) { PostEvent(M3_RtmKickoutRoom, room_id); }

void RtmProxy::ProcessorWorker::Push(const ChatMessage& message) {
  PostEvent(EventFor(message, M3_RtmPushCmd, M3_RtmPushChat, M3_RtmPushMessage), message);
}

void RtmProxy::ProcessorWorker::PushGroup(const ChatMessage& message) {
  PostEvent(EventFor(message, M3_RtmPushGroupCmd, M3_RtmPushGroupChat, M3_RtmPushGroupMessage), message);
}

}  // namespace Supports
