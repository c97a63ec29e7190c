// What the platform SDK can answer, and who receives it. One table lists every callback with the types of its
// arguments; a module's delegate gets them all through one method.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/reflect/convert.h"
#include "platform/vendor/sdk/native_sdk.h"

namespace brisvanegame {

struct SdkCallback {
  using Reader = Engine::Value (*)(const Engine::Json& argument);

  // The facade's name, "_" and the callback's: "KQAccount_OnLoginSuccess".
  std::string EventName() const;

  Engine::SdkModule module;
  std::string_view name;
  std::vector<Reader> parameters;
};

std::span<const SdkCallback> SdkCallbacks();

struct SdkAnswer {
  // Raises FormatError for a callback that is not in the table, or for an argument of the wrong type.
  static SdkAnswer Read(Engine::SdkModule module, std::string_view callback, const Engine::Json& arguments);

  bool Is(std::string_view name) const { return callback.name == name; }
  template <class T>
  T Get(size_t index) const {
    return Engine::FromValue<T>(arguments.at(index));
  }

  const SdkCallback& callback;
  std::vector<Engine::Value> arguments;  // One for each parameter.
};

class ISdkDelegate {
 public:
  virtual ~ISdkDelegate() = default;
  // On the main thread, in the order in which the SDK answered.
  virtual void OnAnswer(const SdkAnswer& answer) = 0;
};

}  // namespace brisvanegame
