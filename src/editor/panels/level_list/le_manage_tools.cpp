/*
 * Runs the managers' report buttons and the pull of a chosen level version. One handler serves the
 * whole button group and tells the buttons apart by their object's name. The reports share the
 * item id typed last, while PullVersion works on the level selected in the level list window.
 */
#include "editor/panels/level_list/le_manage_tools.h"

#include "editor/model/state/level_data_proxy.h"
#include "editor/panels/level_list/le_level_list_panel.h"
#include "editor/remote/feedback.h"
#include "editor/remote/levels/level_reports.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/services.h"
#include "platform/base/format.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Pairs a button object's name with its report. The names must match the scene exactly, since a
// button that is not found here does nothing.
constexpr std::pair<std::string_view, LevelReport> kReportButtons[] = {
    {"LogElements", LevelReport::LogElements},           {"LogAll", LevelReport::LogAll},
    {"LogLevelNo2", LevelReport::LogLevelNo2},           {"LogLevelHasLight", LevelReport::LogLevelHasLight},
    {"LogTarget101", LevelReport::LogLevelHasTarget101}, {"LogLevelHasColorPot", LevelReport::LogLevelHasColorPot2},
    {"LogSpawn", LevelReport::LogLevelSpawnHasItemid},   {"LogBoard", LevelReport::LogLevelBoardHasItemid},
    {"LogLevel", LevelReport::LogLevelHasItemid},
};

}  // namespace

void LEManageTools::OnCreate() {
  Deref(buttonGroup->onClick).Add(Bind<&LEManageTools::OnButtonClicked>(this));
  // Writes the last valid number back: after 12, typing "12x" leaves 12 in the field.
  itemField->OnEndEdit.Add(Guarded(this, [this](const std::string&) { itemField->SetText(ToText(item_id_)); }));
}

void LEManageTools::OnButtonClicked(Ref<SceneObject> sender, Ref<LumoKit::UI::ComponentIdentity>) {
  // Kept out of the table because it starts a task on the selected level instead of writing a
  // report.
  if (sender->Name() == "PullVersion") PullVersion();
  for (const auto& [name, report] : kReportButtons) {
    if (sender->Name() == name) WriteLevelReport(report, item_id_);
  }
}

void LEManageTools::OnInputFieldChanged(const std::string& value) {
  if (const auto id = TryParse<int32_t>(value)) item_id_ = id;
}

Task<> LEManageTools::PullVersion() {
  const auto list = Services::FindView<LELevelListPanel>();
  if (list->NoSelect()) co_return;
  // Held across the dialogs, so that a new selection cannot redirect the pull.
  const int32_t id = list->SelectedLevelId();
  const int32_t local = LevelDataProxy::Get()->GetLevelLocalVersion(id).version;
  const auto answer = co_await LEInputView::Popup(Format("Input level({0}) version:", id), ToText(local));
  if (!answer) co_return;
  const std::optional<int32_t> version = TryParse<int32_t>(*answer);
  if (!version) co_return ReportError("Invalid version number.");
  // Asked only after the number has proved valid, and before the fetch that replaces the local
  // copy.
  if (!co_await LELevelListPanel::MayDiscardChanges(id)) co_return;
  if (!co_await WhileWaiting(ETServer::GetLevelSync(id, *version))) Services::ShowToast("Not found");
  list->UpdateListView();
}

}  // namespace Match3Editor
