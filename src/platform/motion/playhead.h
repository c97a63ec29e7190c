// The time of one play of a clip or of a skeleton's animation. It runs on past the end; what is shown stops there or
// wraps round.
#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

namespace Engine {

class Playhead {
 public:
  Playhead() = default;
  // One that begins later than 0 leaves out the events before that.
  explicit Playhead(double time) : time_(std::isfinite(time) ? time : 0) {}

  double Time() const { return time_; }

  // From 0 to `length`.
  float ShownTime(float length, bool loop) const {
    if (loop && length > 0) return static_cast<float>(time_ - std::floor(time_ / length) * length);
    return static_cast<float>(std::clamp<double>(time_, 0, length));
  }

  // Gives copies of the events that it passes, since their listeners may change the list. `events` are in order of
  // Time. Going backwards passes none, and a leap over many loops only those of the last two.
  template <class TimedEvent>
  std::vector<TimedEvent> Advance(float delta, float length, bool loop, const std::vector<TimedEvent>& events) {
    const double from = time_;
    if (std::isfinite(delta)) time_ += delta;
    std::vector<TimedEvent> passed;
    if (time_ <= from) return passed;
    const bool laps = loop && length > 0;
    const double last_lap = laps ? std::floor(time_ / length) : 0;
    for (const double lap : {last_lap - 1, last_lap}) {
      if (lap < 0) continue;
      for (const TimedEvent& event : events) {
        const double at = lap * length + event.Time;
        if (at <= time_ && (at > from || (fresh_ && at == from))) passed.push_back(event);
      }
    }
    fresh_ = false;
    return passed;
  }

 private:
  double time_ = 0;
  bool fresh_ = true;  // An event at the very start is still to come.
};

}  // namespace Engine
