// Real time and the wall clock, safe on any thread. The time of frames is the scene's.
#pragma once

#include <atomic>
#include <cstdint>

#include "platform/base/date_time.h"

namespace Engine {

class ClockSource {
 public:
  virtual ~ClockSource() = default;
  virtual double RealSeconds() const = 0;
  virtual int64_t UnixMilliseconds() const = 0;
  // How far the local zone is ahead of UTC at that moment.
  virtual int32_t UtcOffsetSeconds(int64_t unix_milliseconds) const = 0;
};

class Clock {
 public:
  // Since the process started; it never goes back.
  static double RealSeconds();
  static int64_t RealMilliseconds();

  static int64_t UnixMilliseconds();
  static int64_t UnixSeconds();
  static DateTime UtcNow();
  static DateTime Now();
  static DateTime ToLocal(DateTime moment);

  // While one lives, all time comes from its source. They nest.
  class Override {
   public:
    explicit Override(const ClockSource& source);
    Override(const Override&) = delete;
    Override& operator=(const Override&) = delete;
    ~Override();

   private:
    const ClockSource* previous_;
  };
};

// The process's clock for as long as it lives, standing still until it is moved. It starts at 0 real seconds and at
// 2024-01-01 00:00:00 UTC.
class ManualClock final : public ClockSource {
 public:
  // Moves real time and the wall clock together.
  void Advance(double seconds);
  void SetUnixMilliseconds(int64_t milliseconds);
  void SetUtcOffsetSeconds(int32_t seconds) { utc_offset_ = seconds; }

  double RealSeconds() const override { return seconds_; }
  int64_t UnixMilliseconds() const override;
  int32_t UtcOffsetSeconds(int64_t) const override { return utc_offset_; }

 private:
  std::atomic<double> seconds_ = 0;
  std::atomic<int64_t> wall_at_zero_ = 1'704'067'200'000;
  std::atomic<int32_t> utc_offset_ = 0;
  Clock::Override override_{*this};
};

}  // namespace Engine
