/*
 * Recognizes gestures once a frame, in the Events phase, from the events that Input holds for that
 * frame. Each finger, and the pair that two of them form, is a Contact; the same steps drive both,
 * and a Vocabulary says which events they raise. Update ages the contacts, lets the events land,
 * move or lift fingers, then steps the fingers still down and last the pair, which reads their
 * positions. Listeners get a copy of the contact's record. Nothing is tracked until Gestures::On
 * has been called.
 */
#include "platform/input/gestures.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <ranges>
#include <vector>

#include "platform/base/log.h"
#include "platform/input/input.h"
#include "platform/render/physics/physics_2d.h"
#include "platform/render/screen.h"
#include "platform/scene/time.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

using enum GestureType;

// Takes the place of a touch id in fingers_. Land clamps it, so listeners see FingerIndex 0.
constexpr int32_t kMouseFinger = -1;

// Contact::doing points at one of these inside a Vocabulary and is compared by address, so
// contacts must share the two vocabularies and not copy them.
struct Phases {
  GestureType start, step, end;
};

// The events of one finger, or their counterparts for two.
struct Vocabulary {
  Phases touch, long_tap, drag, swipe;
  GestureType tap, double_tap, cancel;
};

constexpr Vocabulary kOneFinger{{TouchStart, TouchDown, TouchUp},
                                {LongTapStart, LongTap, LongTapEnd},
                                {DragStart, Drag, DragEnd},
                                {SwipeStart, Swipe, SwipeEnd},
                                SimpleTap,
                                DoubleTap,
                                Cancel};
constexpr Vocabulary kTwoFingers{{TouchStart2Fingers, TouchDown2Fingers, TouchUp2Fingers},
                                 {LongTapStart2Fingers, LongTap2Fingers, LongTapEnd2Fingers},
                                 {DragStart2Fingers, Drag2Fingers, DragEnd2Fingers},
                                 {SwipeStart2Fingers, Swipe2Fingers, SwipeEnd2Fingers},
                                 SimpleTap2Fingers,
                                 DoubleTap2Fingers,
                                 Cancel2Fingers};

// A point that is down: a finger, or the middle of a pair.
struct Contact {
  const Vocabulary* words;
  Gesture record;
  // The long tap, drag or swipe in progress.
  const Phases* doing = nullptr;
  // Cleared for good once a long tap, drag, swipe, pinch or twist begins: lifting is then no tap.
  bool may_tap = true;
  // Ends recognition and taps, but the finger still raises TouchDown and TouchUp.
  bool cancelled = false;
  // It landed in this frame.
  bool fresh = true;
};

struct Finger : Contact {
  int32_t id = 0;
  // The newest position from the events; record.Position catches up in StepFinger.
  Vector2 position;
  bool belongs_to_ui = false;
};

struct Pair : Contact {
  // Ids and not pointers, because fingers_ moves its elements when it grows or shrinks.
  std::array<int32_t, 2> ids{};
  // The line between the fingers when a pinch or a twist was last reported.
  float distance = 0;
  Vector2 direction;
  bool pinching = false;
  bool twisting = false;
};

struct Tap {
  const Vocabulary* words;
  Vector2 position;
  float seconds_ago = 0;
};

// At 96 dots an inch the factor stays 1, so 15 remains 15; at 320 it is 2, which gives 30.
float Pixels(float distance) { return distance * std::max(1.0f, Screen::Dpi() / 160); }

// Rounds the angle to eighths of a turn. For (-1, -1) it is -135 degrees, or -3 eighths; -3 & 7 is
// 5, and Right + 5 is DownLeft. This relies on SwipeDirection running anticlockwise from Right.
SwipeDirection DirectionOf(Vector2 way) {
  // atan2 gives 0 for a zero vector, which would read as Right.
  if (way == Vector2{}) return SwipeDirection::None;
  const int32_t eighth = Mathf::RoundToInt(std::atan2(way.y, way.x) / (Mathf::kPi / 4));
  return static_cast<SwipeDirection>(static_cast<int32_t>(SwipeDirection::Right) + (eighth & 7));
}

