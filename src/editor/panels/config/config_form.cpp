/*
 * Builds a configuration form by walking a record's fields and copying a template view for each
 * one that its mark lets through. CreateConfigForm starts the walk, CreateViewByObject visits the
 * fields, and the CreateView overloads choose a builder by C++ type and mark. Nested objects and
 * rows go through CreateViewByObject again, while some records open a dialog of their own.
 * Handlers write into the record directly and mark the dialog as modified. They hold shared
 * pointers to the record or its lists, so the data outlives the building call.
 */
#include "editor/panels/config/config_form.h"

#include <algorithm>

#include "editor/model/level/level_config_fields.h"
#include "editor/model/tables/tables.h"
#include "editor/panels/properties/le_item_selector_panel.h"
#include "editor/shell/view_objects.h"
#include "platform/base/log.h"
#include "platform/ui/layout/layout_element.h"

namespace Match3Editor {

using namespace Engine;

namespace {

using Dialog = Ref<LEConfigMainPanel>;
using Container = Ref<Transform>;
using View = Ref<DetailEdit>;
template <class T>
using Shared = std::shared_ptr<T>;
template <class Record>
using Records = std::vector<Shared<Record>>;

// One field of the form.
struct Slot {
  std::string Title() const { return std::string(mark.DisplayName.empty() ? name : mark.DisplayName); }
  // A copy of a template that stands for the whole field.
  View Add(View model) const {
    const View view = ActiveCopy(model, container);
    view->GetObject().SetName(std::string(name));
    return view;
  }

