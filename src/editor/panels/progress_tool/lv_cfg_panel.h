// The step-progress tool's command bar. It starts and ends the tool, and decides whose curves win in a pull.
#pragma once

#include <string>

#include "platform/scene/task.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/controls/toggle.h"

namespace Match3Editor {

// Reads the file whose path is typed in (see curve_csv.h), whole or not at all, and answers with
// CfgConst::CsvImportCompleted or CsvImportFailed.
class LvCfgImportPanel final : public Engine::Component {
 public:
  Engine::Ref<Engine::InputField> inputPath;
  Engine::Ref<Engine::Toggle> toggleClean;
  Engine::Ref<Engine::Button> btnCancel;
  Engine::Ref<Engine::Button> btnOK;
  std::string filePath;  // Follows the field.
  bool clean = false;    // Follows the toggle: the file's curves replace all that their levels have.

 private:
  void OnCreate() override;
  void OnOk();
  void Import() const;
};

class LvCfgPanel final : public Engine::Component {
 public:
  Engine::Ref<Engine::Button> btnImport;
  Engine::Ref<Engine::Button> btnPull;
  Engine::Ref<Engine::Button> btnPush;
  Engine::Ref<Engine::Button> btnPullAll;
  Engine::Ref<Engine::Button> btnPushAll;
  Engine::Ref<Engine::SceneObject> importPanel;

 private:
  void OnCreate() override;
  void Start() override;
  void OnDestroy() override;
  void SetButtonState(bool enabled);
  void OnClickLvCfgListItem(const std::string& lv);

  // These take their level as a parameter: the selection can move while a request is under way.
  Engine::Task<> Pull(std::string lv);
  Engine::Task<> Push(std::string lv);
  Engine::Task<> PullAll();
  Engine::Task<> PushAll();

  std::string selectedLevelId;
};

}  // namespace Match3Editor