// Goes from the last camera to the first and stops at the first collider under the point. Without
// a hit PickedObject stays empty, which later makes a movement a swipe and not a drag.
void PickObject(Gesture& record) {
  for (const std::vector<Ref<Camera>> cameras = Camera::AllCameras();
       Ref<Camera> camera : cameras | std::views::reverse) {
    if (camera->TargetTexture || !camera->PixelRect().Contains(record.Position)) continue;
    const Vector2 point = camera->ScreenToWorldPoint(ToVector3(record.Position)).XY();
    if (const Ref<Collider2D> collider = Physics2D::OverlapPoint(point, camera->CullingMask)) {
      record.PickedCamera = camera;
      record.PickedObject = collider->GetObject();
      return;
    }
  }
  record.PickedCamera = Camera::Main();
}

class Recognizer {
 public:
  Recognizer() {
    World::OnPhase(Phase::Events, [this] { Update(); });
  }

  std::array<Event<std::shared_ptr<Gesture>>, kGestureTypeCount> events;
  Delegate<Ref<SceneObject>(Vector2)> ui_probe;
  bool wanted = false;
  bool ui_compatibility = true;
  bool twist = true;
  bool two_fingers = true;

 private:
  void Update();
  void Raise(GestureType type, const Gesture& record);
  void Handle(const InputEvent& event);
  void Land(int32_t id, Vector2 position);
  void Lift(Finger& finger);
  void StepFinger(Finger& finger);
  void FormPair(Finger& first, Finger& second);
  void StepPair();
  void EndPair(bool cancel);
  void MoveTo(Contact& contact, Vector2 position);
  void Recognize(Contact& contact);
  void Finish(Contact& contact);
  void Abort(Contact& contact);
  void EndPhase(Contact& contact);
  Finger* Find(int32_t id);

  // In order of landing, UI fingers included. Land and Lift change it, which invalidates pointers
  // from Find.
  std::vector<Finger> fingers_;
  // Both its ids must be in fingers_, as StepPair uses the result of Find unchecked.
  std::optional<Pair> pair_;
  std::optional<Tap> last_tap_;
};

void Recognizer::Raise(GestureType type, const Gesture& record) {
  const auto& event = events[static_cast<size_t>(type)];
  if (event.IsEmpty()) return;
  const auto gesture = std::make_shared<Gesture>(record);
  gesture->Type = type;
  // Counts UI fingers too and, at TouchUp, still the finger that is lifting, since Lift erases it
  // afterwards.
  gesture->TouchCount = static_cast<int32_t>(fingers_.size());
  gesture->DeltaTime = Time::UnscaledDeltaTime();
  gesture->SwipeVector = record.Position - record.StartPosition;
  gesture->SwipeLength = gesture->SwipeVector.Magnitude();
  gesture->Swipe = DirectionOf(gesture->SwipeVector);
  CatchAndLog([&] { event.Invoke(gesture); });
}

Finger* Recognizer::Find(int32_t id) {
  const auto found = std::ranges::find(fingers_, id, &Finger::id);
  return found == fingers_.end() ? nullptr : &*found;
}

void Recognizer::Update() {
  if (!wanted) return;
  // The listeners are taken out before they are called, so one added during the call waits in the
  // new event for the next frame.
  CatchAndLog([&] { std::exchange(events[static_cast<size_t>(GestureIsReady)], {}).Invoke(nullptr); });
  // A tap must not become a long tap because a slow frame fell into it.
  const float seconds = std::min(Time::UnscaledDeltaTime(), Time::MaximumDeltaTime());
  if (last_tap_) last_tap_->seconds_ago += seconds;
  // Ageing comes before the events, so a finger that lands in this frame starts at zero.
  for (Finger& finger : fingers_) finger.record.ActionTime += seconds;
  if (pair_) pair_->record.ActionTime += seconds;
  if (pair_ && !two_fingers) EndPair(true);

  for (const InputEvent& event : Input::Events()) Handle(event);
  for (Finger& finger : fingers_) StepFinger(finger);
  if (pair_) StepPair();
}

void Recognizer::Handle(const InputEvent& event) {
  using Kind = InputEvent::Kind;
  const bool touch = event.kind == Kind::TouchDown || event.kind == Kind::TouchMove || event.kind == Kind::TouchUp;
  const bool mouse = event.kind == Kind::MouseDown || event.kind == Kind::MouseMove || event.kind == Kind::MouseUp;
  if (!touch && !(mouse && event.button == 0)) return;
  const int32_t id = touch ? event.finger : kMouseFinger;
  if (Finger* finger = Find(id)) {
    // Several moves in one frame only overwrite the position and make a single step.
    finger->position = event.position;
    if (event.kind == Kind::TouchUp || event.kind == Kind::MouseUp) Lift(*finger);
  } else if (event.kind == Kind::TouchDown || event.kind == Kind::MouseDown) {
    Land(id, event.position);
  }
}

