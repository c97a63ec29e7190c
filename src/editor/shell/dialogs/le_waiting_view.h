// The overlay that covers the editor while work is under way. Several pieces of work can hold it at once.
#pragma once

#include <cstdint>
#include <string_view>

#include "editor/shell/ui_node.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

// Clockwise, once a second.
void SpinForever(Engine::Ref<Engine::Transform> spinner);

class LEWaitingView final : public UINode {
 public:
  // Takes a hold. The title is not displayed.
  static void Show(std::string_view title = {});
  // Gives one back; one too many does no harm.
  static void Hide();
  // Below the spinner, until the overlay next goes.
  static void SetText(std::string_view text);

  Engine::Ref<Engine::SceneObject> imageLoading;
  Engine::Ref<Engine::TextGraphic> textContent;

 private:
  void Start() override;

  int32_t ref_count_ = 0;
};

}  // namespace Match3Editor
