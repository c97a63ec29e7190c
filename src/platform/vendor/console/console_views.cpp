/*
 * Shows the debug console's options as rows of controls and carries edits back to them. The panel
 * rebuilds all its rows when the revision of the whole list has moved, while a row reads its value
 * again when its own option's revision has. TemplateFor chooses the template from what the option
 * offers, and the row then serves whichever controls are set on it. An edit goes from a listener
 * through Write to the option's `set`, and Read then shows what came of it.
 */
#include "platform/vendor/console/console_views.h"

#include <algorithm>

#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/scene/content.h"
#include "platform/scene/scene_object.h"
#include "platform/vendor/console/debug_console.h"

namespace Engine {
namespace {

constexpr int32_t kClicksToOpen = 3;

// The order of the tests matters: `run` wins over any value, and the second test also catches a
// missing type, so the lines after it can dereference `type`.
std::string_view TemplateFor(const DebugOption& option) {
  if (option.run) return "console/button_row";
  if (!option.set || !option.type) return "console/readout_row";
  if (option.type->Kind() == TypeKind::Bool) return "console/switch_row";
  return option.type->enum_names ? "console/choice_row" : "console/field_row";
}

// Nothing when the text is no value of that type.
std::optional<Value> ParseAs(const Type& type, const std::string& text) {
  switch (type.Kind()) {
    case TypeKind::Integer:
    case TypeKind::Enum: return TryParse<int64_t>(text);
    case TypeKind::Number: return TryParse<double>(text);
    default: return text;
  }
}

}  // namespace

void ConsoleTrigger::OnPointerClick(const PointerEvent& event) {
  if (DebugConsole::SingleClickTrigger() || event->ClickCount >= kClicksToOpen) DebugConsole::ShowPanel();
}

void ConsolePanel::Hide() { DebugConsole::HidePanel(); }

void ConsolePanel::Update() {
  // Stores the current revision while comparing the former one. OnEnable empties it, and an empty
  // optional equals no number, so a panel shown again is rebuilt.
  if (std::exchange(shown_revision_, DebugConsole::OptionsRevision()) == DebugConsole::OptionsRevision()) return;
  for (const Ref<Transform> row : Rows->Children()) {
    if (row) DestroyImmediate(row->GetObject());
  }
  const auto add = [&](std::string_view location) {
    return Instantiate(Resources::Library().LoadTemplate(location), Rows);
  };
  std::optional<std::string> category;
  for (const auto& option : DebugConsole::Options()) {
    // Relies on the options being sorted by category: A, A, B gives two headings. `category`
    // starts out empty rather than as a blank string, so even a blank first category gets its
    // heading.
    if (std::exchange(category, option->category) != option->category) {
      add("console/heading")->GetComponent<TextGraphic>()->SetText(option->category);
    }
    add(TemplateFor(*option))->GetComponent<OptionRow>()->Show(option);
  }
}

void OptionRow::Show(const std::shared_ptr<DebugOption>& option) {
  option_ = option;
  GetObject().SetName(option->name);
  Label->SetText(option->Label());
  if (Choice) {
    std::vector<std::string> names;
    for (const auto& member : option->type->enum_names->Members()) names.emplace_back(member.name);
    Choice->SetOptions(names);
  }
  Read();
}

void OptionRow::OnPressed() {
  // The locked pointer keeps the option alive while it runs, even if it removes itself from its
  // container.
  if (const auto option = option_.lock()) CatchAndLog(option->run);
}

void OptionRow::OnChosen(int32_t index) {
  // The index is a position in Members, the order in which Show listed the names, and not the
  // value: with members worth 1, 5 and 10, index 1 writes 5.
  if (const auto option = option_.lock()) Write(At(option->type->enum_names->Members(), index).value);
}

void OptionRow::OnEdited(const std::string& text) {
  const auto option = option_.lock();
  if (!option) return;
  const auto value = ParseAs(*option->type, text);
  // Text that does not parse is replaced by the option's present value.
  value ? Write(*value) : Read();
}

void OptionRow::Update() {
  const auto option = option_.lock();
  if (option && option->revision != read_revision_) Read();
}

void OptionRow::Read() {
  const auto option = option_.lock();
  if (!option || !option->get) return;
  // Noted before `get` runs, so a getter that fails is not called again on every Update, and a
  // NotifyChanged made during it still leads to another read.
  read_revision_ = option->revision;
  CatchAndLog([&] {
    const Value value = option->get();
    if (Readout) Readout->SetText(value.ToString());
    // Set without notifying, here and below, or showing a value would call the listener and write
    // it straight back.
    if (Field) Field->SetTextWithoutNotify(value.ToString());
    if (Switch) Switch->SetIsOnWithoutNotify(!value.IsNil() && value.AsBool());
    if (Choice && !value.IsNil()) {
      const auto& members = option->type->enum_names->Members();
      const auto member = std::ranges::find(members, value.AsInteger(), &EnumNames::Member::value);
      Choice->SetValueWithoutNotify(static_cast<int32_t>(member - members.begin()));
    }
  });
}

// The value is read back, since its owner may have refused or changed it.
void OptionRow::Write(const Value& value) {
  if (const auto option = option_.lock()) CatchAndLog([&] { option->set(value); });
  Read();
}

}  // namespace Engine
