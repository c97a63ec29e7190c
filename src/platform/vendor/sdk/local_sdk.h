// The platform SDK of a machine with no publisher behind it. All that it knows is in the folder "sdk" of the home:
//
//   state.json            accounts, consent and permissions; only its owner can read it
//   analytics.jsonl       every event, user property and attribution, a line each
//   outbox.jsonl          the codes that would have gone out by e-mail or text message
//   config/<name>.json    the remote-configuration templates, put there by hand
//
// Every request is answered. What needs a screen of the publisher's, a social network, a camera or an advertiser is
// answered with the error Unavailable.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/vendor/sdk/native_sdk.h"

namespace Engine {

class LocalBackend;

enum class LocalSdkError : int32_t {
  Storage = 1000,
  Unavailable = 1001,
  InvalidArgument = 1002,
  WrongCredentials = 1003,
  AlreadyBound = 1004,
  NotLoggedIn = 2700,
  NotInstalled = 2701,
};

class LocalSdk final : public NativeSdk {
 public:
  LocalSdk();
  ~LocalSdk() override;

  void SetListener(Listener listener) override;
  Json Call(SdkModule module, std::string_view operation, const Json& arguments) override;

  // A player id is a digest of the account's session key, so a server can check the pair with nobody to ask.
  static std::string PlayerIdOf(std::string_view session_key);

 private:
  std::unique_ptr<LocalBackend> backend_;
};

}  // namespace Engine
