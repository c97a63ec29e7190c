/*
 * Fills the titles and pictures of form entries; a preset row also builds a clickable grid item
 * for each target list it is given.
 */
#include "editor/shell/widgets/detail_edit.h"

#include "editor/model/state/level_data_proxy.h"
#include "editor/shell/services.h"
#include "editor/shell/view_objects.h"
#include "editor/shell/widgets/grid_item.h"

namespace Match3Editor {

using namespace Engine;

void DetailEdit::SetTitle(const std::string& title) {
  if (textTitle) textTitle->SetText(title);
  if (richTitle) richTitle->SetText(title);
}

void DetailEdit::SetItem(int32_t id) {
  const bool is_reference = LEGlobal::IsSpawnItemId(id);
  if (richTitle) SetShown(richTitle, is_reference);
  if (is_reference) {
    SetTitle(std::to_string(id));
    // From here on the picture and the tint go by the resolved element, not by the reference.
    id = LevelDataProxy::Get()->RequireLevel()->ResolveElementId(id);
  }
  ItemImage->SetSprite(Services::LoadElementSprite(id));
  ItemImage->SetColor(IsGroupBItemId(id) ? Color::Green() : Color::White());
}

void DetailEdit_Preset::CreatePreset(const ItemPtr& item, const std::vector<int32_t>& targets) {
  const Ref<GridItem> view = Services::NewElement(container, Deref(item, "the element"))->GetComponent<GridItem>();
  view->Reset();
  view->SetProperty(item);
  // Comes after SetProperty, because it replaces the icons that the record's own targets made.
  view->SetSubItems(targets);
  // The listener holds its own copy of the targets, as the parameter is only a reference.
  view->UseButton(Guarded(this, [this, targets] { onClick.Invoke(targets); }));
}

void DetailEdit_Preset::Cleanup() {
  onClick.Clear();
  DestroyChildren(*container);
}

}  // namespace Match3Editor
