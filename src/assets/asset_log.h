// The log lines of the asset system, behind its tag.
#pragma once

#include "core/kit/logging/lumo_log.h"

namespace Assets::AssetLog {

// The switch is tested before formatting, so a disabled log builds no string, though the caller
// still evaluates the arguments. Warning("{0} left", 3) writes "asset/> 3 left".
template <class... Args>
void Write(Engine::LogType type, std::string_view format, const Args&... args) {
  if (LumoKit::LumoLog::IsEnabled()) LumoKit::LumoLog::Write(type, "asset/> " + Engine::Format(format, args...));
}

template <class... Args>
void Debug(std::string_view format, const Args&... args) {
  Write(Engine::LogType::Log, format, args...);
}

template <class... Args>
void Warning(std::string_view format, const Args&... args) {
  Write(Engine::LogType::Warning, format, args...);
}

template <class... Args>
void Error(std::string_view format, const Args&... args) {
  Write(Engine::LogType::Error, format, args...);
}

}  // namespace Assets::AssetLog
