/*
 * Describes the input and gesture types to a TypeRegistry under names that start with "Engine.",
 * so that they can be found by name. It only registers; the values come from Input, Clipboard and
 * the gesture recognizer.
 */
#include "platform/input/input_types.h"

#include "platform/input/gestures.h"
#include "platform/input/input.h"
#include "platform/reflect/describe.h"
#include "platform/render/render_types.h"

namespace Engine {

// The names are plain strings, so renaming a C++ member leaves its registered name as it was.
void RegisterInputTypes(TypeRegistry& types) {
  types.Include(RegisterRenderTypes);
  types.Enum<KeyCode>("Engine.KeyCode");
  types.Enum<TouchPhase>("Engine.TouchPhase");
  // GetTouch returns a copy, so writing to these fields does not change the input state.
  types.Class<Touch>("Engine.Touch")
      .Field<&Touch::FingerId>("FingerId")
      .Field<&Touch::Position>("Position")
      .Field<&Touch::DeltaPosition>("DeltaPosition")
      .Field<&Touch::Phase>("Phase");
  // A property with one function can only be read; MultiTouchEnabled also names its setter.
  // Queries that take an argument are registered as methods.
  types.StaticClass("Engine.Input")
      .StaticProperty<&Input::MousePosition>("MousePosition")
      .StaticProperty<&Input::MouseScrollDelta>("MouseScrollDelta")
      .StaticProperty<&Input::TouchCount>("TouchCount")
      .StaticProperty<&Input::AnyKey>("AnyKey")
      .StaticProperty<&Input::AnyKeyDown>("AnyKeyDown")
      .StaticProperty<&Input::InputString>("InputString")
      .StaticProperty<&Input::CompositionString>("CompositionString")
      .StaticProperty<&Input::MultiTouchEnabled, &Input::SetMultiTouchEnabled>("MultiTouchEnabled")
      .Static<&Input::GetMouseButton>("GetMouseButton")
      .Static<&Input::GetMouseButtonDown>("GetMouseButtonDown")
      .Static<&Input::GetMouseButtonUp>("GetMouseButtonUp")
      .Static<&Input::GetTouch>("GetTouch")
      .Static<&Input::GetKey>("GetKey")
      .Static<&Input::GetKeyDown>("GetKeyDown")
      .Static<&Input::GetKeyUp>("GetKeyUp");
  types.StaticClass("Engine.Clipboard").StaticProperty<&Clipboard::Text, &Clipboard::SetText>("Text");

  // A new enumerator in these three enums must also go into the LUMO_ENUM_NAMES list beside its
  // declaration.
  types.Enum<GestureType>("Engine.GestureType");
  types.Enum<SwipeDirection>("Engine.SwipeDirection");
  types.Enum<TouchType>("Engine.TouchType");
  // Lists every field of Gesture, so a new one needs a line here. The swipe fields are filled for
  // each gesture raised, while DeltaPinch and TwistAngle are set only for Pinch, PinchIn, PinchOut
  // and Twist.
  types.Class<Gesture>("Engine.Gesture")
      .Field<&Gesture::Type>("Type")
      .Field<&Gesture::FingerIndex>("FingerIndex")
      .Field<&Gesture::TouchCount>("TouchCount")
      .Field<&Gesture::StartPosition>("StartPosition")
      .Field<&Gesture::Position>("Position")
      .Field<&Gesture::DeltaPosition>("DeltaPosition")
      .Field<&Gesture::ActionTime>("ActionTime")
      .Field<&Gesture::DeltaTime>("DeltaTime")
      .Field<&Gesture::PickedCamera>("PickedCamera")
      .Field<&Gesture::PickedObject>("PickedObject")
      .Field<&Gesture::IsOverGui>("IsOverGui")
      .Field<&Gesture::PickedUIElement>("PickedUIElement")
      .Field<&Gesture::AltitudeAngle>("AltitudeAngle")
      .Field<&Gesture::AzimuthAngle>("AzimuthAngle")
      .Field<&Gesture::Pressure>("Pressure")
      .Field<&Gesture::MaximumPossiblePressure>("MaximumPossiblePressure")
      .Field<&Gesture::Radius>("Radius")
      .Field<&Gesture::RadiusVariance>("RadiusVariance")
      .Field<&Gesture::TouchType>("TouchType")
      .Field<&Gesture::Swipe>("Swipe")
      .Field<&Gesture::SwipeLength>("SwipeLength")
      .Field<&Gesture::SwipeVector>("SwipeVector")
      .Field<&Gesture::DeltaPinch>("DeltaPinch")
      .Field<&Gesture::TwistAngle>("TwistAngle")
      .Field<&Gesture::TwoFingerDistance>("TwoFingerDistance");
}

}  // namespace Engine
