/*
 * Keeps a record of glyph and sprite quads apart from the meshes that are drawn. A rebuild fills
 * the record from the layout, lets handlers change it, then copies it to the renderer's layers,
 * where the underlay and the mesh effects are added to the copy alone. Callers may change the
 * record later and upload it again; from then until the next rebuild, a new drawing scale no
 * longer makes the text rebuild itself. Links are looked up in the layout, not in the record.
 */
#include "platform/ui/text/rich_text.h"

#include <cmath>

#include "platform/base/numbers.h"
#include "platform/scene/world.h"
#include "platform/ui/screen_projection.h"

namespace Engine {
namespace {

constexpr int32_t kGlyphMesh = 0;
constexpr int32_t kSpriteMesh = 1;
constexpr int32_t kOutlineCopies = 8;

struct RichTextEvents {
  Event<Ref<RichText>> text_changed;
};

void AppendMesh(MeshBuilder& target, const MeshBuilder& source) {
  for (size_t first = 0; first + 4 <= source.Vertices().size(); first += 4) {
    target.AddQuad(source.Vertices().subspan(first).first<4>());
  }
}

}  // namespace

Event<Ref<RichText>>& RichText::TextChanged() { return World::Get<RichTextEvents>().text_changed; }

void RichText::SetUnderlayOffset(Vector2 offset) {
  if (Change(underlay_offset_, offset)) SetVerticesDirty();
}

void RichText::SetUnderlayDilate(float dilate) {
  if (Change(underlay_dilate_, dilate)) SetVerticesDirty();
}

void RichText::ForceMeshUpdate(bool ignore_active_state, bool force_reparse) {
  if (!ignore_active_state && !IsActive()) return;
  // Drops the shaped layout, so the tags are parsed and the sprites looked up again. Without it
  // only the mesh is made anew.
  if (force_reparse) SetShapingDirty();
  SetVerticesDirty();
  Rebuild();
}

InlineSprite RichText::FindSprite(std::string_view key, bool by_name) const {
  if (!sprites_) return {};
  const std::vector<SpriteCharacter>& all = sprites_->Characters();
  // A key that is no number becomes one past the end and finds nothing. With three sprites, "2" is
  // the last, while "3" and "x" both give none.
  const size_t index = TryParse<uint32_t>(key).value_or(all.size());
  const SpriteCharacter* found = by_name ? sprites_->FindByName(key) : index < all.size() ? &all[index] : nullptr;
  if (!found) return {};
  // Both searches return a pointer into the same vector, so the distance from its start is the
  // index. The ratio can't divide by zero, since the sheet refuses empty areas.
  return {static_cast<int32_t>(found - all.data()),
          static_cast<float>(found->Glyph.Area.width) / found->Glyph.Area.height};
}

// A sprite is one em high.
GlyphQuad RichText::SpriteQuad(const PlacedCharacter& character, int32_t index) const {
  const SpriteGlyph& glyph = sprites_->Characters()[index].Glyph;
  // The part of the sprite below the baseline: a height of 20 and a bearing of 15 give 1 - 0.75 =
  // 0.25, so at size 40 the bottom lies 10 units under the pen.
  const float descent = glyph.Height > 0 ? 1 - glyph.BearingY / glyph.Height : 0;
  const float width = sprites_->Texture()->Width();
  const float height = sprites_->Texture()->Height();
  return {EdgesOf({character.pen.x, character.pen.y - descent * character.size, character.advance, character.size}),
          EdgesOf({glyph.Area.x / width, glyph.Area.y / height, glyph.Area.width / width, glyph.Area.height / height})};
}

void RichText::FillInfo() {
  const TextLayout& layout = Layout();
  const StyledText& text = layout.Text();
  const float scale = PixelsPerUnit();
  info_ = {.Meshes = std::vector<MeshBuilder>(1), .Links = text.links, .FontSize = layout.UsedSize()};
  for (size_t i = 0; i < text.codes.size(); ++i) {
    const PlacedCharacter& character = layout.Characters()[i];
    // Characters that draw nothing get an entry too, which keeps the indexes equal to those of the
    // layout and the links.
    CharacterInfo& entry = info_.Characters.emplace_back(text.codes[i], false, character.source.font);
    entry.LineNumber = character.line;
    GlyphQuad quad = GlyphAtlas::Shared().Place(character, scale);
    Color32 color = text.StyleAt(i).ColorFor(Color32::From(Color()));
    // A sprite at the end of a cut line has become the ellipsis, and has a glyph.
    if (const int32_t sprite = text.characters[i].sprite.index; sprite >= 0 && character.shown && quad.IsEmpty()) {
      quad = SpriteQuad(character, sprite);
      // Keeps the picture's own colours but takes the text's alpha, so sprites fade with the text.
      color = {255, 255, 255, color.a};
      entry.Font = nullptr;
      entry.MaterialIndex = kSpriteMesh;
      // Has to come before the reference to a mesh is taken below, because growing the vector may
      // move its elements.
      info_.Meshes.resize(kSpriteMesh + 1);
    }
    if (quad.IsEmpty()) continue;
    MeshBuilder& mesh = info_.Meshes[entry.MaterialIndex];
    entry.IsVisible = true;
    entry.VertexIndex = mesh.VertexCount();
    mesh.AddQuad(quad.corners, quad.uv, color);
  }
  // Added last, so that every VertexIndex recorded above stays right.
  AddLines(info_.Meshes[kGlyphMesh]);
}

void RichText::UpdateGeometry() {
  FillInfo();
  Renderer().SetLayerCount(static_cast<int32_t>(info_.Meshes.size()));
  if (Renderer().LayerCount() > kSpriteMesh) Renderer().GetLayer(kSpriteMesh).texture = sprites_->Texture();
  // The record is complete and nothing is copied yet, so what a handler does to the vertices is
  // drawn in this same rebuild.
  BeforeUpload.Invoke(info_);
  for (int32_t index = 0; index < Renderer().LayerCount(); ++index) UploadMesh(index);
  // The loop above has set the flag through UploadMesh, so it can be cleared only now.
  uploaded_by_others_ = false;
  TextChanged().Invoke(this);
}

void RichText::OnDrawn(float pixels_per_unit) {
  // A rebuild would undo what others have done to the vertices.
  if (!uploaded_by_others_) TextGraphic::OnDrawn(pixels_per_unit);
}

void RichText::UploadMesh(int32_t index) {
  uploaded_by_others_ = true;
  const MeshBuilder& source = At(info_.Meshes, index);
  MeshBuilder& target = Renderer().GetLayer(index).mesh;
  // Each upload starts afresh from the record, so repeated uploads don't pile up underlays or
  // effects.
  target.Clear();
  // Goes in before the glyphs so that it lies behind them. VertexIndex refers to the record and
  // not to this mesh, so the extra vertices don't disturb it.
  if (index == kGlyphMesh && UnderlayColor32.a > 0) AddUnderlay(target, source);
  AppendMesh(target, source);
  if (index == kGlyphMesh) ApplyMeshEffects(target);
}

void RichText::AddUnderlay(MeshBuilder& target, const MeshBuilder& glyphs) {
  const int32_t copies = underlay_dilate_ > 0 ? kOutlineCopies : 1;
  for (int32_t copy = 0; copy < copies; ++copy) {
    // The copies stand on a circle, 45 degrees apart when there are eight. With offset (0, -0.06),
    // dilate 0.05 and font size 40, copy 0 moves by (2, -2.4) and copy 2 by (0, -0.4).
    const float angle = 2 * Mathf::kPi * copy / copies;
    const Vector2 shift =
        (underlay_offset_ + Vector2{std::cos(angle), std::sin(angle)} * underlay_dilate_) * info_.FontSize;
    // Marks where this copy starts, so that earlier copies are not shifted twice.
    const int32_t first = target.VertexCount();
    AppendMesh(target, glyphs);
    for (Vertex& vertex : target.Vertices().subspan(first)) {
      // Multiplies the two alphas, so a faded glyph has a faded underlay: 128 and 128 give 64.
      const auto alpha = static_cast<uint8_t>(UnderlayColor32.a * vertex.color.a / 255);
      vertex.position += {shift.x, shift.y, 0};
      vertex.color = {UnderlayColor32.r, UnderlayColor32.g, UnderlayColor32.b, alpha};
    }
  }
}

std::optional<TextLink> RichText::FindLink(Vector2 screen_point, Ref<Camera> camera) {
  const std::optional<Vector2> point = ScreenProjection(camera).ToLocal(Box(), screen_point);
  if (!point) return std::nullopt;
  const TextLayout& layout = Layout();
  for (const TextLink& link : layout.Text().links) {
    // Tests character by character, since a link that wraps has no single box: one round both
    // lines would also cover text outside the link.
    for (int32_t i = 0; i < link.CharacterCount; ++i) {
      if (layout.BoundsOf(link.FirstCharacter + i).Contains(*point)) return link;
    }
  }
  return std::nullopt;
}

}  // namespace Engine
