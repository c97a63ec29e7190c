/*
 * Describes the UI controls to the type registry, pairing names such as "Engine.Slider" with C++
 * enums, value types and component classes. One call to RegisterControlTypes does it, with a chain
 * of fields, properties and methods for a class. Enums and plain value blocks come first, then
 * Selectable and the controls, so that a base declared here stands ahead of the classes derived
 * from it. Order inside a chain matters too: a clone receives its members in that order, so what
 * limits a value is listed ahead of the value, and events at the end.
 */
#include "platform/reflect/describe.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/dropdown.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/controls/slider.h"
#include "platform/ui/controls/text_caret.h"
#include "platform/ui/controls/toggle.h"
#include "platform/ui/ui_types.h"

namespace Engine {

void RegisterControlTypes(TypeRegistry& types) {
  // The quoted name is independent of the C++ identifier: renaming an enum or a member leaves its
  // string as it was, so the two are kept in step by hand.
  types.Enum<Transition>("Engine.Transition");
  types.Enum<SelectionState>("Engine.SelectionState");
  types.Enum<TrackDirection>("Engine.TrackDirection");
  types.Enum<InputContentType>("Engine.InputContentType");
  // ColorBlock, SpriteSet and StateNames are plain values, registered with a default constructor.
  // A member added to one of these structs stays unknown to the registry until it gets a line
  // here.
  types.Class<ColorBlock>("Engine.ColorBlock")
      .Constructor<>()
      .Field<&ColorBlock::NormalColor>("NormalColor")
      .Field<&ColorBlock::HighlightedColor>("HighlightedColor")
      .Field<&ColorBlock::PressedColor>("PressedColor")
      .Field<&ColorBlock::SelectedColor>("SelectedColor")
      .Field<&ColorBlock::DisabledColor>("DisabledColor")
      .Field<&ColorBlock::ColorMultiplier>("ColorMultiplier")
      .Field<&ColorBlock::FadeDuration>("FadeDuration");
  types.Class<SpriteSet>("Engine.SpriteSet")
      .Constructor<>()
      .Field<&SpriteSet::HighlightedSprite>("HighlightedSprite")
      .Field<&SpriteSet::PressedSprite>("PressedSprite")
      .Field<&SpriteSet::SelectedSprite>("SelectedSprite")
      .Field<&SpriteSet::DisabledSprite>("DisabledSprite");
  types.Class<StateNames>("Engine.StateNames")
      .Constructor<>()
      .Field<&StateNames::Normal>("Normal")
      .Field<&StateNames::Highlighted>("Highlighted")
      .Field<&StateNames::Pressed>("Pressed")
      .Field<&StateNames::Selected>("Selected")
      .Field<&StateNames::Disabled>("Disabled");
  // TargetImage and CurrentState are registered with a getter alone, so they can be read by name
  // but not assigned.
  types.Class<Selectable, UiComponent>("Engine.Selectable")
      .Property<&Selectable::Interactable, &Selectable::SetInteractable>("Interactable")
      .Property<&Selectable::Transition, &Selectable::SetTransition>("Transition")
      .Property<&Selectable::Colors, &Selectable::SetColors>("Colors")
      .Property<&Selectable::Sprites, &Selectable::SetSprites>("Sprites")
      .Property<&Selectable::StateNames, &Selectable::SetStateNames>("StateNames")
      .Property<&Selectable::TargetGraphic, &Selectable::SetTargetGraphic>("TargetGraphic")
      .Property<&Selectable::TargetImage>("TargetImage")
      .Property<&Selectable::CurrentState>("CurrentState")
      .Method<&Selectable::IsInteractable>("IsInteractable")
      .Method<&Selectable::Select>("Select");
  // Events come last, so that a clone has its values before it has its listeners.
  types.Class<Button, Selectable>("Engine.Button")
      .Field<&Button::OnClick>("OnClick")
      .Method<&Button::OnPointerClick>("OnPointerClick")
      .Method<&Button::OnSubmit>("OnSubmit");
  // IsOn goes through SetIsOn, so the setter's effects also run while a copy is filled in.
  // OnValueChanged follows it, when no copied listener is attached yet that could hear the
  // assignment.
  types.Class<Toggle, Selectable>("Engine.Toggle")
      .Property<&Toggle::IsOn, &Toggle::SetIsOn>("IsOn")
      .Property<&Toggle::CheckGraphic, &Toggle::SetCheckGraphic>("CheckGraphic")
      .Property<&Toggle::Group, &Toggle::SetGroup>("Group")
      .Method<&Toggle::SetIsOnWithoutNotify>("SetIsOnWithoutNotify")
      .Field<&Toggle::OnValueChanged>("OnValueChanged");
  types.Class<ToggleGroup, UiComponent>("Engine.ToggleGroup")
      .Field<&ToggleGroup::AllowSwitchOff>("AllowSwitchOff")
      .Property<&ToggleGroup::ActiveToggle>("ActiveToggle")
      .Method<&ToggleGroup::AnyTogglesOn>("AnyTogglesOn")
      .Method<&ToggleGroup::SetAllTogglesOff>("SetAllTogglesOff")
      .Defaults(true);
  // Stands ahead of Slider, which names it as its base and therefore does not repeat Direction and
  // HandleRect.
  types.Class<TrackControl, Selectable>("Engine.TrackControl")
      .Property<&TrackControl::Direction, &TrackControl::SetDirection>("Direction")
      .Property<&TrackControl::HandleRect, &TrackControl::SetHandleRect>("HandleRect");
  // The bounds and WholeNumbers stand ahead of Value, so that a copy already has them when its
  // value arrives. Keep Transient() directly behind NormalizedValue.
  types.Class<Slider, TrackControl>("Engine.Slider")
      .Property<&Slider::MinValue, &Slider::SetMinValue>("MinValue")
      .Property<&Slider::MaxValue, &Slider::SetMaxValue>("MaxValue")
      .Property<&Slider::WholeNumbers, &Slider::SetWholeNumbers>("WholeNumbers")
      .Property<&Slider::Value, &Slider::SetValue>("Value")
      .Property<&Slider::NormalizedValue, &Slider::SetNormalizedValue>("NormalizedValue")
      .Transient()
      .Property<&Slider::FillRect, &Slider::SetFillRect>("FillRect")
      .Method<&Slider::SetValueWithoutNotify>("SetValueWithoutNotify")
      .Field<&Slider::OnValueChanged>("OnValueChanged");
  // Options precede Value, so the index is clamped against the real list: a copy with three
  // options and value 2 first gets the options, then 2. Template is a plain field because Show
  // checks it at each opening.
  types.Class<Dropdown, Selectable>("Engine.Dropdown")
      .Property<&Dropdown::Options, &Dropdown::SetOptions>("Options")
      .Property<&Dropdown::Value, &Dropdown::SetValue>("Value")
      .Property<&Dropdown::SelectedText>("SelectedText")
      .Property<&Dropdown::CaptionText, &Dropdown::SetCaptionText>("CaptionText")
      .Field<&Dropdown::Template>("Template")
      .Property<&Dropdown::IsExpanded>("IsExpanded")
      .Method<&Dropdown::AddOptions>("AddOptions")
      .Method<&Dropdown::ClearOptions>("ClearOptions")
      .Method<&Dropdown::SetValueWithoutNotify>("SetValueWithoutNotify")
      .Method<&Dropdown::Show>("Show")
      .Method<&Dropdown::Hide>("Hide")
      .Field<&Dropdown::OnValueChanged>("OnValueChanged");
  // Has a name and a base but no members: an input field creates its caret on focus and destroys
  // it afterwards.
  types.Class<TextCaret, MaskableGraphic>("Engine.TextCaret");
  // CharacterLimit precedes Text because SetText cuts to the limit in force at that moment. Being
  // a plain field, a lowered limit does not shorten text that is already there.
  // SelectionAnchorPosition has no setter; SelectRange moves both ends.
  types.Class<InputField, Selectable>("Engine.InputField")
      .Field<&InputField::CharacterLimit>("CharacterLimit")
      .Property<&InputField::Text, &InputField::SetText>("Text")
      .Property<&InputField::TextComponent, &InputField::SetTextComponent>("TextComponent")
      .Property<&InputField::Placeholder, &InputField::SetPlaceholder>("Placeholder")
      .Property<&InputField::ContentType, &InputField::SetContentType>("ContentType")
      .Property<&InputField::MultiLine, &InputField::SetMultiLine>("MultiLine")
      .Field<&InputField::ReadOnly>("ReadOnly")
      .Field<&InputField::SelectionColor>("SelectionColor")
      .Property<&InputField::IsFocused>("IsFocused")
      .Property<&InputField::CaretPosition, &InputField::SetCaretPosition>("CaretPosition")
      .Transient()
      .Property<&InputField::SelectionAnchorPosition>("SelectionAnchorPosition")
      .Method<&InputField::SelectRange>("SelectRange")
      .Method<&InputField::SetTextWithoutNotify>("SetTextWithoutNotify")
      .Method<&InputField::ActivateInputField>("ActivateInputField")
      .Method<&InputField::DeactivateInputField>("DeactivateInputField")
      .Field<&InputField::OnValidateInput>("OnValidateInput")
      .Field<&InputField::OnValueChanged>("OnValueChanged")
      .Field<&InputField::OnEndEdit>("OnEndEdit")
      .Field<&InputField::Submitted>("Submitted")
      .Field<&InputField::Selected>("Selected")
      .Field<&InputField::Deselected>("Deselected");
}

}  // namespace Engine
