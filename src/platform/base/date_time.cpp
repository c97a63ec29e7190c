/*
 * Turns moments into calendar fields and text, and back. A moment is held as UTC milliseconds with
 * a display offset beside it, and FromUnixMilliseconds is the gate that checks the range:
 * FromCalendar and AddSeconds both build their result through it. It gives an offset of zero, so
 * those two put the offset on again afterwards. Going out, Calendar adds the offset and splits the
 * sum into fields, which ToString then formats one run of letters at a time.
 */
#include "platform/base/date_time.h"

#include <chrono>
#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/numbers.h"
#include "platform/base/regex.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

namespace chrono = std::chrono;

constexpr int64_t kFirstMillisecond = -62'135'596'800'000;
constexpr int64_t kLastMillisecond = 253'402'300'799'999;

// The result is typed as system time but holds the wall clock at the offset, so it is good for
// splitting into fields and not as a moment.
chrono::sys_time<chrono::milliseconds> ShownTime(const DateTime& time) {
  return chrono::sys_days() + chrono::milliseconds(time.UnixMilliseconds()) + chrono::seconds(time.OffsetSeconds());
}

chrono::year_month_day DateOf(const CalendarTime& time) { return chrono::year(time.year) / time.month / time.day; }

// The plain ranges are tested before DateOf because chrono's month and day hold only small values.
// Its ok() then refuses days that the month lacks, such as 30 February.
bool IsValid(const CalendarTime& time) {
  const auto within = [](int32_t value, int32_t first, int32_t last) { return value >= first && value <= last; };
  return within(time.year, 1, 9999) && within(time.month, 1, 12) && within(time.day, 1, 31) && DateOf(time).ok() &&
         within(time.hour, 0, 23) && within(time.minute, 0, 59) && within(time.second, 0, 59) &&
         within(time.millisecond, 0, 999);
}

// `field` is a run of one letter.
std::string FieldText(std::string_view field, const CalendarTime& time, int32_t offset) {
  const auto padded = [&](int32_t value) { return Text::PadLeft(ToText(value), field.size(), '0'); };
  switch (field[0]) {
    // One or two letters give the year within its century, so 2024 becomes "24"; longer runs give
    // it whole.
    case 'y': return padded(field.size() <= 2 ? time.year % 100 : time.year);
    case 'M': return padded(time.month);
    case 'd': return padded(time.day);
    case 'H': return padded(time.hour);
    // Hours 0 and 12 both become 12, and 13 becomes (13 + 11) % 12 + 1 = 1.
    case 'h': return padded((time.hour + 11) % 12 + 1);
    case 'm': return padded(time.minute);
    case 's': return padded(time.second);
    // The fraction is cut and not rounded: 7 ms is "007", so "ff" gives "00" and "ffff" gives
    // "0070".
    case 'f': return Text::PadRight(ToText(time.millisecond, "000"), field.size(), '0').substr(0, field.size());
    case 't': return time.hour < 12 ? "AM" : "PM";
    case 'z':
      // The sign comes from the whole offset, since the hours alone would lose it: -1800 seconds
      // has 0 hours and must give "-00:30".
      return Format("{0}{1:00}:{2:00}", offset < 0 ? '-' : '+', std::abs(offset / 3600), std::abs(offset / 60 % 60));
    default: return std::string(field);
  }
}

}  // namespace

DateTime DateTime::FromUnixMilliseconds(int64_t milliseconds) {
  if (milliseconds < kFirstMillisecond || milliseconds > kLastMillisecond) {
    throw OutOfRangeError("the time is outside the years 1 to 9999");
  }
  DateTime time;
  time.milliseconds_ = milliseconds;
  return time;
}

DateTime DateTime::FromUnixSeconds(int64_t seconds) { return DateTime().AddSeconds(static_cast<double>(seconds)); }

