// Draws an input field's caret and selection over its text. It exists while the field has the focus.
#pragma once

#include <vector>

#include "platform/ui/text/text_graphic.h"

namespace Engine {

class TextCaret : public MaskableGraphic {
 public:
  // On a new child of `label`, whose space it shares.
  static Ref<TextCaret> CreateOn(TextGraphic& label);
  static Rect CaretRect(TextGraphic& label, int32_t position);

  // Rebuilds only when the picture changes.
  void Show(std::vector<Rect> rects, Engine::Color color);
  // One rectangle for each run of neighbouring characters.
  static std::vector<Rect> RectsOf(const TextLayout& layout, int32_t first, int32_t end);

 protected:
  void OnPopulateMesh(MeshBuilder& mesh) override;

 private:
  std::vector<Rect> rects_;
};

}  // namespace Engine
