#include "platform/vendor/sdk/local_backend.h"

#include "platform/base/clock.h"
#include "platform/base/device.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/paths.h"
#include "platform/vendor/journal.h"

namespace Engine {
namespace {

void CheckState(const Json& state) {
  const Json kinds = {{"keys", Json::object()},
                      {"identities", Json::object()},
                      {"current", ""},
                      {"permissions", Json::object()},
                      {"values", Json::object()},
                      {"distinctId", ""},
                      {"remoteConfig", Json::object()},
                      {"notifications", 0}};
  if (!HasKindsOf(state, kinds) || !AccountsAreWhole(state)) throw FormatError("it is no whole state of the SDK");
}

}  // namespace

bool HasKindsOf(const Json& object, const Json& example) {
  if (!object.is_object()) return false;
  for (const auto& [name, like] : example.items()) {
    const auto member = object.find(name);
    if (member == object.end()) continue;
    if (like.is_number_integer() ? !member->is_number_integer() : member->type() != like.type()) return false;
  }
  return true;
}

const Json& SdkCall::operator[](size_t index) const {
  [[clang::no_destroy]] static const Json kAbsent;
  return arguments_.is_array() && index < arguments_.size() ? arguments_[index] : kAbsent;
}

int32_t SdkCall::Integer(size_t index, int32_t fallback) const {
  return (*this)[index].is_number_integer() ? (*this)[index].get<int32_t>() : fallback;
}

void SdkCall::Send(std::string_view callback, const Json& arguments) const {
  if (backend.listener) backend.listener(module_, callback, arguments);
}

Json LocalBackend::Call(SdkModule module, std::string_view operation, const Json& arguments) {
  const auto found = operations_.find({module, std::string(operation)});
  if (found == operations_.end()) throw MissingMethodError(Format("The SDK has no {0}.{1}", module, operation));
  return found->second(SdkCall(*this, module, operation, arguments));
}

void LocalBackend::Add(SdkModule module, std::string operation, Handler handler) {
  operations_[{module, std::move(operation)}] = std::move(handler);
}

std::string LocalBackend::PathOf(std::string_view relative) const {
  return Paths::Inside(Paths::Combine(Device::HomeDirectory(), "sdk"), relative);
}

const Json& LocalBackend::State() {
  if (state_) return *state_;
  Json stored = Json::object();
  const bool sound = file_.Load([&](const Json& document) {
    CheckState(document);
    stored = document;
  });
  // A file that is still there must not pass for a player without an account: this raises what keeps it from being
  // read.
  if (!sound) file_.Refresh(stored, CheckState);
  return state_.emplace(std::move(stored));
}

void LocalBackend::Change(const std::function<void(Json&)>& change) {
  Json changed = State();
  StoredJson file = file_;
  // Another program may be making the same account.
  file.Change(changed, change, CheckState);
  file_ = std::move(file);
  state_ = std::move(changed);
}

void LocalBackend::Remember(const std::function<void(Json&)>& change) {
  State();
  change(*state_);
  file_.Save(*state_, CheckState);
}

void LocalBackend::Record(std::string_view journal, const Json& entry) const {
  Json line = {{"time", Clock::UnixMilliseconds()}};
  line.update(entry);
  AppendToJournal(PathOf(journal), DumpJson(line));
}

LocalModule& LocalModule::Query(const char* operation, LocalBackend::Handler handler) {
  backend_.Add(module_, operation, std::move(handler));
  return *this;
}

LocalModule& LocalModule::Facts(Names operations, const Json& result) {
  for (const char* operation : operations) Query(operation, [result](const SdkCall&) { return result; });
  return *this;
}

// The caller has no way to hear of a command's failure, and a full disk must not stop the game.
LocalModule& LocalModule::Command(const char* operation, Work work) {
  return Query(operation, [work = std::move(work)](const SdkCall& call) {
    try {
      work(call);
    } catch (const IoError& error) {
      Log::Warning(Format("{0}: {1}", call.operation, error.Message()));
    }
    return Json();
  });
}

LocalModule& LocalModule::Request(const char* operation, const char* on_error, Work work) {
  return Command(operation, [on_error, work = std::move(work)](const SdkCall& call) {
    try {
      work(call);
    } catch (const SdkRefusal& refusal) {
      call.Answer(on_error, SdkErrorOf(refusal.code, refusal.Message()));
    } catch (const std::exception& error) {
      call.Answer(on_error, SdkErrorOf(LocalSdkError::Storage, error.what()));
    }
  });
}

LocalModule& LocalModule::Unavailable(Names operations, const char* on_error) {
  for (const char* operation : operations) {
    Command(operation, [on_error](const SdkCall& call) { call.Answer(on_error, UnavailableError(call)); });
  }
  return *this;
}

LocalModule& LocalModule::Recorded(Names operations) {
  for (const char* operation : operations) {
    Command(operation, [module = module_](const SdkCall& call) {
      call.backend.Record("analytics.jsonl",
                          {{"call", Format("{0}.{1}", module, call.operation)}, {"with", call.All()}});
    });
  }
  return *this;
}

Json SdkErrorOf(LocalSdkError code, std::string_view text) { return {{"errorCode", code}, {"extra", text}}; }

Json UnavailableError(const SdkCall& call) {
  return SdkErrorOf(LocalSdkError::Unavailable, Format("{0} is not available on this platform", call.operation));
}

}  // namespace Engine
