/*
 * Lays text out into a mesh of glyph quads and draws it as a renderer. While the component is
 * enabled, Rebuild hears each LaidOut notice, but works only if a setter has cleared built_for_ or
 * the glyph atlas has a new generation. Draw then submits the stored mesh with the atlas texture.
 */
#include "platform/ui/text/text_mesh.h"

#include "platform/render/fonts/glyph_atlas.h"
#include "platform/ui/canvas_updates.h"

namespace Engine {
namespace {

// At the initial font size of 32 and character size 1, the nominal line height is 3.2 units.
constexpr float kUnitsPerPixel = 0.1f;

}  // namespace

void AddGlyphs(MeshBuilder& mesh, const TextLayout& layout, Color color) {
  for (size_t i = 0; i < layout.Characters().size(); ++i) {
    // The same index picks the character and its style, so the two must match one for one.
    const GlyphQuad quad = GlyphAtlas::Shared().Place(layout.Characters()[i], 1);
    if (!quad.IsEmpty()) mesh.AddQuad(quad.corners, quad.uv, layout.Text().StyleAt(i).ColorFor(Color32::From(color)));
  }
}

void TextMesh::Rebuild() {
  const uint32_t generation = GlyphAtlas::Shared().Generation();
  // An empty built_for_ equals no generation, so a setter's reset forces the work. The generation
  // is taken before glyphs are placed; should placing them change it, the next notice rebuilds
  // again.
  if (std::exchange(built_for_, generation) == generation) return;
  TextLayout layout(rich_ ? StyledText::Parse(text_) : StyledText::Plain(text_), font_, style_,
                    TextDirection::FromFirstLetter);
  layout.Arrange(format_, {});
  mesh_.Clear();
  AddGlyphs(mesh_, layout, color_);
  // Starting from a vertex, not from zero, keeps the origin out of the bounds of text that lies
  // away from it.
  bounds_ = mesh_.VertexCount() > 0 ? Engine::Bounds{mesh_.At(0).position} : Engine::Bounds{};
  for (const Vertex& vertex : mesh_.Vertices()) bounds_.Encapsulate(vertex.position);
}

Matrix4 TextMesh::ToWorld() const {
  // Character size enters here alone, which is why its setter needs no rebuild.
  return Renderer::ToWorld() * Matrix4::Scale(Vector3::One() * character_size_ * kUnitsPerPixel);
}

void TextMesh::Draw(const View&, DrawList& list) {
  if (mesh_.VertexCount() == 0) return;
  list.Add(PaintFor(0, GlyphAtlas::Shared().Texture().get()), mesh_.Vertices(), mesh_.Triangles(), ToWorld());
}

void TextMesh::OnEnable() {
  Renderer::OnEnable();
  CanvasUpdates::Shared().LaidOut.Add(Bind<&TextMesh::Rebuild>(this));
}

void TextMesh::OnDisable() {
  CanvasUpdates::Shared().LaidOut.Remove(Bind<&TextMesh::Rebuild>(this));
  Renderer::OnDisable();
}

}  // namespace Engine
