// Turns touches, and the left mouse button, into gestures. The events are global and are raised once input has been
// read, before the components' Update.
//
// One finger that stays within kTolerance of where it landed is a tap when it lifts, or a long tap from kLongTapSeconds
// on. Once it leaves, it is a drag if it landed on a 2D collider and a swipe if not. A second finger cancels all that
// and makes a pair, whose midpoint taps, drags and swipes by the same rules, and which may pinch and twist meanwhile.
// A third finger cancels the pair. Whatever started also gets its end, before any cancellation.
#pragma once

#include <cstdint>
#include <memory>

#include "platform/base/enum_names.h"
#include "platform/base/event.h"
#include "platform/base/vector.h"
#include "platform/render/camera.h"
#include "platform/scene/scene_object.h"

namespace Engine {

// clang-format off
enum class GestureType {
  Cancel, Cancel2Fingers,
  TouchStart, TouchDown, TouchUp, SimpleTap, DoubleTap, LongTapStart, LongTap, LongTapEnd,
  DragStart, Drag, DragEnd, SwipeStart, Swipe, SwipeEnd,
  TouchStart2Fingers, TouchDown2Fingers, TouchUp2Fingers, SimpleTap2Fingers, DoubleTap2Fingers,
  LongTapStart2Fingers, LongTap2Fingers, LongTapEnd2Fingers,
  Twist, TwistEnd, Pinch, PinchIn, PinchOut, PinchEnd,
  DragStart2Fingers, Drag2Fingers, DragEnd2Fingers, SwipeStart2Fingers, Swipe2Fingers, SwipeEnd2Fingers,
  GestureIsReady, OverUIElement, UIElementTouchUp,
};
LUMO_ENUM_NAMES(GestureType,
  Cancel, Cancel2Fingers,
  TouchStart, TouchDown, TouchUp, SimpleTap, DoubleTap, LongTapStart, LongTap, LongTapEnd,
  DragStart, Drag, DragEnd, SwipeStart, Swipe, SwipeEnd,
  TouchStart2Fingers, TouchDown2Fingers, TouchUp2Fingers, SimpleTap2Fingers, DoubleTap2Fingers,
  LongTapStart2Fingers, LongTap2Fingers, LongTapEnd2Fingers,
  Twist, TwistEnd, Pinch, PinchIn, PinchOut, PinchEnd,
  DragStart2Fingers, Drag2Fingers, DragEnd2Fingers, SwipeStart2Fingers, Swipe2Fingers, SwipeEnd2Fingers,
  GestureIsReady, OverUIElement, UIElementTouchUp)
// clang-format on
inline constexpr size_t kGestureTypeCount = static_cast<size_t>(GestureType::UIElementTouchUp) + 1;

enum class SwipeDirection { None, Right, UpRight, Up, UpLeft, Left, DownLeft, Down, DownRight };
LUMO_ENUM_NAMES(SwipeDirection, None, Right, UpRight, Up, UpLeft, Left, DownLeft, Down, DownRight)

enum class TouchType { Direct, Mouse };
LUMO_ENUM_NAMES(TouchType, Direct, Mouse)

// Positions are screen pixels; a pair's is its midpoint. Each event gets a record of its own.
struct Gesture {
  GestureType Type = GestureType::Cancel;
  int32_t FingerIndex = 0;
  int32_t TouchCount = 0;
  Vector2 StartPosition;
  Vector2 Position;
  Vector2 DeltaPosition;
  // Unscaled seconds: since the finger landed, and of this frame.
  float ActionTime = 0;
  float DeltaTime = 0;

  // What the finger landed on.
  Ref<Camera> PickedCamera;
  Ref<SceneObject> PickedObject;
  bool IsOverGui = false;
  Ref<SceneObject> PickedUIElement;

  // The window system reports no pens and no contact areas: these are the values of an upright, point-like finger.
  float AltitudeAngle = Mathf::kPi / 2;
  float AzimuthAngle = 0;
  float Pressure = 1;
  float MaximumPossiblePressure = 1;
  float Radius = 0;
  float RadiusVariance = 0;
  Engine::TouchType TouchType = Engine::TouchType::Direct;

  // From the start position to the present one.
  SwipeDirection Swipe = SwipeDirection::None;
  float SwipeLength = 0;
  Vector2 SwipeVector;
  // Since the last such event: pixels by which the fingers parted (negative: closed), and degrees turned anticlockwise.
  float DeltaPinch = 0;
  float TwistAngle = 0;
  float TwoFingerDistance = 0;
};

class Gestures {
 public:
  // Distances are pixels at up to 160 dots an inch, and grow with the density beyond that.
  static constexpr float kTolerance = 15;
  static constexpr float kLongTapSeconds = 0.8f;
  // A tap this soon after another and this near it raises DoubleTap after its own SimpleTap.
  static constexpr float kDoubleTapSeconds = 0.3f;
  static constexpr float kDoubleTapDistance = 40;
  // How much a pair's distance or angle must change before it pinches or twists.
  static constexpr float kPinchDistance = 20;
  static constexpr float kTwistDegrees = 10;

  // Recognition starts with the first call. Each listener of GestureIsReady hears it once, with a null record, in the
  // frame after it was added.
  static Event<std::shared_ptr<Gesture>>& On(GestureType type);

  // All three are on at first. With UI compatibility a finger that lands on the UI makes no gestures: it raises
  // OverUIElement in each frame, and UIElementTouchUp when it lifts.
  static bool UICompatibility();
  static void SetUICompatibility(bool enabled);
  static void SetEnableTwist(bool enabled);
  static void SetEnable2FingersGesture(bool enabled);

  // For the UI toolkit: gives the UI element at a screen position, if any.
  static void SetUIProbe(Delegate<Ref<SceneObject>(Vector2)> probe);
};

}  // namespace Engine
