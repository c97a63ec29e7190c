/*
 * Follows one pointer from the start of a drag to its end, adds up its vertical way, and raises
 * SlipUp or SlipDown if the drag was quick, long enough and did not turn back.
 */
#include "editor/shell/widgets/slip_event_trigger.h"

#include <cmath>

#include "platform/base/clock.h"
#include "platform/base/log.h"
#include "platform/ui/events/event_system.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// In pixels and seconds.
constexpr float kSmallestStep = 5, kShortestWay = 10;
constexpr double kShortestTime = 0.01, kLongestTime = 1;

}  // namespace

void SlipEventTrigger::OnBeginDrag(const PointerEvent& event) {
  const Vector2 start = EventSystem::Current().DragTrail(*event).front();
  // A second pointer does not disturb a gesture that is under way.
  if (!gesture_) gesture_ = {event->PointerId, Clock::RealSeconds(), start.y};
}

void SlipEventTrigger::OnDrag(const PointerEvent& event) {
  // Small steps leave last_y as it was, so their way counts with the next larger one: 3 and then 6
  // pixels add 9.
  if (!gesture_ || gesture_->pointer != event->PointerId || std::abs(event->Delta.y) < kSmallestStep) return;
  const float step = event->Position.y - std::exchange(gesture_->last_y, event->Position.y);
  if (step * gesture_->travelled < 0) gesture_->turned_back = true;
  gesture_->travelled += step;
}

void SlipEventTrigger::OnEndDrag(const PointerEvent& event) {
  if (!gesture_ || gesture_->pointer != event->PointerId) return;
  // Cleared before the checks, so that a rejected swipe does not block the next.
  const Gesture gesture = *std::exchange(gesture_, std::nullopt);
  if (gesture.turned_back) return;
  const double elapsed = Clock::RealSeconds() - gesture.start_time;
  if (elapsed > kLongestTime) return Log::Info("slip timeout..");
  if (elapsed <= kShortestTime || std::abs(gesture.travelled) < kShortestWay) return Log::Info("slip too short");
  (gesture.travelled > 0 ? SlipUp : SlipDown).Invoke();
}

}  // namespace Match3Editor
