/*
 * Walks the written text and the laid-out characters side by side and gives every UTF-16 unit an
 * advance and, except for spaces, a quad. What was not laid out or is not shown gets a blank
 * placeholder at the last pen position, so the quads can be matched to the text by counting. The
 * mesh is these quads, with the underlines and strikethroughs after them so that they don't upset
 * the count.
 */
#include "platform/ui/text/font_text.h"

#include "platform/base/text.h"

namespace Engine {
namespace {

void AppendQuad(std::vector<Vertex>& vertices, const GlyphQuad& quad, Color32 color) {
  const auto& [at, uv] = quad;
  vertices.insert(vertices.end(),
                  {FlatVertex({at.x, at.w}, {uv.x, uv.w}, color), FlatVertex({at.z, at.w}, {uv.z, uv.w}, color),
                   FlatVertex({at.z, at.y}, {uv.z, uv.y}, color), FlatVertex({at.x, at.y}, {uv.x, uv.y}, color)});
}

}  // namespace

GeneratedText FontText::Generate() {
  const TextLayout& layout = Layout();
  const float scale = PixelsPerUnit();
  const Color32 color = Color32::From(Color());
  // Needs at least one line in the layout, for an empty text too.
  const TextLine& first_line = layout.Lines().front();
  GeneratedText generated{.FirstLineHeight = first_line.ascent + first_line.descent};

  PlacedCharacter blank{.pen = {first_line.left, first_line.baseline}};
  size_t next = 0;
  int32_t source = 0;
  // The qualified call passes over any override of Text(), so these are the codes of the very
  // string that the layout was shaped from.
  for (char32_t code : Text::Decode(TextGraphic::Text())) {
    // `source` counts written codes and `next` laid-out characters. If `<b>A` is read as rich
    // text, codes 0 to 2 find no match, since the first laid-out character has source 3.
    const bool laid_out = next < layout.Characters().size() && layout.Text().characters[next].source == source;
    const bool shown = laid_out && layout.Characters()[next].shown;
    const PlacedCharacter& character = shown ? layout.Characters()[next] : blank;
    const Color32 own = shown ? layout.Text().StyleAt(next).ColorFor(color) : color;
    blank.pen = character.pen;
    generated.Advances.push_back(character.is_ellipsis ? 0 : character.advance);
    if (code != ' ') AppendQuad(generated.Vertices, GlyphAtlas::Shared().Place(character, scale), own);
    // Such a code takes two UTF-16 units: U+1F600 adds two advances and two quads, the second of
    // them blank.
    if (code > 0xFFFF) {
      generated.Advances.push_back(0);
      AppendQuad(generated.Vertices, GlyphAtlas::Shared().Place(blank, scale), own);
    }
    next += laid_out;
    ++source;
  }
  generated.Advances.push_back(0);
  return generated;
}

void FontText::OnPopulateMesh(MeshBuilder& mesh) {
  const GeneratedText generated = Generate();
  const std::span<const Vertex> vertices = generated.Vertices;
  for (size_t first = 0; first < vertices.size(); first += 4) mesh.AddQuad(vertices.subspan(first).first<4>());
  AddLines(mesh);
}

}  // namespace Engine
