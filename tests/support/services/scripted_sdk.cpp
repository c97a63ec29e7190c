/*
 * Stands between the code under test and the local SDK. Each call is recorded, then looked up by
 * module and operation. If a test has queued a replacement, the oldest one is used up in its
 * place, and otherwise the local SDK answers. Both sides share one listener, so injected answers
 * arrive the same way as real ones.
 */
#include "tests/support/services/scripted_sdk.h"

#include "platform/base/format.h"

namespace Testing {

using namespace Engine;

void ScriptedSdk::SetListener(Listener listener) {
  listener_ = listener;
  local_.SetListener(std::move(listener));
}

Json ScriptedSdk::Call(SdkModule module, std::string_view operation, const Json& arguments) {
  const std::string name = Format("{0}.{1}", module, operation);
  calls_.push_back(name + DumpJson(arguments));
  auto& waiting = replacements_[name];
  if (waiting.empty()) return local_.Call(module, operation, arguments);
  // Taken off the queue before it runs, so a call made from inside the listener gets the next
  // entry.
  const auto replacement = std::move(waiting.front());
  waiting.pop_front();
  return replacement(module);
}

void ScriptedSdk::Fail(const std::string& operation, std::string callback, int32_t code) {
  replacements_[operation].push_back([=, this](SdkModule module) {
    // The listener hears the failure before Call returns its null result.
    Answer(module, callback, Format(R"([{{"errorCode": {0}, "extra": "injected"}}])", code));
    return Json();
  });
}

void ScriptedSdk::Return(const std::string& operation, Json result) {
  replacements_[operation].push_back([result](SdkModule) { return result; });
}

void ScriptedSdk::Answer(SdkModule module, std::string_view callback, std::string_view arguments) const {
  listener_(module, callback, ParseJson(arguments));
}

std::vector<std::string> ScriptedSdk::Calls(std::string_view start) const {
  std::vector<std::string> matching;
  for (const std::string& call : calls_) {
    if (call.starts_with(start)) matching.push_back(call);
  }
  return matching;
}

}  // namespace Testing
