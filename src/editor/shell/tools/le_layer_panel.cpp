/*
 * Keeps one row for each layer name and refreshes them from the edit state every frame. A click
 * doesn't change that state here: it sends a command on the bus, and the next LateUpdate shows
 * whatever came of it.
 */
#include "editor/shell/tools/le_layer_panel.h"

#include <algorithm>

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "editor/shell/view_objects.h"

namespace Match3Editor {

using namespace Engine;

void LELayerPanel::AddRow(const std::string& layer) {
  const Ref<LELayerItem> row = rows_.emplace_back(ActiveCopy(templateLayer, layerContainer));
  row->GetObject().SetName(layer);
  row->layerName->SetText(layer);
  // Captures the layer's name by value, because the handler is called long after AddRow has
  // returned.
  row->toggleVisible->OnValueChanged.Add(
      [layer](bool on) { EditorBus::Notify<ToggleLayerCommand>(LayerSwitch(layer, on)); });
  row->toggleLock->OnValueChanged.Add(
      [layer](bool on) { EditorBus::Notify<LockLayerCommand>(LayerSwitch(layer, on)); });
}

void LELayerPanel::LateUpdate() {
  // The rows are made once, on the first update that finds none, and are later only shown or
  // hidden.
  if (rows_.empty()) {
    for (const std::string& layer : Tables::LayerNameList()) AddRow(layer);
  }
  const auto state = LevelDataProxy::Get();
  if (!state->LevelMeta()) return;
  for (const Ref<LELayerItem> row : rows_) {
    const std::string& layer = row->Name();
    const bool locked = state->LockedLayers().contains(layer), hidden = state->HiddenLayers().contains(layer);
    const auto has_layer = [&](const auto& page) { return page->layerDataRuntime.contains(layer); };
    SetShown(row, locked || hidden || std::ranges::any_of(state->LevelMeta()->pages, has_layer));
    // Set without notifying; otherwise each refresh could send the commands again.
    row->toggleLock->SetIsOnWithoutNotify(locked);
    row->toggleVisible->SetIsOnWithoutNotify(!hidden);
  }
}

void LELayerPanel::OnToggleAll(std::string_view type) {
  if (type != "visible" && type != "lock") return;
  const auto column = type == "lock" ? &LELayerItem::toggleLock : &LELayerItem::toggleVisible;
  // Takes only the rows that are shown now. With two of three on, all are set on; with all three
  // on, all are set off. SetIsOn does notify, so the changes go out as commands.
  const auto rows = ListedRows();
  const bool all_on = std::ranges::all_of(rows, [&](Ref<LELayerItem> row) { return ((*row).*column)->IsOn(); });
  for (const Ref<LELayerItem> row : rows) ((*row).*column)->SetIsOn(!all_on);
}

}  // namespace Match3Editor
