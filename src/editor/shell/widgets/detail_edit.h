// A row or an entry of the editor's forms: any of a title, an element's picture, a number and a button.
#pragma once

#include <string>
#include <vector>

#include "editor/model/level/item_property.h"
#include "editor/shell/widgets/number_editor.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

class DetailEdit : public Engine::Component {
 public:
  void SetTitle(const std::string& title);
  void SetNumber(int32_t num, int32_t min, int32_t max, NumberEditor::Scale scale = {}) {
    numberEditor->SetNumber(num, min, max, std::move(scale));
  }
  // A reference to a spawn item shows that item's element, with the reference as the title.
  void SetItem(int32_t id);
  void ShowMask() { mask->SetActive(true); }

  Engine::Ref<Engine::TextGraphic> textTitle;
  Engine::Ref<Engine::TextGraphic> richTitle;
  Engine::Ref<Engine::Image> ItemImage;
  Engine::Ref<NumberEditor> numberEditor;
  Engine::Ref<Engine::Button> button;
  // The field of an ItemProperty that the row edits, if any.
  std::string Tag;
  Engine::Ref<Engine::SceneObject> mask;
};

// A row of buttons, each showing an element with a ready-made list of targets.
class DetailEdit_Preset final : public DetailEdit {
 public:
  void CreatePreset(const ItemPtr& item, const std::vector<int32_t>& targets);
  // Removes the buttons and the listeners.
  void Cleanup();

  Engine::Ref<Engine::Transform> container;
  Engine::Event<std::vector<int32_t>> onClick;
};

}  // namespace Match3Editor