// The fields are wall-clock time at the offset, so the offset is subtracted to reach UTC: 12:00 at
// +3600 is 11:00 UTC. The range is checked after that step, so the first hour of year 1 at +3600
// raises OutOfRangeError.
DateTime DateTime::FromCalendar(const CalendarTime& time, int32_t offset_seconds) {
  if (!IsValid(time)) throw OutOfRangeError("there is no such date or time of day");
  const auto moment = chrono::sys_days(DateOf(time)) + chrono::hours(time.hour) + chrono::minutes(time.minute) +
                      chrono::seconds(int64_t{time.second} - offset_seconds) + chrono::milliseconds(time.millisecond);
  return FromUnixMilliseconds(moment.time_since_epoch().count()).WithOffset(offset_seconds);
}

std::optional<DateTime> DateTime::TryParse(std::string_view text) {
  static const Regex iso(R"((\d{4})-(\d\d)-(\d\d)(?:[T ](\d\d):(\d\d)(?::(\d\d)(?:\.(\d+))?)?)?)"
                         R"((?:Z|([+-])(\d\d):?(\d\d))?)");
  const auto match = iso.MatchWhole(Text::Trim(text));
  if (!match) return std::nullopt;
  const auto number = [](std::string_view digits) { return Engine::TryParse<int32_t>(digits).value_or(0); };
  const auto field = [&](size_t group) { return number(match->Group(group)); };
  // Keeps three digits of the fraction, filled up on the right: ".5" is 500 ms and ".123456" is
  // 123 ms.
  const int32_t milliseconds = number(Text::PadRight(match->Group(7).substr(0, 3), 3, '0'));
  // The sign applies to hours and minutes together: "-05:30" gives -60 * (5 * 60 + 30) = -19800
  // seconds.
  const int32_t offset = (match->Group(8) == "-" ? -60 : 60) * (field(9) * 60 + field(10));
  // The pattern checks only the shape, so a well-formed date that does not exist is first noticed
  // here.
  try {
    return FromCalendar({field(1), field(2), field(3), field(4), field(5), field(6), milliseconds}, offset);
  } catch (const OutOfRangeError&) {
    return std::nullopt;
  }
}

// Rounds down and not towards zero, so that one millisecond before 1970 is second -1 and not 0.
int64_t DateTime::UnixSeconds() const {
  return chrono::floor<chrono::seconds>(chrono::milliseconds(milliseconds_)).count();
}

CalendarTime DateTime::Calendar() const {
  const auto shown = ShownTime(*this);
  // Flooring keeps `since` from 0 to 86,399,999 before 1970 too: at -1 ms in UTC the date is
  // 1969-12-31 and the time 23:59:59.999.
  const auto midnight = chrono::floor<chrono::days>(shown);
  const chrono::year_month_day date(midnight);
  const auto since = static_cast<int32_t>((shown - midnight).count());
  return {.year = static_cast<int>(date.year()),
          .month = static_cast<int32_t>(static_cast<unsigned>(date.month())),
          .day = static_cast<int32_t>(static_cast<unsigned>(date.day())),
          .hour = since / 3'600'000,
          .minute = since / 60'000 % 60,
          .second = since / 1000 % 60,
          .millisecond = since % 1000};
}

DateTime DateTime::WithOffset(int32_t offset_seconds) const {
  DateTime time = *this;
  time.offset_seconds_ = offset_seconds;
  return time;
}

DateTime DateTime::AddSeconds(double seconds) const {
  const double moved = static_cast<double>(milliseconds_) + std::round(seconds * 1000);
  return FromUnixMilliseconds(ToInt<int64_t>(moved)).WithOffset(offset_seconds_);
}

std::string DateTime::ToString(std::string_view pattern) const {
  const CalendarTime time = Calendar();
  std::string text;
  while (!pattern.empty()) {
    if (pattern[0] == '\'') {
      const auto [quoted, rest] = Text::SplitOnce(pattern.substr(1), "'");
      text += quoted;
      pattern = rest;
    } else {
      // A run that reaches the end of the pattern makes the search give npos, and substr then
      // takes all that is left. A field has at least one character, so the loop moves on.
      const std::string_view field = pattern.substr(0, pattern.find_first_not_of(pattern[0]));
      text += FieldText(field, time, offset_seconds_);
      pattern.remove_prefix(field.size());
    }
  }
  return text;
}

}  // namespace Engine
