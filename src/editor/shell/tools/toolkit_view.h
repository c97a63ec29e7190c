// The palette and the tool bar: every element that can be placed, in groups, and the buttons that act on the level.
#pragma once

#include <string>

#include "editor/shell/panel_interfaces.h"
#include "editor/shell/ui_node.h"
#include "editor/shell/widgets/grid_item.h"
#include "editor/shell/widgets/toolkit_group.h"
#include "platform/motion/tween/tween.h"

namespace Match3Editor {

class ToolkitView final : public UINode {
 public:
  // Builds the palette. Elements of one category share the entry of the first.
  void OnEditorInitialize();
  // Moves the frame to the control of an element, the eraser or the copy brush.
  void OnSelectedChanged(int32_t id);
  void OnItemPropertyChanged(const ItemPtr& property);
  // The spawn points that the palette paints select none of the spawns beyond these.
  void FitSpawnPoint(int32_t spawns);

  void SetCopied(bool copied) { copiedMarker->SetActive(copied); }
  void SetUndoButtonEnable(bool enable) { undoButton->SetInteractable(enable); }
  void SetRedoButtonEnable(bool enable) { redoButton->SetInteractable(enable); }
  void SetUseStepEnable(const UseStepData& data) { useStepToggle->SetIsOn(data.useStepOffset); }

  Engine::Task<> OnButtonClicked_Close();
  Engine::Task<> OnButtonClicked_Config();
  Engine::Task<> OnButtonClicked_Delete();
  Engine::Task<> OnButtonClicked_Import();

  // With the entry's own record, which stays the same from click to click.
  Engine::Event<Engine::Ref<Engine::SceneObject>, ItemPtr> ItemClick;

  Engine::Ref<GridItem> templateItem;
  Engine::Ref<ToolkitGroup> templateGroup;
  Engine::Ref<Engine::SceneObject> templateSeperator;
  Engine::Ref<Engine::Transform> itemContainer;
  Engine::Ref<Engine::SceneObject> modifiedMarker;
  Engine::Ref<Engine::SceneObject> copiedMarker;
  Engine::Ref<Engine::Button> eraseButton;
  Engine::Ref<Engine::Button> copyButton;
  Engine::Ref<Engine::Button> undoButton;
  Engine::Ref<Engine::Button> redoButton;
  Engine::Ref<Engine::RectTransform> selTransform;
  Engine::Ref<Engine::Toggle> useStepToggle;

 private:
  // Shows "modified" while leaving would ask.
  void LateUpdate() override;
  Engine::Ref<ToolkitGroup> GetOrNewGroup(const std::string& name);
  void AddEntry(int32_t id, const std::string& group);
  // Empty for what is no element, or has no entry of its own.
  Engine::Ref<GridItem> EntryOf(int32_t id) const;
  void StartSelectionFrame();

  Engine::OrderedMap<std::string, Engine::Ref<ToolkitGroup>> groups_;
  Engine::OrderedMap<int32_t, Engine::Ref<Engine::RectTransform>> brush_controls_;
  Engine::Tween frame_move_;
};

}  // namespace Match3Editor