void Recognizer::Land(int32_t id, Vector2 position) {
  Gesture record{.FingerIndex = std::max(id, 0), .StartPosition = position, .Position = position};
  if (id == kMouseFinger) record.TouchType = TouchType::Mouse;
  if (ui_probe) record.PickedUIElement = ui_probe(position);
  record.IsOverGui = static_cast<bool>(record.PickedUIElement);
  PickObject(record);
  Finger& finger =
      fingers_.emplace_back(Finger{{&kOneFinger, record}, id, position, record.IsOverGui && ui_compatibility});
  // The choice is stored in the finger, so a later SetUICompatibility does not affect it. UI
  // fingers do not count towards a pair.
  if (finger.belongs_to_ui) return Raise(OverUIElement, record);

  Raise(TouchStart, record);
  if (!two_fingers) return;
  auto free = fingers_ | std::views::filter([](const Finger& other) { return !other.belongs_to_ui; });
  const auto count = std::ranges::distance(free);
  // The new finger was appended last, so the front one is the other. That may be a cancelled
  // finger left from an earlier pair.
  if (count == 2) FormPair(free.front(), finger);
  if (count > 2) {
    finger.cancelled = true;
    if (pair_) EndPair(true);
  }
}

// Steps the finger once more to take in where it lifted, and finishes its pair while both fingers
// can still be found. Erasing comes last because everything before it reads the finger.
void Recognizer::Lift(Finger& finger) {
  StepFinger(finger);
  if (pair_ && std::ranges::count(pair_->ids, finger.id) != 0) {
    StepPair();
    EndPair(false);
  }
  finger.belongs_to_ui ? Raise(UIElementTouchUp, finger.record) : Finish(finger);
  fingers_.erase(fingers_.begin() + (&finger - fingers_.data()));
}

// In the frame of landing, fresh holds back TouchDown, as Land has already raised TouchStart.
void Recognizer::StepFinger(Finger& finger) {
  MoveTo(finger, finger.position);
  if (!std::exchange(finger.fresh, false)) Raise(finger.belongs_to_ui ? OverUIElement : TouchDown, finger.record);
  if (!finger.belongs_to_ui) Recognize(finger);
}

// Only the first finger may raise Cancel; the second is silenced before it could begin anything.
// The pair gets a record of its own, with ActionTime at zero and the midpoint as its start.
void Recognizer::FormPair(Finger& first, Finger& second) {
  Abort(first);
  second.cancelled = true;
  const Vector2 middle = (first.position + second.position) / 2, line = second.position - first.position;
  Gesture record{.FingerIndex = first.record.FingerIndex, .StartPosition = middle, .Position = middle};
  record.TwoFingerDistance = line.Magnitude();
  // The pair holds an object only when both fingers do.
  const bool same = first.record.PickedObject == second.record.PickedObject;
  record.PickedCamera = same ? first.record.PickedCamera : Camera::Main();
  if (same) record.PickedObject = first.record.PickedObject;
  pair_ = Pair{{&kTwoFingers, record}, {first.id, second.id}, record.TwoFingerDistance, line};
  Raise(TouchStart2Fingers, record);
}

// Changes are measured from the last reported distance and direction, so slow movement adds up.
// With a threshold of 20 and fingers that landed 100 pixels apart, 115 raises no pinch, 125 starts
// one with DeltaPinch 25, and 128 then reports 3.
void Recognizer::StepPair() {
  Pair& pair = *pair_;
  const Vector2 first = Find(pair.ids[0])->position, line = Find(pair.ids[1])->position - first;
  MoveTo(pair, first + line / 2);
  pair.record.TwoFingerDistance = line.Magnitude();
  if (!std::exchange(pair.fresh, false)) Raise(TouchDown2Fingers, pair.record);

  // A copy, so that DeltaPinch and TwistAngle stay zero in the record that the other events use.
  Gesture change = pair.record;
  change.DeltaPinch = change.TwoFingerDistance - pair.distance;
  change.TwistAngle = Vector2::SignedAngle(pair.direction, line);
  pair.pinching |= std::abs(change.DeltaPinch) > Pixels(Gestures::kPinchDistance);
  pair.twisting |= twist && std::abs(change.TwistAngle) > Gestures::kTwistDegrees;
  if (pair.pinching || pair.twisting) {
    pair.may_tap = false;
    if (pair.doing == &kTwoFingers.long_tap) EndPhase(pair);
  }
  if (pair.pinching && change.DeltaPinch != 0) {
    pair.distance = change.TwoFingerDistance;
    Raise(Pinch, change);
    Raise(change.DeltaPinch < 0 ? PinchIn : PinchOut, change);
  }
  // The cross product is also zero when the fingers coincide, so a zero line does not replace the
  // direction.
  if (pair.twisting && twist && Vector2::Cross(pair.direction, line) != 0) {
    pair.direction = line;
    Raise(Twist, change);
  }
  Recognize(pair);
}