  Dialog dialog;
  Container container;
  std::string_view name;
  LevelMetaAttribute mark;
  Shared<LevelConfig> rules;  // What the dialog edits; null in a nested one.
};

// filterDance keeps a field for dance levels and FilterOrder keeps it for order levels; any other
// type shows only fields with neither. HideInOrder hides a field on order levels alone. A field
// marked with both filters is shown nowhere.
bool AppliesTo(const LevelMetaAttribute& mark, int32_t level_type) {
  if (level_type == LevelConfig::kDanceLevel) return !mark.FilterOrder;
  if (level_type == LevelConfig::kOrderLevel) return !mark.filterDance && !mark.HideInOrder;
  return !mark.filterDance && !mark.FilterOrder;
}

// The flags add up: with both set an item needs both features, and with neither every id passes.
// The mark is captured by copy, so the filter does not depend on the slot.
ElementFilter GetFilterFunc(const LevelMetaAttribute& mark) {
  return [mark](int32_t id) {
    return (!mark.filterTargetItem || Tables::IsItemHasFeature(id, "target")) &&
           (!mark.filterDropItem || Tables::IsItemHasFeature(id, "drop"));
  };
}

// A reference to a spawn item that the level lacks must not keep the designer from the form in which to mend it.
void ShowElement(View view, int32_t id) {
  CatchAndLog([&] { view->SetItem(id); });
}

// `take` gets an element's id, or kDelete. The task belongs to the pressed view.
Task<> Pick(DetailEdit&, Slot slot, bool can_delete, Action<int32_t> take) {
  const int32_t id = co_await LEItemSelectorPanel::PopupWithItems(can_delete, GetFilterFunc(slot.mark));
  // Closing the selector leaves both the record and the modified state untouched.
  if (id == LEItemSelectorPanel::kClosed) co_return;
  slot.dialog->SetModified(true);
  take(id);
}

void PickOnPress(const Slot& slot, View view, bool can_delete, const Action<int32_t>& take) {
  // Captured by value, because the press comes after the building functions have returned.
  view->button->OnClick.Add([=] { Pick(*view, slot, can_delete, take); });
}

// Declared early because array rows call it before its definition, and it in turn leads back to
// them.
template <class Record>
void CreateViewByObject(Dialog dialog, const Shared<Record>& record, Container container,
                        const Shared<LevelConfig>& rules);

void CreateNumberView(const Slot& slot, const Shared<int32_t>& field) {
  const View view = slot.Add(slot.dialog->templateInputWithTitle);
  view->SetTitle(slot.Title());
  view->SetNumber(*field, 0, NumberEditor::kNoLimit);
  view->numberEditor->onEditFinish = [slot, field](int32_t value) {
    // The old value is needed to tell a real change from an edit that was merely finished.
    const bool changed = std::exchange(*field, value) != value;
    slot.dialog->SetModified(true);
    // Compares addresses, not values, to recognise the level type itself among all number fields.
    // AppliesTo depends on it, so a new type calls for another set of fields.
    if (changed && slot.rules && field.get() == &slot.rules->levelType) slot.dialog->RebuildForm();
  };
  // For a number field this mark value is the editor's preferred width; zero or less keeps the
  // template's.
  if (slot.mark.DefaultFloatValue > 0) {
    view->numberEditor->GetComponent<LayoutElement>()->SetPreferredWidth(slot.mark.DefaultFloatValue);
  }
}

void CreateItemSelectorView(const Slot& slot, const Shared<int32_t>& field) {
  const View view = slot.Add(slot.dialog->templateItem);
  ShowElement(view, *field);
  // The id is stored before it is shown, so one that cannot be displayed is logged but still kept.
  PickOnPress(slot, view, false, [view, field](int32_t id) { ShowElement(view, *field = id); });
}

// A list of elements has a container to itself: a view for each entry, in order, and then the add button. An entry is
// an id, or an id and a number.

int32_t& ElementOf(int32_t& entry) { return entry; }
int32_t& ElementOf(IntArray& entry) { return At(entry, 0); }

View AddBeforeButton(View model, Container list) {
  const View view = ActiveCopy(model, list);
  // The copy lands behind the add button and is moved in front of it. With two entries and the
  // button, the copy makes four children, and index 4 - 2 = 2 puts it third and the button last.
  // The button must therefore already exist.
  view->GetTransform().SetSiblingIndex(list->ChildCount() - 2);
  return view;
}

template <class Entry>
void CreateEntryView(const Slot& slot, Container list, const Shared<std::vector<Entry>>& entries) {
  constexpr bool kHasNumber = std::same_as<Entry, IntArray>;
  const View view = AddBeforeButton(kHasNumber ? slot.dialog->templateInputWithItem : slot.dialog->templateItem, list);
  // The view's place among its siblings is the entry's index, looked up at each use. A captured
  // number would go stale: once entry 0 is deleted, the view of entry 1 stands at 0, just as its
  // entry does.
  const auto position = [view, entries] { return CheckIndex(view->GetTransform().GetSiblingIndex(), entries->size()); };
  const auto entry = [entries, position]() -> Entry& { return (*entries)[position()]; };

  PickOnPress(slot, view, true, [=](int32_t id) {
    if (id != LEItemSelectorPanel::kDelete) return ShowElement(view, ElementOf(entry()) = id);
    // The entry goes first, since position() still needs the view. The view is then destroyed
    // immediately, so that the later siblings move up in step with the entries.
    entries->erase(entries->begin() + position());
    DestroyImmediate(view->GetObject());
  });
  // The same goes for a pair that is too short: it can still be deleted.
  CatchAndLog([&] {
    ShowElement(view, ElementOf(entry()));
    if constexpr (kHasNumber) {
      // A pair without a number fails here, before the edit handler is attached, so that handler
      // is set only where there is a number to write.
      view->SetNumber(At(entry(), 1), 0, NumberEditor::kNoLimit);
      view->numberEditor->onEditFinish = [dialog = slot.dialog, entry](int32_t number) {
        At(entry(), 1) = number;
        dialog->SetModified(true);
      };
    }
  });
}

template <class Entry>
void CreateItemArrayView(const Slot& slot, const Shared<std::vector<Entry>>& entries) {
  const Container list = slot.Add(slot.dialog->templatePanelFlow)->GetTransform();
  // The add button is made before any entry, as AddBeforeButton relies on it.
  PickOnPress(slot, ActiveCopy(slot.dialog->templateAdd, list), false, [=](int32_t id) {
    if constexpr (std::same_as<Entry, IntArray>) {
      // A new pair starts with the chosen id and the mark's default number.
      entries->push_back({id, slot.mark.DefaultIntValue});
    } else {
      entries->push_back(id);
    }
    // Comes after the push, because the new view finds its entry by position and the entry must
    // exist by then.
    CreateEntryView(slot, list, entries);
  });
  // The index is not passed on: each new view takes the next place before the button, so the views
  // end up in the entries' order.
  for (size_t i = 0; i < entries->size(); ++i) CreateEntryView(slot, list, entries);
}

// Records that are shown in place, each in a row with a delete button.
template <class Record>
void CreateArrayView(const Slot& slot, const Shared<Records<Record>>& records) {
  const View title = slot.Add(slot.dialog->templateTitleWithAdd);
  title->SetTitle(slot.Title());
  const Container rows = ActiveCopy(slot.dialog->templatePanelVertical, slot.container)->GetTransform();
  rows->GetObject().SetName(std::string(slot.name) + "Rows");

  const auto add_row = [=](const Shared<Record>& record) {
    const View row = ActiveCopy(slot.dialog->templatePanelFlow, rows);
    // Captures its own copy of the shared pointer, so the handler stays valid when the vector
    // grows or shrinks.
    ActiveCopy(slot.dialog->templateDelete, row->GetTransform())->button->OnClick.Add([=] {
      // Removes by pointer identity, so another record with equal contents stays and no index has
      // to be kept up to date.
      std::erase(*records, record);
      DestroyImmediate(row->GetObject());
      slot.dialog->SetModified(true);
    });
    // The rules go along, so the level type filters the fields inside a row as well.
    CreateViewByObject(slot.dialog, record, row->GetTransform(), slot.rules);
  };
  for (const Shared<Record>& record : *records) add_row(record);
  title->button->OnClick.Add([=] {
    add_row(records->emplace_back(std::make_shared<Record>()));
    slot.dialog->SetModified(true);
  });
}

Task<> OpenNested(LEConfigMainPanel& dialog, LEConfigMainPanel::Record record, Shared<LevelConfig> rules) {
  const std::string answer = co_await LEConfigMainPanel::Show(std::move(record), std::move(rules), true);
  // The buttons are numbered by position, so a deletion calls for a fresh form. A save leaves them
  // as they are, and any other answer changes nothing here.
  if (answer == LEConfigMainPanel::kDelete) dialog.RebuildForm();
  if (answer == LEConfigMainPanel::kSave) dialog.SetModified(true);
}

// Records that have dialogs of their own, each behind a numbered button.
template <class Record>
void CreateNestedView(const Slot& slot, const Shared<Records<Record>>& records) {
  const Container list = slot.Add(slot.dialog->templatePanelFlow)->GetTransform();
  const auto add_button = [=](const Shared<Record>& record) {
    const View view = AddBeforeButton(slot.dialog->templateSpawnPoint, list);
    // The add button is not counted, so numbers start at 1: the third record makes four children
    // and is called "3".
    const std::string number = std::to_string(list->ChildCount() - 1);
    view->GetObject().SetName(number);
    view->SetTitle(number);
    view->button->OnClick.Add([=] { OpenNested(*slot.dialog, record, slot.rules); });
  };
  ActiveCopy(slot.dialog->templateAdd, list)->button->OnClick.Add([=] {
    add_button(records->emplace_back(std::make_shared<Record>()));
    slot.dialog->SetModified(true);
  });
  for (const Shared<Record>& record : *records) add_button(record);
}

// A field's C++ type narrows down its kinds of view, and its mark chooses among them.

void CreateView(const Slot& slot, const Shared<int32_t>& field) {
  // A mark of any other type gives the field no view.
  if (slot.mark.Type == LevelMetaAttributeType::NUMBER) CreateNumberView(slot, field);
  if (slot.mark.Type == LevelMetaAttributeType::ITEM_SELECTOR) CreateItemSelectorView(slot, field);
}

void CreateView(const Slot& slot, const Shared<std::vector<int32_t>>& field) {
  if (slot.mark.Type == LevelMetaAttributeType::ITEM_ARRAY) CreateItemArrayView(slot, field);
}

void CreateView(const Slot& slot, const Shared<PairList>& field) {
  if (slot.mark.Type == LevelMetaAttributeType::ITEM_NUM_ARRAY) CreateItemArrayView(slot, field);
}

void CreateView(const Slot& slot, const Shared<List<IntArray>>& field) {
  // A missing list is replaced with an empty one in the record itself, so that the add button has
  // something to append to.
  if (!*field) *field = MakeList<IntArray>();
  CreateView(slot, *field);
}

template <class Record>
void CreateView(const Slot& slot, const Shared<Records<Record>>& field) {
  using enum LevelMetaAttributeType;
  if (slot.mark.Type == ARRAY) CreateArrayView(slot, field);
  // Only record types that the dialog's Record can hold have nested dialogs; for the others this
  // branch must not be compiled, as OpenNested could not take them.
  if constexpr (std::constructible_from<LEConfigMainPanel::Record, Shared<Record>>) {
    if (slot.mark.Type == SPAWN || slot.mark.Type == ORDER_TARGETS) CreateNestedView(slot, field);
  }
}

template <class Record>
void CreateView(const Slot& slot, const Shared<Shared<Record>>& field) {
  // A null object gets no view and is not created.
  if (slot.mark.Type != LevelMetaAttributeType::OBJECT || !*field) return;
  CreateViewByObject(slot.dialog, *field, slot.Add(slot.dialog->templatePanelFlow)->GetTransform(), slot.rules);
}

template <class Record>
void CreateViewByObject(Dialog dialog, const Shared<Record>& record, Container container,
                        const Shared<LevelConfig>& rules) {
  VisitFields(std::type_identity<Record>(), [&](auto member, const char* name, const LevelMetaAttribute& mark) {
    // Without rules there is no level type to filter by, so a nested dialog shows every field that
    // has a view.
    if (rules && !AppliesTo(mark, rules->levelType)) return;
    const Slot slot{dialog, container, name, mark, rules};
    if (mark.WithTitle) ActiveCopy(dialog->templateTitle, container)->SetTitle(slot.Title());
    auto& field = Deref(record, "a record of the rules").*member.kPointer;
    // Points at the field but shares ownership of the record, so a handler holding only the field
    // keeps the whole record alive.
    CreateView(slot, Shared<std::remove_reference_t<decltype(field)>>(record, &field));
  });
}

}  // namespace

void CreateConfigForm(Dialog dialog, const LEConfigMainPanel::Record& record) {
  // Only a dialog that edits the LevelConfig itself has rules to pass on; for another kind of
  // record the pointer is null.
  const auto* rules = std::get_if<Shared<LevelConfig>>(&record);
  const Container form = dialog->panelMain->GetTransform();
  std::visit([&](const auto& held) { CreateViewByObject(dialog, held, form, rules ? *rules : nullptr); }, record);
}

}  // namespace Match3Editor
