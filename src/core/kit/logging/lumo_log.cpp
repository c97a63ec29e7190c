#include "core/kit/logging/lumo_log.h"

#include "core/kit/settings/applet.h"
#include "platform/base/errors.h"

namespace LumoKit {

bool LumoLog::IsEnabled() { return !Match3::Applet::IsKnownProduction(); }

void LumoLog::Exception(const std::exception_ptr& error) {
  if (IsEnabled()) Error(Engine::DescribeError(error));
}

void LumoLog::Write(Engine::LogType type, std::string_view message) {
  if (IsEnabled()) Engine::Log::Write(type, std::string(kTag).append(message));
}

}  // namespace LumoKit
