// The managers' report buttons. Each is known by its object's name; see level_reports.h for the reports.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "platform/scene/task.h"
#include "platform/ui/controls/input_field.h"
#include "ui/buttons/button_group.h"

namespace Match3Editor {

class LEManageTools final : public Engine::Component {
 public:
  // A text that is no number leaves the last one, which shows again once typing ends.
  void OnInputFieldChanged(const std::string& value);
  // Asks for a version of the level that the list has selected, and makes it the local copy.
  Engine::Task<> PullVersion();

  Engine::Ref<LumoKit::UI::ButtonGroup> buttonGroup;
  Engine::Ref<Engine::InputField> itemField;

 private:
  void OnCreate() override;
  void OnButtonClicked(Engine::Ref<Engine::SceneObject> sender, Engine::Ref<LumoKit::UI::ComponentIdentity>);

  std::optional<int32_t> item_id_;
};

}  // namespace Match3Editor
