// The editor has two scales. The marks of local changes are its time stamps: seconds since 1970-01-01 08:00 on the
// local clock, which stored files hold, so it must stay. The level server's times, and all that is shown, are Unix
// seconds. The two agree only at UTC+8.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/base/date_time.h"

namespace Match3Editor {

class TimeStamps {
 public:
  // An OverflowError once the seconds no longer fit.
  static int32_t GetTimeStamp();
  // The same for what marks a change, where 0 or less means that there is none: a clock may be wrong by decades.
  static int32_t GetChangeMark();
  static std::string GetTimeStampStr();
  static int32_t GetUnixTime();
  // These take Unix seconds, and give the local time.
  static Engine::DateTime ConvertToDateTime(int64_t time_stamp);
  static Engine::DateTime ConvertStringToDateTime(std::string_view time_stamp);
};

}  // namespace Match3Editor
