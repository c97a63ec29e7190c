// One centred line of text over the whole screen, above every other canvas, that swallows all pointer input. It covers
// a soft restart, and tells of a failed start.
#pragma once

#include <string>

#include "platform/base/color.h"
#include "platform/base/delegate.h"
#include "platform/base/vector.h"

namespace Engine {
class FontText;
class SceneObject;
}  // namespace Engine

namespace Match3 {

class SoftRestartLoadingView {
 public:
  static constexpr int32_t SortingOrder = 32767;
  static constexpr Engine::Vector2 ReferenceResolution{1302, 2314};
  static constexpr Engine::Color TransparentInputBlockerColor{0, 0, 0, 0};
  static constexpr Engine::Color FallbackBackgroundColor{0, 0, 0, 0.86f};

  // The overlay lets the launch picture show through when there is one, and darkens the screen otherwise.
  explicit SoftRestartLoadingView(Engine::Delegate<bool()> has_launch_picture = {})
      : has_launch_picture_(std::move(has_launch_picture)) {}

  // Builds the overlay unless it is there.
  void Show(const std::string& message);
  void ShowFailure(const std::string& message) { Show(message); }
  void Hide();

 private:
  void Create();
  void CreateBackground();
  void CreateMessage();

  Engine::Delegate<bool()> has_launch_picture_;
  Engine::Ref<Engine::SceneObject> _root;
  Engine::Ref<Engine::FontText> _message;
};

}  // namespace Match3
