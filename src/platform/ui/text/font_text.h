// The plain text component. Its mesh has a fixed form, which a derived class may rely on to swap quads for its own.
#pragma once

#include <vector>

#include "platform/ui/text/text_graphic.h"

namespace Engine {

// Counted in the UTF-16 units of the text as it was written, and measured in the units of the rectangle.
struct GeneratedText {
  // None for U+0020; exactly one quad for every other unit, in order: top left, top right, bottom right, bottom left.
  // A unit with nothing to draw (a tag, a line feed, a second surrogate) has a quad without area on the baseline.
  std::vector<Vertex> Vertices;
  // One for each unit, and one for a terminator. That of the ellipsis is 0, since it stands for no unit.
  std::vector<float> Advances;
  float FirstLineHeight = 0;

  int32_t CharacterCount() const { return static_cast<int32_t>(Advances.size()); }
};

class FontText : public TextGraphic {
 public:
  GeneratedText Generate();

 protected:
  void OnPopulateMesh(MeshBuilder& mesh) override;
};

}  // namespace Engine
