// The overlay that covers the editor while work is under way. Several pieces of work can hold it at once.
#pragma once

#include <cstdint>
#include <string_view>

#include "editor/shell/ui_node.h"

namespace Match3Editor {

// Clockwise, once a second.
void SpinForever(Engine::Ref<Engine::Transform> spinner);

class LEWaitingView final : public UINode {
 public:
  // Holds the overlay for as long as it lives, also across the waits of a task that fails or is dropped.
  class [[nodiscard]] Hold {
   public:
    Hold();
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
    ~Hold();

   private:
    Engine::Ref<LEWaitingView> view_;
  };

  // Takes a hold. The title is not displayed.
  static void Show(std::string_view title = {});
  // Gives one back; one too many does no harm.
  static void Hide();

  Engine::Ref<Engine::SceneObject> imageLoading;

 private:
  void Start() override;
  void Release();

  int32_t ref_count_ = 0;
};

}  // namespace Match3Editor
