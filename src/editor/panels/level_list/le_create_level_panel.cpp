/*
 * Asks for a level id in a small dialog and creates the level through CreateLevelCommand. Open
 * shows the panel and puts the cursor in the field, and OnCreate leads both the OK button and
 * submitting the text to the same check. The panel closes on success or cancel.
 */
#include "editor/panels/level_list/le_create_level_panel.h"

#include "editor/model/le_path_utility.h"
#include "editor/model/state/editing_commands.h"
#include "editor/remote/feedback.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

void LECreateLevelPanel::Open() {
  GetObject().SetActive(true);
  inputField->ActivateInputField();
}

void LECreateLevelPanel::OnCreate() {
  inputField->Submitted.Add(Guarded(this, [this](const std::string&) { OnOKBtnClicked(); }));
  okBtn->OnClick.Add(Bind<&LECreateLevelPanel::OnOKBtnClicked>(this));
  cancelBtn->OnClick.Add(Bind<&LECreateLevelPanel::OnCancelBtnClicked>(this));
}

// The checks run from empty to unparsable to already taken, and each returns early, so the command
// is sent only for a free id.
void LECreateLevelPanel::OnOKBtnClicked() {
  if (inputField->Text().empty()) return ReportError("plz input levelId");
  const std::optional<int32_t> id = TryParse<int32_t>(inputField->Text());
  if (!id) return ReportError("plz input a valid levelId");
  if (LEPathUtility::IsBinaryLevelFileExist(*id)) return ReportError(Format("Level {0} already exist", id));
  EditorBus::Notify<CreateLevelCommand>(*id);
  GetObject().SetActive(false);
}

void LECreateLevelPanel::OnCancelBtnClicked() {
  Log::Info("OnCancelBtnClicked()");
  GetObject().SetActive(false);
}

}  // namespace Match3Editor
