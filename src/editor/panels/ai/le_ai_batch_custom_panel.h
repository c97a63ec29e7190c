// The window that sets the automated player's strength level by level. It edits the batch's own entries in place.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "editor/remote/ai/ai_records.h"
#include "editor/shell/ui_node.h"
#include "editor/shell/view_mediator.h"
#include "platform/base/ordered_map.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/controls/recycling_list.h"
#include "platform/ui/controls/toggle.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

class LEAIBatchCustomItem final : public Engine::Component {
 public:
  // Showing an entry does not change it.
  void SetData(std::shared_ptr<AiBatchRequest> entry, int32_t total_step);

  // A text that is no number is a toast. A number out of range is replaced with the nearest that is in.
  void OnUseCustomChanged(bool on) { Strength().customStrength = on; }
  // Typed as moves and stored as a fraction of the level's; 0 for a level without moves.
  void OnFirstProbChanged(const std::string& text);
  void OnSampleProbChanged(const std::string& text);
  void OnFinishProbChanged(const std::string& text);
  void OnLastStepProbChanged(const std::string& text);

  Engine::Ref<Engine::TextGraphic> textLvName, totalStepText;
  Engine::Ref<Engine::Toggle> toggleUseCustom;
  Engine::Ref<Engine::InputField> inputFirstProb, inputSampleProb, inputFinishProb, inputLastStepProb;

 private:
  AiRequestInfoCustomParams& Strength() const { return Engine::Deref(entry_, "the row's level").customParams; }

  std::shared_ptr<AiBatchRequest> entry_;
  int32_t total_step_ = 0;
};

class LEAIBatchCustomPanel final : public UINode {
 public:
  void ShowPanel(AiBatchList entries);

  Engine::Ref<Engine::RecyclingList> listView;

 private:
  Engine::Ref<Engine::CellView> ProvideItem(Engine::RecyclingList& list, int32_t index);
  int32_t GetTotalStep(std::string_view level_name);

  AiBatchList entries_;
  Engine::OrderedMap<int32_t, int32_t> step_map_;
};

class LEAIBatchCustomPanelMediator final : public ViewMediator<LEAIBatchCustomPanel> {
 public:
  using ViewMediator::ViewMediator;

  std::vector<std::string_view> NotificationInterests() const override {
    return {Notifications::AiRobotBatchCustomUIShow};
  }
  void HandleNotification(const Notification& note) override { view_->ShowPanel(note.Body<AiBatchList>()); }
};

}  // namespace Match3Editor
