// A moment in the years 1 to 9999, to the millisecond, with the offset from UTC in which it is shown.
// Whatever would leave that range raises OutOfRangeError. Comparisons look at the moment alone.
#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

struct CalendarTime {
  int32_t year = 1970, month = 1, day = 1;
  int32_t hour = 0, minute = 0, second = 0, millisecond = 0;

  bool operator==(const CalendarTime&) const = default;
};

class DateTime {
 public:
  static DateTime FromUnixMilliseconds(int64_t milliseconds);
  static DateTime FromUnixSeconds(int64_t seconds);
  static DateTime FromCalendar(const CalendarTime& time, int32_t offset_seconds = 0);
  // ISO 8601: a date, then perhaps a time after "T" or a space, then perhaps "Z" or an offset. UTC unless it says.
  static std::optional<DateTime> TryParse(std::string_view text);

  int64_t UnixMilliseconds() const { return milliseconds_; }
  int64_t UnixSeconds() const;
  int32_t OffsetSeconds() const { return offset_seconds_; }
  CalendarTime Calendar() const;

  DateTime WithOffset(int32_t offset_seconds) const;
  DateTime AddSeconds(double seconds) const;

  // The fields are yyyy, yy, MM, M, dd, d, HH, H, hh, h, mm, m, ss, s, f to fffffff, tt and zzz. Anything else, and
  // anything in single quotes, stands for itself.
  std::string ToString(std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;

  bool operator==(const DateTime& other) const { return milliseconds_ == other.milliseconds_; }
  auto operator<=>(const DateTime& other) const { return milliseconds_ <=> other.milliseconds_; }

 private:
  int64_t milliseconds_ = 0;
  int32_t offset_seconds_ = 0;
};

}  // namespace Engine
