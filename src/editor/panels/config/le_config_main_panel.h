// The dialog for a level's rules and, nested in that, for one spawn or for the orders of one page. Each dialog is a
// copy of the scene's one. It edits a deep copy of its record and writes that back on Save, so nothing reaches the
// level before the outermost dialog is saved.
#pragma once

#include <memory>
#include <string>
#include <variant>

#include "editor/panels/config/le_config_detail_panel.h"
#include "editor/shell/panel_interfaces.h"
#include "editor/shell/widgets/button_with_dropdown.h"
#include "editor/shell/widgets/detail_edit.h"

namespace Match3Editor {

class LEConfigMainPanel final : public UINode, public ConfigEditor {
 public:
  using Record =
      std::variant<std::shared_ptr<LevelConfig>, std::shared_ptr<SpawnConfig>, std::shared_ptr<PageOrderTargets>>;

  static constexpr std::string_view kSave = "SAVE";
  // The record has been removed from its list in the rules.
  static constexpr std::string_view kDelete = "DELETE";
  static constexpr std::string_view kClose = "CLOSE";

  using UINode::Show;
  // `config` is the rules that `obj` belongs to. With `dont_close_detail` the spawn items stay open afterwards.
  static Engine::Task<std::string> Show(Record obj, std::shared_ptr<LevelConfig> config, bool dont_close_detail);
  Engine::Task<std::string> EditConfig(std::shared_ptr<LevelConfig> config) override {
    return Show(config, config, false);
  }
  bool HasEdits() const override;

  void OnSaveBtnClicked();
  Engine::Task<> OnCloseBtnClicked();
  void SetModified(bool is_modified) { modified->SetActive(is_modified); }
  void RebuildForm();

  Engine::Ref<Engine::SceneObject> mainPanel;  // Slides in and out.
  Engine::Ref<Engine::SceneObject> panelMain;  // Holds the form.
  Engine::Ref<Engine::SceneObject> buttonContainer;
  Engine::Ref<DetailEdit> templatePanelVertical;
  Engine::Ref<DetailEdit> templatePanelFlow;
  Engine::Ref<DetailEdit> templateInputWithTitle;
  Engine::Ref<DetailEdit> templateInputWithItem;
  Engine::Ref<DetailEdit> templateTitle;
  Engine::Ref<DetailEdit> templateTitleWithAdd;
  Engine::Ref<DetailEdit> templateAdd;
  Engine::Ref<DetailEdit> templateDelete;
  Engine::Ref<DetailEdit> templateItem;
  Engine::Ref<DetailEdit> templateSpawnPoint;
  Engine::Ref<ButtonWithDropdown> templateButtonWithDropdown;
  Engine::Ref<Engine::Button> templateButton;
  Engine::Ref<Engine::SceneObject> modified;
  Engine::Ref<Engine::TextGraphic> textTitle;
  Engine::Ref<LEConfigDetailPanel> DetailPanel;

 private:
  void LoadObject(Record obj, std::shared_ptr<LevelConfig> config);
  void CreateMenuButton(const std::shared_ptr<LevelConfig>& config);
  void CreateMenuButton(const std::shared_ptr<SpawnConfig>& spawn);
  void CreateMenuButton(const std::shared_ptr<PageOrderTargets>& orders);
  void CreateDeleteButton(const Engine::Action<>& remove);
  void CreateTargetView(int32_t page_index);
  void CopySpawnFrom(const std::string& key);

  void OnDeleteBtnClicked();
  void ShowOpenAnimation();
  void ShowCloseAnimation();

  bool dont_close_detail = false;
  Record originalConfigObject;
  Record copiedConfigObject;
  std::shared_ptr<LevelConfig> levelConfig;
  Engine::CompletionSource<std::string> tcs;
};

}  // namespace Match3Editor
