/*
 * Fetches a chat token from the game server and logs in to the chat service with it. The token
 * operation sends one request and parses the reply into its result. The login operation checks its
 * inputs, creates a client and calls Login from a task of the chat library, and the answer is
 * posted back to the main thread, where it is recorded and ends the operation. Every failed check
 * ends the operation at once, so the later steps can rely on the earlier ones.
 */
#include "services/chat/rtm_operations.h"

#include <pthread.h>
#include <unistd.h>

#include "core/kit/logging/lumo_log.h"
#include "core/kit/sdk_values/errors.h"
#include "formats/messages/login.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "services/held_operation.h"
#include "services/login/game_login_operation.h"
#include "services/login/protocols.h"

namespace Supports {

using namespace Engine;
using brisvanegame::KQError;

namespace {

// Shows in the log which thread the library answers on. The 16 bytes are the longest thread name
// that Linux allows, with its terminator.
void LogCallbackThread() {
  char name[16] = "";
  pthread_getname_np(pthread_self(), name, sizeof name);
  LumoKit::LumoLog::DebugFormat("rtm/> LoginCallback_Thread {0} {1}", gettid(), std::string_view(name));
}

}  // namespace

M3TokenData::M3TokenData(std::string_view bin) {
  const auto reply = Formats::Deserialize<gen::fbs::RtmRespT>(bin);
  Id = reply->Id;
  Token = reply->Token;
  IsProfanity = reply->IsProfanity;
  Content = reply->Content;
  Profanity = reply->Profanity;
}

// Missing bytes are parsed as an empty string. `data` is overwritten either way, and is null after
// a failure.
bool M3TokenData::TryParse(const std::optional<std::string>& bin, std::shared_ptr<M3TokenData>& data) {
  try {
    data = std::make_shared<M3TokenData>(bin.value_or(""));
  } catch (const FormatError&) {
    data = nullptr;
  }
  return data != nullptr;
}

std::shared_ptr<M3TokenData> RtmTokenOperation::TokenData() const { return ResultOf<M3TokenData>(*this); }

void RtmTokenOperation::Start() {
  OperationBase::Start();
  if (!session_) return SetFailure(KQError::E(-1, "kq session is null"));
  Protocols::SendRequest(
      Protocols::NewFetchRtmToken(session_->Openid.value_or(""), session_->Session.value_or(""), force_),
      Bind<&RtmTokenOperation::OnResponse>(this));
}

void RtmTokenOperation::OnResponse(int32_t code, const M3AheadResp* reply) {
  // The reply may be null only together with an error code; with code 0 it is read below without a
  // check.
  if (code != 0) return SetFailure(KQError::E(code, reply ? reply->Msg : std::nullopt));
  try {
    // The constructor is used here and not TryParse, because the text of its FormatError goes into
    // the failure.
    SetSuccess(ToValue(std::make_shared<M3TokenData>(reply->Data.value_or(""))));
  } catch (const FormatError& error) {
    SetFailure(KQError::E(Errors::M3ParseSessionErrorCode, error.Message()));
  }
}

RtmLoginOperation::RtmLoginOperation(std::string end_point, int32_t project_id, std::optional<std::string> open_id,
                                     std::optional<std::string> token, std::shared_ptr<ChatProcessor> processor)
    : end_point_(std::move(end_point)),
      project_id_(project_id),
      open_id_(open_id.value_or("")),
      token_(token.value_or("")),
      processor_(std::move(processor)) {}

void RtmLoginOperation::Start() {
  OperationBase::Start();
  // The first run has no client yet, so this matters only when the operation is performed again
  // over a live connection.
  if (client_ && client_->Status() == ChatStatus::Connected) return SetSuccess({});
  const std::optional<int64_t> uid = TryParse<int64_t>(open_id_);
  if (!uid) return FailWith(Errors::Get().RtmUidNotNumerical, Format("parse uid error src:[{0}]", open_id_));
  // Set before the client is created, since Target puts it in the failure texts.
  uid_ = *uid;
  if (token_.empty()) return SetFailure(Errors::Get().RtmTokenIsNull);
  const auto library = ChatLibrary::Current();
  client_ = library->CreateClient(end_point_, project_id_, uid_, processor_, true);
  if (!client_) return FailWith(Errors::Get().RtmCreateClientFail, "Create RtmClient instance error " + Target());
  client_->SetConnectTimeout(kRtmConnectTimeoutSeconds);
  LoginOnLibraryThread(*library);
}

// The library's threads never touch the operation: they only post these two, which do nothing once it is gone.
void RtmLoginOperation::LoginOnLibraryThread(ChatLibrary& library) {
  const Action<int64_t, bool, int32_t> answered = Bind<&RtmLoginOperation::LoginCallback>(this);
  const Action<> not_started =
      Guarded(this, [this] { FailWith(Errors::Get().RtmLoginError, "Call login error " + Target()); });
  // The task owns copies of all it needs, so it can outlive the operation. Just one of two things
  // follows: Login returns false and `not_started` is posted, or it starts and its callback posts
  // `answered`.
  library.RunTask([client = client_, token = token_, main = main_thread_, answered, not_started] {
    const bool started =
        client->Login(token, [main, answered](int64_t, int64_t uid, bool authenticated, int32_t error) {
          LogCallbackThread();
          main.Post([=] { answered(uid, authenticated, error); });
        });
    if (!started) main.Post(not_started);
  });
}

void RtmLoginOperation::LoginCallback(int64_t uid, bool authenticated, int32_t error) {
  // The results are stored before the operation ends, so that completion handlers can already read
  // them, as RtmProxy does through ClientOk.
  result_error_ = error;
  result_auth_ = authenticated;
  result_uid_ = uid;
  // A refusal outranks the error code. An answer of (false, 5) fails as an outdated token and
  // leaves 5 only in ResultError, while (true, 5) fails with code 5 itself.
  if (!authenticated) return SetFailure(Errors::Get().M3RtmTokenOutdated);
  error == 0 ? SetSuccess({}) : SetFailure(error, Format("rtm login failure err={0}", error));
}

void RtmLoginOperation::FailWith(std::shared_ptr<KQError> error, std::string info) {
  // The code is read first, because the next line moves the pointer away.
  SetFailure(error->GetErrorCode(), std::move(info));
  SetError(std::move(error));
}

std::string RtmLoginOperation::Target() const {
  return Format("{{ep:{0},pid:{1},uid:{2}}}", end_point_, project_id_, uid_);
}

}  // namespace Supports
