/*
 * Fetches a player's platform configuration and publishes the outcome. PlatformConfigRequestAsync
 * starts a coroutine that posts the body; its result goes to ProcessResponse or Fail, which settle
 * the operation, refill the shared state from the cache, log, and raise the event. A Fetch carries
 * one request's operation, stat and start time through these steps, while operation_ and request_
 * name the current request, so that a result which no longer belongs to it can be dropped. The
 * event comes last, because a handler may destroy the model.
 */
#include "services/models/rtconf_model.h"

#include "core/kit/events/event_dispatcher.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/quasi/crypto_utility.h"
#include "core/kit/registry/service_interfaces.h"
#include "core/kit/settings/applet.h"
#include "platform/base/clock.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/scene/time.h"
#include "services/held_operation.h"
#include "services/models/multi_address_request.h"
#include "services/sdk/kq_analytics.h"
#include "services/sdk/sdk_json.h"
#include "services/support.h"

namespace Supports {

using namespace Engine;
using LumoKit::LumoLog;
using LumoKit::Quasi::CryptoUtility;
using Match3::Applet;
using OptionalText = RtconfModel::OptionalText;

namespace {

std::string TrimForLog(const OptionalText& text) { return std::string(Text::Left(text.value_or(""), 512)); }

Json ParseObject(std::string_view text, std::string_view what) {
  Json parsed = ParseJson(text, what);
  if (!parsed.is_object()) throw FormatError(Format("{0}: expected a JSON object, not {1}", what, parsed.type_name()));
  return parsed;
}

// A string comes without its quotes and any other value as its JSON text, so the members 12 and
// "12" both give the text 12.
OptionalText TextOf(const Json* member) {
  if (!member) return std::nullopt;
  return member->is_string() ? member->get<std::string>() : DumpJson(*member);
}

std::string RequestBody(const std::string& qvid, const OptionalText& distinct_id, const OptionalText& scene,
                        const std::string& parameters) {
  // The parameters go in as a nested object, not as quoted text. Blank text gives {}, and text
  // that is not a JSON object throws, so no body is made from it.
  return DumpJson({{"os", 1},
                   {"parameters", Text::IsBlank(parameters) ? Json::object() : ParseObject(parameters, "parameters")},
                   {"token", CryptoUtility::AesToken(ToText(Clock::UnixSeconds()), Applet::PmtSecret())},
                   {"scene", brisvanegame::ToNative(scene)},
                   {"user_id", qvid},
                   {"distinct_id", brisvanegame::ToNative(distinct_id)}});
}

// A device's log cuts long lines short.
void LogText(std::string_view text) {
  constexpr std::string_view kStart = "LaunchLog ovk/rtconf/> PlatformConfig response success:";
  constexpr size_t kPartLength = 16000;
  const size_t length = Text::Length(text);
  if (length <= kPartLength) return LumoLog::DebugFormat("{0} [[\n{1}\n]]", kStart, text);
  // Rounds up: a length of 40000 gives (40000 + 15999) / 16000 = 3 parts, the last of them 8000
  // long.
  const size_t parts = (length + kPartLength - 1) / kPartLength;
  LumoLog::DebugFormat("{0} [[Total {1} parts, length={2}]]", kStart, parts, length);
  for (size_t i = 0; i < parts; ++i) {
    const std::string_view part = Text::Left(text, kPartLength);
    LumoLog::DebugFormat("{0} [Part {1}/{2}]:\n{3}", kStart, i + 1, parts, part);
    // Steps on by the bytes this part really takes, which need not equal kPartLength.
    text.remove_prefix(part.size());
  }
}

}  // namespace

void RtconfModel::ConfigState::SetText(OptionalText text, int32_t stat) {
  SetText(text, CryptoUtility::MD5String(text), Clock::UnixSeconds(), stat, std::nullopt);
}

void RtconfModel::ConfigState::SetText(OptionalText text, OptionalText hash, int64_t time, int32_t stat,
                                       OptionalText error) {
  *this = {std::move(text), std::move(hash), time, stat, std::move(error)};
}

// Members are built before this body runs, so cache_ has already read its file and the state
// starts with the text of an earlier launch, if there is one.
RtconfModel::RtconfModel() { SetStateFromCache(ConfigStateCached, std::nullopt); }

std::shared_ptr<OperationBase> RtconfModel::PlatformConfigRequestAsync(int32_t stat, const OptionalText& qvid,
                                                                       const OptionalText& distinct_id) {
  const OptionalText id =
      Text::IsNullOrEmpty(distinct_id) ? brisvanegame::KQThinkingGame::Instance().GetDistinctId() : distinct_id;
  return PlatformConfigRequestAsync(stat, qvid, id, "", cache_.Parameters);
}

std::shared_ptr<OperationBase> RtconfModel::PlatformConfigRequestAsync(int32_t stat, const OptionalText& qvid,
                                                                       const OptionalText& distinct_id,
                                                                       const OptionalText& scene,
                                                                       const OptionalText& parameters) {
  // Remembered even while a fetch is running. That fetch keeps the body and stat it began with,
  // and the new qvid serves the next one.
  if (!Text::IsNullOrEmpty(qvid)) last_qvid_ = *qvid;
  if (last_qvid_.empty()) return nullptr;
  if (IsPending(operation_)) return operation_;
  const Fetch fetch{StartHeld(operation_, nullptr), stat, Time::RealtimeSinceStartup()};
  try {
    auto& tasks = LumoKit::Services::Require<LumoKit::ICoroutineService>();
    const std::string body = RequestBody(last_qvid_, distinct_id, scene, parameters.value_or(""));
    // Stored before the coroutine starts, because the coroutine compares its own copy with
    // request_ to learn whether it is still the current one.
    request_ = std::make_shared<MultiAddressRequest>(Applet::PmtServerList(), body);
    tasks.StartCoroutine(PlatformConfigRequest(fetch, request_));
  } catch (const std::exception& error) {
    Fail(fetch, "start", -1, error.what());
    Support::ReportDiagnostic("platform-request-start", "Unable to start request", std::current_exception());
  }
  // The local copy, since Fail raises an event, and a handler may have replaced operation_ or
  // destroyed the model.
  return fetch.operation;
}

Task<> RtconfModel::PlatformConfigRequest(Fetch fetch, std::shared_ptr<MultiAddressRequest> request) {
  co_await request->StartRequest();
  // PlatformConfigErase has cleared request_, or a later fetch has put its own there. This result
  // is out of date and ends without a trace.
  if (request != request_) co_return;
  request_ = nullptr;
  // A reference into the request, which the coroutine's own parameter keeps alive now that
  // request_ is cleared.
  const auto& last = request->Request();
  if (last && last->Ok()) co_return ProcessResponse(fetch, last->Text());
  Fail(fetch, "network", last ? last->ResponseCode() : -1,
       request->Error().value_or("No platform config addresses configured"));
}

void RtconfModel::ProcessResponse(const Fetch& fetch, const std::string& text) {
  if (Text::IsBlank(text)) return Fail(fetch, "parse", -1, "Empty platform config response");
  Json reply;
  try {
    reply = ParseObject(text, "platform config");
  } catch (const FormatError& error) {
    return Fail(fetch, "parse", -1, error.Message());
  }
  // Whatever its value: a configuration has no such member.
  if (reply.contains("code")) {
    // Both 12 and "12" give 12; null or a word gives -1. A code of 0 is a failure like the others.
    const int32_t code = TryParse<int32_t>(*TextOf(&reply["code"])).value_or(-1);
    return Fail(fetch, "server", code, TextOf(FindMember(reply, "message")));
  }
  if (Applet::GameCheat()) LogText(text);
  // The cache comes first, so that whoever hears of the success, from the operation or the event,
  // finds the new text in PlatformConfigValue.
  cache_.UpdatePlatformConfig(text);
  fetch.operation->SetSuccess(text);
  SetStateFromCache(fetch.stat, std::nullopt);
  LogConfigResult("success", 0, Time::RealtimeSinceStartup() - fetch.start_time);
  NotifyPlatformConfig();
}

void RtconfModel::Fail(const Fetch& fetch, std::string_view stage, int32_t code, const OptionalText& error) {
  // An erased or replaced fetch must not fail the current one, nor change the state or raise an
  // event.
  if (fetch.operation != operation_) return;
  fetch.operation->SetFailure(code, error);
  // The cache still has the last good text, so the state can be a failure and yet valid.
  SetStateFromCache(ConfigStateRequestFailure, error);
  LogConfigResult(stage, code, Time::RealtimeSinceStartup() - fetch.start_time);
  Support::ReportDiagnostic("platform-request-failed",
                            Format("stage={0} code={1} error={2}", stage, code, TrimForLog(error)));
  NotifyPlatformConfig();
}

void RtconfModel::MarkConfigState(int32_t stat, OptionalText error) {
  // The first mark stands: after a time-out at -2, a skip changes nothing. A later reply replaces
  // the mark through SetStateFromCache.
  if (!state_->IsCached()) return;
  state_->Stat = stat;
  state_->Error = std::move(error);
  LogConfigResult(DescribeState(state_.get()), stat, 0);
  NotifyPlatformConfig();
}

void RtconfModel::PlatformConfigErase() {
  AbortAndErase(operation_);
  // request_ is emptied before Cancel, so that a coroutine resumed within that call already finds
  // itself out of date.
  if (request_) std::exchange(request_, nullptr)->Cancel();
}

void RtconfModel::ResetPlatformConfigGateState() {
  PlatformConfigErase();
  last_qvid_.clear();
  // The cache is left as it is, so the state shows its text again, with Stat 0 and no error.
  SetStateFromCache(ConfigStateCached, std::nullopt);
}

void RtconfModel::SetStateFromCache(int32_t stat, OptionalText error) {
  state_->SetText(PlatformConfigValue(), PlatformConfigMd5(), PlatformConfigTime(), stat, std::move(error));
}

std::string RtconfModel::DescribeState(const ConfigState* state) {
  if (!state) return "unknown";
  // Tested before the switch, because a success may have any positive Stat.
  if (state->IsSuccess()) return Format("success:stat={0}:hash={1}", state->Stat, state->Hash);
  switch (state->Stat) {
    case ConfigStateSkipped: return "skipped:" + TrimForLog(state->Error);
    case ConfigStateTimeout: return "timeout:" + TrimForLog(state->Error);
    case ConfigStateRequestFailure: return "failure:" + TrimForLog(state->Error);
    default: return Format("cached:hash={0}", state->Hash);
  }
}

void RtconfModel::LogConfigResult(std::string_view stage, int32_t code, float elapsed) const {
  LumoLog::Write(state_->IsFailure() ? LogType::Warning : LogType::Log,
                 Format("LaunchLog ovk/rtconf/> PlatformConfig terminal stage={0} stat={1} code={2} elapsed={3:0.###}s "
                        "hasCache={4} hash={5} textLength={6} error={7}",
                        stage, state_->Stat, code, std::max(elapsed, 0.0f), state_->IsValid(), state_->Hash,
                        Text::Length(state_->Text.value_or("")), TrimForLog(state_->Error)));
}

void RtconfModel::NotifyPlatformConfig() const {
  // A handler may destroy the hub, and this model with it.
  const auto state = state_;
  try {
    NotifyEvent(OnPelkRtconf_PlatformConfig, state);
  } catch (...) {
    // DescribeState is static and gets the local copy, so this works even after a handler has
    // destroyed the model. The exception stops here and does not reach the code that raised the
    // event.
    Support::ReportDiagnostic("platform-notify", DescribeState(state.get()), std::current_exception());
  }
}

}  // namespace Supports
