// The controls for a job's play parameters, which the window for one level and that for a batch share.
#pragma once

#include <memory>

#include "editor/remote/ai/ai_records.h"
#include "platform/ui/controls/dropdown.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/controls/toggle.h"

namespace Match3Editor {

class AiRequestForm final : public Engine::Component {
 public:
  // Shows the record, and writes every change into it. A text that is no whole number changes nothing.
  void Edit(std::shared_ptr<AiRequestInfo> request);

  Engine::Ref<Engine::Toggle> toggleSuperBall, toggleFront1, toggleFront2, toggleFront3;
  Engine::Ref<Engine::InputField> inputWinStreak, totalTaskCount;
  Engine::Ref<Engine::Dropdown> dropdownModelLevel;

 private:
  void OnCreate() override;
  void Store();

  std::shared_ptr<AiRequestInfo> request_ = std::make_shared<AiRequestInfo>();
};

}  // namespace Match3Editor
