// The full text component: inline sprites, links, an underlay, and a record of every character whose vertices others
// may move before or after they are uploaded.
#pragma once

#include <optional>
#include <vector>

#include "platform/base/event.h"
#include "platform/ui/text/sprite_sheet.h"
#include "platform/ui/text/text_graphic.h"

namespace Engine {

class Camera;

struct CharacterInfo {
  char32_t Character = 0;
  bool IsVisible = false;
  std::shared_ptr<Engine::Font> Font;  // The one that drew it; null for a sprite.
  // A visible character has four vertices from VertexIndex in Meshes[MaterialIndex], clockwise from the bottom left.
  int32_t MaterialIndex = 0;
  int32_t VertexIndex = 0;
  int32_t LineNumber = 0;
};

struct TextInfo {
  int32_t CharacterCount() const { return static_cast<int32_t>(Characters.size()); }

  std::vector<CharacterInfo> Characters;
  // The glyphs; then the sprites, if there are any.
  std::vector<MeshBuilder> Meshes;
  std::vector<TextLink> Links;
  float FontSize = 0;  // What auto-size chose.
};

class RichText : public TextGraphic {
 public:
  // Raised after each rebuild of any rich text.
  static Event<Ref<RichText>>& TextChanged();

  const std::shared_ptr<SpriteSheet>& SpriteAsset() const { return sprites_; }
  void SetSpriteAsset(std::shared_ptr<SpriteSheet> sheet) { SetContent(sprites_, sheet); }
  // Of a copy of the glyphs behind them, shifted like a shadow and spread like an outline. There is none while the
  // colour is clear. The colour takes effect at the next rebuild.
  Color32 UnderlayColor32 = {};
  // These two are in ems, which are parts of the font size.
  Vector2 UnderlayOffset() const { return underlay_offset_; }
  void SetUnderlayOffset(Vector2 offset);
  float UnderlayDilate() const { return underlay_dilate_; }
  void SetUnderlayDilate(float dilate);

  // Rebuilds now; when inactive, only if asked to.
  void ForceMeshUpdate(bool ignore_active_state = false, bool force_reparse = false);
  // The record of the last rebuild.
  TextInfo& Info() { return info_; }
  // Shows Info().Meshes[index] as it is now, until the next rebuild.
  void UploadMesh(int32_t index);

  // The link under a screen point; no camera is an overlay.
  std::optional<TextLink> FindLink(Vector2 screen_point, Ref<Camera> camera);

  // Raised in each rebuild, between layout and upload.
  Event<TextInfo&> BeforeUpload;

 protected:
  void UpdateGeometry() override;
  void OnDrawn(float pixels_per_unit) override;
  InlineSprite FindSprite(std::string_view key, bool by_name) const override;

 private:
  void FillInfo();
  GlyphQuad SpriteQuad(const PlacedCharacter& character, int32_t index) const;
  void AddUnderlay(MeshBuilder& target, const MeshBuilder& glyphs);

  std::shared_ptr<SpriteSheet> sprites_;
  Vector2 underlay_offset_{0, -0.06f};
  float underlay_dilate_ = 0;
  TextInfo info_;
  bool uploaded_by_others_ = false;  // Since the last rebuild.
};

// Each paragraph runs in the direction of its first letter. The text is stored as it is written, in logical order.
class RtlText : public RichText {
 protected:
  TextDirection Direction() const override { return TextDirection::FromFirstLetter; }
};

}  // namespace Engine
