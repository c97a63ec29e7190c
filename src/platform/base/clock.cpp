/*
 * Answers every question about time from one current source, held in an atomic pointer that an
 * override swaps and later restores. Dates and local times are derived from the source's readings.
 * The manual clock stores only real seconds and the wall time at second 0, so moving the first
 * moves both.
 */
#include "platform/base/clock.h"

#include <chrono>
#include <cmath>
#include <ctime>

#include "platform/base/numbers.h"

namespace Engine {
namespace {

class SystemClock final : public ClockSource {
 public:
  double RealSeconds() const override {
    // The steady clock ignores changes to the system's time.
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  }

  int64_t UnixMilliseconds() const override {
    return std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch()).count();
  }

  int32_t UtcOffsetSeconds(int64_t unix_milliseconds) const override {
    const auto seconds = static_cast<time_t>(unix_milliseconds / 1000);
    tm local{};
    // A moment that cannot be converted is treated as UTC.
    return localtime_r(&seconds, &local) ? static_cast<int32_t>(local.tm_gmtoff) : 0;
  }
};

// Constant initialisation makes the clock usable from the initialisers of other files' globals.
constinit const SystemClock system_source;
constinit std::atomic<const ClockSource*> current_source = &system_source;
// The first reading fixes the origin of real time.
[[maybe_unused]] const double first_reading = system_source.RealSeconds();

// Rounding keeps a product such as 1000.9999999999999 from losing a millisecond.
int64_t ToMilliseconds(double seconds) { return ToInt<int64_t>(std::round(seconds * 1000)); }

}  // namespace

double Clock::RealSeconds() { return current_source.load()->RealSeconds(); }
int64_t Clock::RealMilliseconds() { return ToMilliseconds(RealSeconds()); }
int64_t Clock::UnixMilliseconds() { return current_source.load()->UnixMilliseconds(); }
int64_t Clock::UnixSeconds() { return UtcNow().UnixSeconds(); }
DateTime Clock::UtcNow() { return DateTime::FromUnixMilliseconds(UnixMilliseconds()); }
DateTime Clock::Now() { return ToLocal(UtcNow()); }

DateTime Clock::ToLocal(DateTime moment) {
  // The offset is asked for the moment itself, so a summer date gets summer time even in winter.
  return moment.WithOffset(current_source.load()->UtcOffsetSeconds(moment.UnixMilliseconds()));
}

// The source is not owned and must outlive the override.
Clock::Override::Override(const ClockSource& source) : previous_(current_source.exchange(&source)) {}
Clock::Override::~Override() { current_source = previous_; }

void ManualClock::Advance(double seconds) { seconds_ += seconds; }
// Solves for the wall time at second 0. Setting 10000 at 5 real seconds stores 5000, and advancing
// by 2 then reads 12000.
void ManualClock::SetUnixMilliseconds(int64_t milliseconds) { wall_at_zero_ = milliseconds - ToMilliseconds(seconds_); }
int64_t ManualClock::UnixMilliseconds() const { return wall_at_zero_ + ToMilliseconds(seconds_); }

}  // namespace Engine
