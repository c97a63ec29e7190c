// The LocalSdk, with its calls recorded and with any of them replaced at a test's wish.
#pragma once

#include <deque>
#include <map>

#include "platform/base/json.h"
#include "platform/vendor/sdk/local_sdk.h"

namespace Testing {

class ScriptedSdk final : public Engine::NativeSdk {
 public:
  void SetListener(Listener listener) override;
  Engine::Json Call(Engine::SdkModule module, std::string_view operation, const Engine::Json& arguments) override;

  // An operation is named with its module: "Account.Login". Each of these replaces its next call.
  void Fail(const std::string& operation, std::string callback, int32_t code);
  void Return(const std::string& operation, Engine::Json result);
  void Ignore(const std::string& operation) { Return(operation, nullptr); }
  // An answer that nobody asked for, its arguments as a JSON array. Safe on any thread.
  void Answer(Engine::SdkModule module, std::string_view callback, std::string_view arguments = "[]") const;

  // Those that begin so, oldest first, each with its arguments: "Account.Login[0]".
  std::vector<std::string> Calls(std::string_view start = {}) const;

 private:
  Engine::LocalSdk local_;
  Listener listener_;
  std::map<std::string, std::deque<std::function<Engine::Json(Engine::SdkModule)>>> replacements_;
  std::vector<std::string> calls_;
};

}  // namespace Testing
