/*
 * Keeps one token operation and one login operation for the chat service, and sends messages and
 * queries through the client that the login owns. The caller first gets a token with TokenAsync,
 * then passes it to LoginAsync, and each raises an event when it ends. The client is reached only
 * through the held login, so erasing the login also takes the client away from every other method.
 * Answers to sends and queries come in on the client's threads and reach the scripts through the
 * worker.
 */
#include "services/chat/rtm_proxy.h"

#include "core/kit/events/m3_events.h"
#include "core/kit/logging/lumo_log.h"
#include "platform/base/checked.h"
#include "platform/base/deployment.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "services/chat/processor_worker.h"
#include "services/held_operation.h"
#include "services/login/game_login_operation.h"

namespace Supports {

using namespace Engine;
using brisvanegame::KQError;
using LumoKit::LumoLog;

namespace {

constexpr int32_t kDefaultPort = 13321;
// Being neither chat nor command, this type is raised by ProcessorWorker as a plain message event
// at the receiver.
constexpr uint8_t kCustomType = 52;
constexpr int32_t kNoClient = -2;

int32_t StartCode(bool started) { return started ? 0 : -1; }

// Every query's event has one, with code 0 for a success.
std::shared_ptr<KQError> QueryError(std::string_view query, int32_t code) {
  // Code 0 with the query "chats" gives the text "fetch_group_chats_err_0", so a handler must look
  // at the code and not at whether an error is there.
  return KQError::E(code, Format("fetch_group_{0}_err_{1}", query, code));
}

}  // namespace

std::shared_ptr<RtmProxy> RtmProxy::Create() {
  const std::shared_ptr<RtmProxy> proxy(new RtmProxy());
  // The worker needs a weak reference to the proxy, which exists only once a shared_ptr owns it,
  // so this cannot be done in the constructor.
  proxy->worker_ = std::make_shared<ProcessorWorker>(proxy);
  proxy->library_->Start({.secure = !Deployment::TryString("hosts.chat").value_or("").starts_with("http://"),
                          .relogin_by_address = true,
                          .connect_timeout_seconds = kRtmConnectTimeoutSeconds});
  return proxy;
}

std::string RtmProxy::K_END_POINT() {
  const std::string authority(Text::SplitOnce(Deployment::Host("chat"), "://").second);
  // A bracketed IPv6 address has colons without having a port. "[::1]" therefore becomes
  // "[::1]:13321", while "[::1]:90" and "host:90" are kept as they are.
  const bool has_port = Text::Contains(authority, ":") && !authority.ends_with(']');
  return has_port ? authority : Format("{0}:{1}", authority, kDefaultPort);
}

int32_t RtmProxy::K_PROJECT_ID() {
  const std::optional<int64_t> id = Deployment::TryInteger("chat.projectId");
  if (!id) throw MissingKeyError("The deployment setting \"chat.projectId\" is missing");
  return Narrow<int32_t>(*id);
}

// Tells that both steps once succeeded, not that the connection still stands; ClientOk tells that.
// It turns false when either operation is erased.
bool RtmProxy::LoginOk() const { return HasSucceeded(token_) && HasSucceeded(login_); }

std::shared_ptr<KQError> RtmProxy::LoginError() const {
  // The token's error comes first, as the earlier step. Null means that neither operation holds an
  // error.
  if (token_ && token_->Error()) return token_->Error();
  return login_ ? login_->Error() : nullptr;
}

std::shared_ptr<RtmTokenOperation> RtmProxy::TokenAsync(std::shared_ptr<M3LoginData> session, bool force) {
  if (token_ && !token_->IsFailure()) return token_;
  const auto token = StartHeld(token_, Bind<&RtmProxy::TokenCompleted>(this), std::move(session), force);
  LumoLog::Debug("ovk/rtm/> RTM token");
  return token;
}

void RtmProxy::TokenCompleted(LumoKit::Operation& operation) {
  // Uses the operation it was given and not `token_`, which a handler may have erased or replaced.
  // The cast holds because StartHeld adds this callback only to a token operation.
  const auto& token = static_cast<RtmTokenOperation&>(operation);
  if (token.IsSuccess()) {
    LumoLog::Debug("ovk/rtm/> RTM token OK.");
    return NotifyEvent(M3Events::M3_RtmTokenOk, Deref(token.TokenData(), "the token").Token);
  }
  LumoLog::Debug("ovk/rtm/> RTM token FAILED. error=" + ErrorJson(token));
  NotifyEvent(M3Events::M3_RtmTokenErr, token.Error());
}

void RtmProxy::TokenErase() { Erase(token_); }

std::shared_ptr<RtmLoginOperation> RtmProxy::LoginAsync(const std::shared_ptr<M3LoginData>& session,
                                                        std::optional<std::string> rtm_token) {
  // A login still under way has a user id of 0 and so fails this test. Calling again before the
  // answer closes that attempt and starts another.
  if (ClientOk()) return login_;
  LoginErase();
  std::string end_point;
  int32_t project_id = 0;
  try {
    // Either call may raise for a missing setting. The login is started all the same, so that the
    // caller gets an operation and a failure event in place of an exception.
    project_id = K_PROJECT_ID();
    end_point = K_END_POINT();
  } catch (const Error& error) {
    // With no endpoint the login fails for want of a client.
    LumoLog::Warning("ovk/rtm/> " + error.Message());
  }
  const auto login = StartHeld(login_, Bind<&RtmProxy::LoginCompleted>(this), end_point, project_id,
                               session ? session->Openid : std::nullopt, std::move(rtm_token), worker_);
  LumoLog::Debug("ovk/rtm/> RTM login");
  return login;
}

void RtmProxy::LoginCompleted(LumoKit::Operation& operation) {
  const auto& login = static_cast<RtmLoginOperation&>(operation);
  if (login.IsSuccess()) {
    LumoLog::Debug("ovk/rtm/> RTM login OK.");
    // Done before the event, so that its handlers find the language already set.
    if (Client()) Client()->SetTranslatedLanguage("en");
    return NotifyEvent(M3Events::M3_RtmLoginOk);
  }
  LumoLog::Debug("ovk/rtm/> RTM login FAILED. error=" + ErrorJson(login));
  // The client is closed, but `login_` stays, so LoginError can still report the failure to the
  // event's handlers.
  if (Client()) Client()->Close();
  NotifyEvent(M3Events::M3_RtmLoginErr, login.Error());
}

void RtmProxy::LoginErase() {
  // Must come before Erase: Client() finds the client through `login_` and gives null afterwards.
  if (Client()) Client()->Close();
  Erase(login_);
}

void RtmProxy::Reset() {
  TokenErase();
  LoginErase();
}

void RtmProxy::Close() {
  Reset();
  NotifyEvent(M3Events::M3_RtmClose);
}

void RtmProxy::Shutdown() {
  // Cleared first, so that nothing which follows from closing the client can start a recovery.
  ConnectionLost.Clear();
  Reset();
  NotifyEvent(M3Events::M3_RtmShutdown);
}

int32_t RtmProxy::SendGroupChat(int64_t group_id, std::optional<std::string> message) {
  if (!ClientOk()) return kNoClient;
  // A null message stops the expression before it is dereferenced, and gives -1.
  return StartCode(message && Client()->SendToGroup(group_id, ChatMessage::kChat, *std::move(message), "",
                                                    worker_->SendResult(M3Events::M3_RtmSendGroupChat)));
}

int32_t RtmProxy::SendGroupMessage(int64_t group_id, std::optional<std::string> message, std::string attrs) {
  if (!ClientOk()) return kNoClient;
  return StartCode(message && Client()->SendToGroup(group_id, kCustomType, *std::move(message), std::move(attrs),
                                                    worker_->SendResult(M3Events::M3_RtmSendGroupMessage)));
}

int32_t RtmProxy::SendMessage(int64_t uid, std::optional<std::string> message, std::string attrs) {
  if (!ClientOk()) return kNoClient;
  return StartCode(message && Client()->SendToUser(uid, kCustomType, *std::move(message), std::move(attrs),
                                                   worker_->SendResult(M3Events::M3_RtmSendMessage)));
}

int32_t RtmProxy::FetchGroupChats(int64_t group_id, int32_t index, int32_t count, bool descent, int64_t begin_ms,
                                  int64_t ended_ms, int64_t cursor_id) {
  // Queries need only the connection, whereas the sends also need a login answered with a positive
  // user id.
  if (!IsConnected()) return kNoClient;
  // Runs on a client thread, so it captures the worker and the caller's numbers but not the proxy.
  const auto done = [=, worker = worker_](ChatHistory history, int32_t error) {
    worker->PostEvent(M3Events::M3_RtmFetchGroupChats, QueryError("chats", error), group_id, index,
                      MakeList(std::move(history.messages)));
  };
  // The fields go by position, and `descent` comes before `count` here, the reverse of this
  // method's parameters.
  return StartCode(Client()->GetGroupHistory(
      {group_id, descent, count, begin_ms, ended_ms, cursor_id, {MTypes.begin(), MTypes.end()}}, done));
}

int32_t RtmProxy::FetchGroupUnread(int64_t group_id, int32_t index, int64_t begin_ms) {
  if (!IsConnected()) return kNoClient;
  const auto done = [=, worker = worker_](std::map<int64_t, int32_t> by_group, int32_t error) {
    // A group that is absent from the answer, as in an empty map, is reported with 0 unread
    // messages.
    worker->PostEvent(M3Events::M3_RtmFetchGroupUnread, QueryError("unread", error), group_id, index,
                      by_group[group_id]);
  };
  return StartCode(Client()->GetGroupUnread({group_id}, begin_ms, {MTypes.begin(), MTypes.end()}, done));
}

int32_t RtmProxy::FetchGroupOnlineCount(int64_t group_id) {
  if (!IsConnected()) return kNoClient;
  const auto done = [=, worker = worker_](int32_t members, int32_t online, int32_t error) {
    // The counts are passed on even when the query failed, so they mean something only with code
    // 0.
    worker->PostEvent(M3Events::M3_RtmFetchGroupOnlineCount, QueryError("online_count", error), group_id, members,
                      online);
  };
  return StartCode(Client()->GetGroupCount(group_id, done));
}

}  // namespace Supports
