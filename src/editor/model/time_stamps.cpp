/*
 * Reads the clock as seconds on either scale, and turns Unix seconds back into local time.
 */
#include "editor/model/time_stamps.h"

#include <algorithm>
#include <limits>

#include "platform/base/clock.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

namespace {

int64_t SecondsNow() {
  constexpr int32_t kStartOfScale = 8 * 3600;
  const DateTime now = Clock::Now();
  // Halves go to the even second: 1500 ms and 2500 ms both give 2.
  const auto seconds = ToInt<int64_t>(RoundHalfToEven(static_cast<double>(now.UnixMilliseconds()) / 1000));
  // At UTC+9, Unix time 0 gives 0 + 32400 - 28800 = 3600, one hour past the start of the scale.
  return seconds + now.OffsetSeconds() - kStartOfScale;
}

}  // namespace

int32_t TimeStamps::GetTimeStamp() { return Narrow<int32_t>(SecondsNow()); }

int32_t TimeStamps::GetChangeMark() {
  // A clock set before the start of the scale gives 1, so the change still counts as one.
  return static_cast<int32_t>(std::clamp<int64_t>(SecondsNow(), 1, std::numeric_limits<int32_t>::max()));
}

std::string TimeStamps::GetTimeStampStr() { return std::to_string(SecondsNow()); }

int32_t TimeStamps::GetUnixTime() { return Narrow<int32_t>(Clock::UtcNow().UnixSeconds()); }

DateTime TimeStamps::ConvertToDateTime(int64_t time_stamp) {
  return Clock::ToLocal(DateTime::FromUnixSeconds(0)).AddSeconds(static_cast<double>(time_stamp));
}

DateTime TimeStamps::ConvertStringToDateTime(std::string_view time_stamp) {
  return ConvertToDateTime(Parse<int64_t>(time_stamp));
}

}  // namespace Match3Editor
