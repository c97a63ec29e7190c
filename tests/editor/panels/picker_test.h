// The editor, for tests that fill in its forms and answer its element picker.
#pragma once

#include "editor/model/tables/tables.h"
#include "platform/base/format.h"
#include "tests/support/editor/editor_test.h"

namespace Testing {

class PickerTest : public EditorTest {
 protected:
  void Enter(std::string_view field, const std::string& text) {
    Type(field, text);
    Hit(Engine::KeyCode::Return);
  }

  static bool Offers(int32_t id) { return IsShown("LEItemSelectorPanel/Elements/" + NameOf(id)); }
  // Presses one of the picker's buttons.
  void Pick(std::string_view button) {
    Settle();
    Click(Engine::Format("LEItemSelectorPanel/Buttons/{0}", button));
  }
  void Pick(int32_t id) {
    Settle();
    const std::string view = "LEItemSelectorPanel/Elements/" + NameOf(id);
    Wheel("LEItemSelectorPanel/Elements", RectOf(view).y > RectOf("LEItemSelectorPanel/Content").Center().y ? 20 : -20);
    Click(view);
  }

 private:
  static std::string NameOf(int32_t id) {
    const auto row = Match3Editor::Tables::GetItem(id);
    return row ? row->Name : std::to_string(id);
  }
};

}  // namespace Testing
