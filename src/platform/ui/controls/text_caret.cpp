/*
 * Works out caret and selection rectangles from a label's text layout and draws them. CaretRect
 * and RectsOf only compute; Show stores the rectangles and marks the mesh for rebuilding when they
 * differ. OnPopulateMesh then adds one quad for each, in the graphic's current colour.
 */
#include "platform/ui/controls/text_caret.h"

#include <algorithm>
#include <cmath>

namespace Engine {

Ref<TextCaret> TextCaret::CreateOn(TextGraphic& label) {
  RectTransform& box = RectTransform::Create("Caret", label.Box());
  // Sharing the label's pivot and stretching over its box gives both the same origin, so layout
  // coordinates need no conversion.
  box.SetPivot(label.Box().Pivot());
  box.Stretch();
  const Ref<TextCaret> caret = box.GetObject().AddComponent<TextCaret>();
  caret->SetRaycastTarget(false);
  caret->Renderer().SnapToPixels = true;
  return caret;
}

Rect TextCaret::CaretRect(TextGraphic& label, int32_t position) {
  const TextLayout& layout = label.Layout();
  const TextLine& line = layout.Lines()[layout.LineOfCaret(position)];
  // Snaps to whole pixels, at least one wide: at a scale of 1.5, an x of 10.4 becomes 16 / 1.5,
  // about 10.67, and the width 2 / 1.5.
  const float scale = label.PixelsPerUnit();
  return {std::round(layout.CaretPosition(position).x * scale) / scale, line.baseline - line.descent,
          Mathf::Max(std::round(scale), 1) / scale, line.ascent + line.descent};
}

std::vector<Rect> TextCaret::RectsOf(const TextLayout& layout, int32_t first, int32_t end) {
  std::vector<Rect> rects;
  for (int32_t i = first; i < std::min(end, static_cast<int32_t>(layout.Characters().size())); ++i) {
    const Rect next = layout.BoundsOf(i);
    // Joins characters only on an equal y and touching edges, so a new line or a gap starts
    // another rectangle.
    if (!rects.empty() && rects.back().y == next.y && std::abs(rects.back().XMax() - next.x) < 0.01f) {
      rects.back().width += next.width;
    } else {
      rects.push_back(next);
    }
  }
  return rects;
}

void TextCaret::Show(std::vector<Rect> rects, Engine::Color color) {
  SetColor(color);
  if (Change(rects_, rects)) SetVerticesDirty();
}

void TextCaret::OnPopulateMesh(MeshBuilder& mesh) {
  for (Rect rect : rects_) mesh.AddQuad(EdgesOf(rect), {0, 0, 1, 1}, Color32::From(Color()));
}

}  // namespace Engine
