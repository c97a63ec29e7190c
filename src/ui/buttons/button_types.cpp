/*
 * Tells the type registry the names by which scripts reach the kit's button components, their
 * fields, methods and enums. One entry function at the end runs four helpers, each for a family of
 * related classes, and each helper describes a class in one chain of calls. The small templates
 * adapt C++ members whose form does not suit a script call or a property getter. The names are
 * plain strings that the compiler does not compare with the members, so renaming a member leaves
 * its script name as it was.
 */
#include "platform/motion/clips/animator.h"
#include "platform/ui/describe_settings.h"
#include "ui/buttons/bet_multiplier.h"
#include "ui/buttons/button_eh.h"
#include "ui/buttons/button_group.h"
#include "ui/buttons/button_handler.h"
#include "ui/buttons/button_long_or_click.h"
#include "ui/ui_kit_types.h"

namespace LumoKit::UI {
namespace {

using namespace Engine;

// A script calls the name for an empty list, to put in place of a widget's.
template <class Shared>
void RegisterEvent(TypeRegistry& types, std::string_view name) {
  // The lambda captures nothing, so it can be a template argument, and its stated return type
  // turns kNoListeners into the list type asked for.
  types.StaticClass(name).Factory<[]() -> Shared { return kNoListeners; }>();
}

// A script may pass the event's record, which nothing reads.
template <class Control>
void Submit(Control& control, Arguments) {
  control.OnSubmit();
}

// ButtonBase is described first, and the two classes that name it as their base list only what
// they add to it: neither repeats onClick, OnPointerClick or OnSubmit.
void RegisterClickables(TypeRegistry& types) {
  types.Class<ButtonBase, Selectable>("LumoKit.UI.ButtonBase")
      .Field<&ButtonBase::overrideAnimator>("overrideAnimator")
      .Property<&ButtonBase::Animator>("animator")
      .Field<&ButtonBase::onClick>("onClick")
      .Method<&ButtonBase::OnPointerClick>("OnPointerClick")
      .Method<&Submit<ButtonBase>>("OnSubmit");
  types.Enum<ButtonType>("LumoKit.UI.ButtonType");
  types.Class<Button, ButtonBase>("LumoKit.UI.Button").Field<&Button::buttonType>("buttonType");
  // onLongPress and m_OnLongPress are two names for one field, so a list stored through either is
  // the one that Update raises.
  types.Class<ButtonLongOrClick, ButtonBase>("LumoKit.UI.ButtonLongOrClick")
      .Field<&ButtonLongOrClick::durationThreshold>("durationThreshold")
      .Field<&ButtonLongOrClick::onPointerDown>("onPointerDown")
      .Field<&ButtonLongOrClick::onPointerUp>("onPointerUp")
      .Field<&ButtonLongOrClick::onPointerExit>("onPointerExit")
      .Field<&ButtonLongOrClick::onLongPress>("onLongPress")
      .Field<&ButtonLongOrClick::onLongPress>("m_OnLongPress")
      .Transient()
      .Method<&ButtonLongOrClick::OnPointerDown>("OnPointerDown")
      .Method<&ButtonLongOrClick::OnPointerUp>("OnPointerUp")
      .Method<&ButtonLongOrClick::OnPointerExit>("OnPointerExit");
  // Only the two events and StartClick get names. The flag and the time that the waiting task
  // works with are private and stay out of reach of scripts.
  types.Class<ButtonHandler, Component>("LumoKit.UI.ButtonHandler")
      .Field<&ButtonHandler::onClick>("onClick")
      .Field<&ButtonHandler::onDoubleClick>("onDoubleClick")
      .Method<&ButtonHandler::StartClick>("StartClick");
  // Both names make the same C++ type, so a list made under either fits the events of
  // ButtonHandler and ButtonLongOrClick alike.
  RegisterEvent<ButtonClickedEvent>(types, "LumoKit.UI.Button.ButtonClickedEvent");
  RegisterEvent<ButtonClickedEvent>(types, "LumoKit.UI.ButtonLongOrClick.ButtonClickedEvent");
}

void RegisterEventButton(TypeRegistry& types) {
  types.Enum<ButtonEventType>("LumoKit.UI.ButtonEventType");
  // The type is taken from the field itself, so the factory follows when the type of buttonEvent
  // changes.
  RegisterEvent<decltype(ButtonEh::buttonEvent)>(types, "LumoKit.UI.ButtonEvent");
  types.Enum<ButtonEh::Transition>("LumoKit.UI.ButtonEh.Transition");
  // Settings takes the whole class description as its argument. The bracket that closes after
  // OnSubmit therefore matters: members after it are added to what Settings returns, with Add in
  // place of Field.
  Settings(types.Class<ButtonEh, UiComponent>("LumoKit.UI.ButtonEh")
               .Property<&ButtonEh::Interactable, &ButtonEh::SetInteractable>("interactable")
               .Property<&ButtonEh::Image, &ButtonEh::SetImage>("image")
               .Transient()
               .Property<&ButtonEh::Animator, &ButtonEh::SetAnimator>("animator")
               .Field<&ButtonEh::_pointerHolding>("_pointerHolding")
               .Field<&ButtonEh::_pointerHoldingDelay>("_pointerHoldingDelay")
               .Field<&ButtonEh::buttonEvent>("buttonEvent")
               .Method<&ButtonEh::IsInteractable>("IsInteractable")
               .Method<&ButtonEh::OnPointerDown>("OnPointerDown")
               .Method<&ButtonEh::OnPointerUp>("OnPointerUp")
               .Method<&ButtonEh::OnPointerEnter>("OnPointerEnter")
               .Method<&ButtonEh::OnPointerExit>("OnPointerExit")
               .Method<&Submit<ButtonEh>>("OnSubmit"))
      .Add<&ButtonEh::transition>("transition")
      .Add<&ButtonEh::colors>("colors")
      .Add<&ButtonEh::spriteSet>("spriteSet")
      .Add<&ButtonEh::stateNames>("stateNames")
      .Add<&ButtonEh::targetGraphic>("targetGraphic");
  // Four script names lead to the one method ButtonEh::OnDrag. Extend adds to the class described
  // above, so the loop comes after that description.
  for (const char* ignored : {"OnPotentialDrag", "OnBeginDrag", "OnDrag", "OnEndDrag"}) {
    types.Extend<ButtonEh>().Method<&ButtonEh::OnDrag>(ignored);
  }
}

// A property getter has no room for an index, so the index is a template argument and each value
// makes a function of its own. With the numbers {7, 9}, NumAt<1> gives 9 and NumAt<2> gives 0.
template <int32_t kIndex>
int32_t NumAt(ComponentIdentity& identity) {
  return identity.Num(kIndex);
}

// The result is a copy, so a script never holds a reference into the vector. With a single text,
// TextAt<0> gives it and TextAt<1> gives nullopt.
template <int32_t kIndex>
std::optional<std::string> TextAt(ComponentIdentity& identity) {
  return identity.Text(kIndex);
}

// ID and Num0 read the same first number, and Key and Text0 the same first text. These properties
// name a getter alone, unlike ButtonEh's interactable, which names a setter too.
void RegisterGroup(TypeRegistry& types) {
  types.Class<ComponentIdentity, Component>("LumoKit.UI.ComponentIdentity")
      .Field<&ComponentIdentity::numerical>("numerical")
      .HostOnly()
      .Field<&ComponentIdentity::textual>("textual")
      .HostOnly()
      .Method<&ComponentIdentity::Num>("Num")
      .Method<&ComponentIdentity::Text>("Text")
      .Property<&NumAt<0>>("ID")
      .Property<&NumAt<0>>("Num0")
      .Property<&NumAt<1>>("Num1")
      .Property<&NumAt<2>>("Num2")
      .Property<&TextAt<0>>("Key")
      .Property<&TextAt<0>>("Text0")
      .Property<&TextAt<1>>("Text1")
      .Property<&TextAt<2>>("Text2");
  types.Class<ButtonGroup, Component>("LumoKit.UI.ButtonGroup")
      .Field<&ButtonGroup::isOn>("isOn")
      .Field<&ButtonGroup::isToggle>("isToggle")
      .Field<&ButtonGroup::container>("container")
      .HostOnly()
      .Field<&ButtonGroup::onClick>("onClick");
}

// Names with the m_ prefix are registered just as the fields spell them. When such a field is
// renamed in C++, its string has to stay, or scripts that use the old name lose it.
void RegisterBetMultiplier(TypeRegistry& types) {
  types.Class<BetMultiplierController, Component>("LumoKit.UI.BetMultiplierController")
      .Field<&BetMultiplierController::OnClicked>("OnClicked")
      .Field<&BetMultiplierController::OnMultiplierClicked>("OnMultiplierClicked")
      .Method<&BetMultiplierController::NotifyClick>("NotifyClick");
  types.Class<BetMultiplierInput, Component>("LumoKit.UI.BetMultiplierInput")
      .Field<&BetMultiplierInput::m_Controller>("m_Controller");
  types.Enum<BetMultiplierAnimType>("LumoKit.UI.BetMultiplierAnimType");
  types.Class<BetMultiplierAnim, Component>("LumoKit.UI.BetMultiplierAnim")
      .Field<&BetMultiplierAnim::m_Target>("m_Target")
      .Field<&BetMultiplierAnim::m_AnimType>("m_AnimType")
      .Field<&BetMultiplierAnim::m_ZoomOutScale>("m_ZoomOutScale")
      .Field<&BetMultiplierAnim::m_MoveDown>("m_MoveDown")
      .Field<&BetMultiplierAnim::m_MoveDownDuration>("m_MoveDownDuration")
      .Field<&BetMultiplierAnim::m_MoveUpDuration>("m_MoveUpDuration")
      .Field<&BetMultiplierAnim::m_MoveDownEase>("m_MoveDownEase")
      .Field<&BetMultiplierAnim::m_MoveUpEase>("m_MoveUpEase")
      .Field<&BetMultiplierAnim::m_Controller>("m_Controller")
      .Method<&BetMultiplierAnim::PlayAnimation>("PlayAnimation")
      .Method<&BetMultiplierAnim::StopAnimation>("StopAnimation");
}

}  // namespace

// The helpers above are local to this source, so a new button type takes effect only when one of
// them, or a new one called from here, describes it.
void RegisterKitButtonTypes(TypeRegistry& types) {
  RegisterClickables(types);
  RegisterEventButton(types);
  RegisterGroup(types);
  RegisterBetMultiplier(types);
}

}  // namespace LumoKit::UI
