// The SDK's values as they cross to the native side. A heavy header: include it from sources only.
#pragma once

#include "platform/base/json.h"
#include "services/sdk/sdk_values.h"

namespace brisvanegame {

Engine::Json ToNative(const GameUserData& data);
Engine::Json ToNative(const ShowPictureBean& bean);
Engine::Json ToNative(const CompressedPictureBean& bean);
Engine::Json ToNative(const AuthorizeVipMallUserBean& bean);

template <class T>
Engine::Json ToNative(const T& plain) {
  return plain;
}

template <class T>
Engine::Json ToNative(const std::optional<T>& value) {
  return value ? ToNative(*value) : Engine::Json();
}

template <class... Args>
Engine::Json NativeArguments(const Args&... arguments) {
  Engine::Json all = Engine::Json::array();
  (all.push_back(ToNative(arguments)), ...);
  return all;
}

template <class T>
T FromNative(const Engine::Json& result) {
  if constexpr (std::same_as<T, SdkText>) {
    return result.is_null() ? SdkText() : result.get<std::string>();
  } else if constexpr (!std::is_void_v<T>) {
    return result.is_null() ? T() : result.get<T>();
  }
}

}  // namespace brisvanegame