// A cancelled pair raises Cancel2Fingers but no TouchUp2Fingers, which comes from Finish.
void Recognizer::EndPair(bool cancel) {
  if (pair_->pinching) Raise(PinchEnd, pair_->record);
  if (pair_->twisting) Raise(TwistEnd, pair_->record);
  cancel ? Abort(*pair_) : Finish(*pair_);
  pair_.reset();
}

void Recognizer::MoveTo(Contact& contact, Vector2 position) {
  contact.record.DeltaPosition = position - std::exchange(contact.record.Position, position);
}

// A drag or swipe lasts until the contact ends, even if it returns to its start. A long tap may
// still turn into either: LongTapEnd is raised first, then the new start.
void Recognizer::Recognize(Contact& contact) {
  if (contact.cancelled) return;
  const Vocabulary& words = *contact.words;
  const Gesture& record = contact.record;
  const Phases* next = contact.doing;
  if (next != &words.drag && next != &words.swipe) {
    if (Vector2::Distance(record.Position, record.StartPosition) > Pixels(Gestures::kTolerance)) {
      next = record.PickedObject ? &words.drag : &words.swipe;
    } else if (contact.may_tap && record.ActionTime >= Gestures::kLongTapSeconds) {
      next = &words.long_tap;
    }
  }
  if (!next) return;
  if (next == contact.doing) return Raise(next->step, record);
  EndPhase(contact);
  contact.doing = next;
  contact.may_tap = false;
  Raise(next->start, record);
}

void Recognizer::EndPhase(Contact& contact) {
  if (const Phases* doing = std::exchange(contact.doing, nullptr)) Raise(doing->end, contact.record);
}

void Recognizer::Finish(Contact& contact) {
  EndPhase(contact);
  if (contact.may_tap && !contact.cancelled) {
    const Vector2 position = contact.record.Position;
    // Taps of a finger and of a pair do not combine. Of three taps in one place at 0, 0.2 and 0.4
    // seconds, the second raises DoubleTap and clears last_tap_, so the third is only a SimpleTap.
    const bool second = last_tap_ && last_tap_->words == contact.words &&
                        last_tap_->seconds_ago <= Gestures::kDoubleTapSeconds &&
                        Vector2::Distance(last_tap_->position, position) <= Pixels(Gestures::kDoubleTapDistance);
    last_tap_ = second ? std::nullopt : std::optional(Tap{contact.words, position});
    Raise(contact.words->tap, contact.record);
    if (second) Raise(contact.words->double_tap, contact.record);
  }
  Raise(contact.words->touch.end, contact.record);
}

void Recognizer::Abort(Contact& contact) {
  EndPhase(contact);
  if (!std::exchange(contact.cancelled, true)) Raise(contact.words->cancel, contact.record);
}

Recognizer& State() { return World::Get<Recognizer>(); }

}  // namespace

Event<std::shared_ptr<Gesture>>& Gestures::On(GestureType type) {
  // The setters below do not start recognition. A finger already down at the first call is
  // unknown, so its moves and its lift are ignored.
  State().wanted = true;
  return At(State().events, static_cast<int32_t>(type));
}

bool Gestures::UICompatibility() { return State().ui_compatibility; }
void Gestures::SetUICompatibility(bool enabled) { State().ui_compatibility = enabled; }
void Gestures::SetEnableTwist(bool enabled) { State().twist = enabled; }
void Gestures::SetEnable2FingersGesture(bool enabled) { State().two_fingers = enabled; }
void Gestures::SetUIProbe(Delegate<Ref<SceneObject>(Vector2)> probe) { State().ui_probe = std::move(probe); }

}  // namespace Engine
