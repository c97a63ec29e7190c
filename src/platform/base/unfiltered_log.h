// For the few lines that must be seen in every build.
#pragma once

#include "platform/base/log.h"

namespace Engine {

// As Log::Write, whatever the filter. A log that is switched off stays silent.
void LogUnfiltered(LogType type, std::string_view message);

}  // namespace Engine
