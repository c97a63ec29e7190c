// The debug console: a trigger in the screen's top right corner, which opens a panel of options after three quick
// clicks. Containers may be added before it is started, and stay through a destroyed panel. Its windows are the
// templates "console/*", all below the one persistent object that has this component. Main thread only.
#pragma once

#include "platform/scene/component.h"
#include "platform/vendor/console/debug_option.h"

namespace Engine {

class DebugConsole : public Component {
 public:
  // Puts the trigger on the screen, unless it is there.
  static void Init();
  // Empty before Init.
  static Ref<DebugConsole> Instance();

  static bool IsPanelVisible();
  // Does nothing before Init.
  static void ShowPanel();
  static void HidePanel();
  // It is made again when it is next shown.
  static void DestroyPanel();

  // Whether one click on the trigger is enough. Kept in the key-value store.
  static bool SingleClickTrigger();
  static void SetSingleClickTrigger(bool single);

  static void AddOptionContainer(std::shared_ptr<OptionContainer> container);
  static void RemoveOptionContainer(const std::shared_ptr<OptionContainer>& container);
  // Of all containers, by category, then sort priority, then the order in which they were added.
  static std::vector<OptionContainer::Option> Options();
  // Changes whenever Options may have.
  static uint32_t OptionsRevision();
};

}  // namespace Engine
