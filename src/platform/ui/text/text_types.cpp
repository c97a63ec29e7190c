/*
 * Describes the text types to the type registry under the names that scripts and scene files use.
 * Each chain ties a name to a getter, a setter, a field or a function, and bases are described
 * before the classes here that derive from them: TextGraphic, then RichText, then RtlText. The two
 * importers of text content are attached to their asset types here as well. It runs as one step of
 * RegisterUiTypes.
 */
#include "platform/reflect/describe.h"
#include "platform/render/camera.h"
#include "platform/ui/text/font_text.h"
#include "platform/ui/text/gui.h"
#include "platform/ui/text/rich_text.h"
#include "platform/ui/text/text_importers.h"
#include "platform/ui/text/text_mesh.h"
#include "platform/ui/ui_types.h"

namespace Engine {

void RegisterTextTypes(TypeRegistry& types) {
  types.Enum<FontStyle>("Engine.FontStyle");
  types.Enum<TextJustification>("Engine.TextJustification");
  types.Enum<TextExtent>("Engine.TextExtent");
  // RectTransform's Anchor shorthand uses this enum too, not just the alignment of text.
  types.Enum<TextAnchor>("Engine.TextAnchor");
  types.Enum<TextOverflow>("Engine.TextOverflow");
  // ImportFont tells the description from the raw formats by its ".json" ending, so a further raw
  // extension can be added here without a change there. FromSystem may give null, as ImportFont's
  // own use of it shows.
  types.Class<Font, Asset>("Engine.Font")
      .With(Importer{{".font.json", ".ttf", ".otf", ".ttc"}, &ImportFont})
      .StaticProperty<&Font::Default>("Default")
      .Static<&Font::FromSystem>("FromSystem")
      .Method<[](Font& font, uint32_t code) { return font.HasCharacter(code); }>("HasCharacter");
  // ImportSpriteSheet cuts this same constant off the path to find the texture, so the registered
  // extension and the cut stay in step.
  types.Class<SpriteSheet, Asset>("Engine.SpriteSheet")
      .With(Importer{{kSpriteSheetExtension}, &ImportSpriteSheet})
      .Property<&SpriteSheet::Texture>("Texture");
  types.Class<TextLink>("Engine.TextLink")
      .Field<&TextLink::Id>("Id")
      .Field<&TextLink::FirstCharacter>("FirstCharacter")
      .Field<&TextLink::CharacterCount>("CharacterCount");
  // Text takes an optional string because a script may pass null, which becomes the empty string
  // before SetText sees it. PreferredWidth and PreferredHeight have a getter only and cannot be
  // set.
  types.Class<TextGraphic, MaskableGraphic>("Engine.TextGraphic")
      .Property<&TextGraphic::Text, [](TextGraphic& graphic,
                                       std::optional<std::string> text) { graphic.SetText(text.value_or("")); }>("Text")
      .Property<&TextGraphic::Font, &TextGraphic::SetFont>("Font")
      .Property<&TextGraphic::FontSize, &TextGraphic::SetFontSize>("FontSize")
      .Property<&TextGraphic::FontStyle, &TextGraphic::SetFontStyle>("FontStyle")
      .Property<&TextGraphic::SupportRichText, &TextGraphic::SetSupportRichText>("SupportRichText")
      .Property<&TextGraphic::Alignment, &TextGraphic::SetAlignment>("Alignment")
      .Property<&TextGraphic::Justification, &TextGraphic::SetJustification>("Justification")
      .Property<&TextGraphic::AlignedExtent, &TextGraphic::SetAlignedExtent>("AlignedExtent")
      .Property<&TextGraphic::LineSpacing, &TextGraphic::SetLineSpacing>("LineSpacing")
      .Property<&TextGraphic::WordWrap, &TextGraphic::SetWordWrap>("WordWrap")
      .Property<&TextGraphic::Overflow, &TextGraphic::SetOverflow>("Overflow")
      .Property<&TextGraphic::AutoSize, &TextGraphic::SetAutoSize>("AutoSize")
      .Property<&TextGraphic::FontSizeMin, &TextGraphic::SetFontSizeMin>("FontSizeMin")
      .Property<&TextGraphic::FontSizeMax, &TextGraphic::SetFontSizeMax>("FontSizeMax")
      .Property<&TextGraphic::PreferredWidth>("PreferredWidth")
      .Property<&TextGraphic::PreferredHeight>("PreferredHeight");
  // This is the type of the object that RichText's Info hands out.
  types.Class<TextInfo>("Engine.TextInfo").Property<&TextInfo::CharacterCount>("CharacterCount");
  // It adds no members of its own; what scripts see comes from TextGraphic.
  types.Class<FontText, TextGraphic>("Engine.FontText");
  // Each Defaults belongs to the method just before it, so keep the pairs together: two false
  // values for ForceMeshUpdate, null for FindLink. UnderlayColor32 is a plain field, so writing it
  // runs no setter, unlike the offset and the dilation. Info makes a new copy at each read, so a
  // script that loops over it should read it once.
  types.Class<RichText, TextGraphic>("Engine.RichText")
      .Property<&RichText::SpriteAsset, &RichText::SetSpriteAsset>("SpriteAsset")
      .Field<&RichText::UnderlayColor32>("UnderlayColor32")
      .Property<&RichText::UnderlayOffset, &RichText::SetUnderlayOffset>("UnderlayOffset")
      .Property<&RichText::UnderlayDilate, &RichText::SetUnderlayDilate>("UnderlayDilate")
      // A copy, which later rebuilds leave alone.
      .Property<[](RichText& text) { return std::make_shared<TextInfo>(text.Info()); }>("Info")
      .Method<&RichText::ForceMeshUpdate>("ForceMeshUpdate")
      .Defaults(false, false)
      .Method<&RichText::FindLink>("FindLink")
      .Defaults(nullptr);
  types.Class<RtlText, RichText>("Engine.RtlText");
  // Apart from CharacterSize, these setters clear the mark of the built mesh when the value
  // differs, so a script's change shows after the next LaidOut notice. Setting an equal value
  // costs no rebuild.
  types.Class<TextMesh, Renderer>("Engine.TextMesh")
      .Property<&TextMesh::Text, &TextMesh::SetText>("Text")
      .Property<&TextMesh::Font, &TextMesh::SetFont>("Font")
      .Property<&TextMesh::FontSize, &TextMesh::SetFontSize>("FontSize")
      .Property<&TextMesh::FontStyle, &TextMesh::SetFontStyle>("FontStyle")
      .Property<&TextMesh::CharacterSize, &TextMesh::SetCharacterSize>("CharacterSize")
      .Property<&TextMesh::Anchor, &TextMesh::SetAnchor>("Anchor")
      .Property<&TextMesh::LineSpacing, &TextMesh::SetLineSpacing>("LineSpacing")
      .Property<&TextMesh::SupportRichText, &TextMesh::SetSupportRichText>("SupportRichText")
      .Property<&TextMesh::Color, &TextMesh::SetColor>("Color");
  // This is the one type here with a constructor, so that scripts can make a style and fill in its
  // fields.
  types.Class<GuiStyle>("Engine.GuiStyle")
      .Constructor<>()
      .Field<&GuiStyle::FontSize>("FontSize")
      .Field<&GuiStyle::FontStyle>("FontStyle")
      .Field<&GuiStyle::Alignment>("Alignment")
      .Field<&GuiStyle::TextColor>("TextColor")
      .Field<&GuiStyle::Background>("Background");
  // A call that leaves out the style gets a default-constructed GuiStyle.
  types.StaticClass("Engine.Gui").Static<&Gui::Label>("Label").Defaults(GuiStyle{});
}

}  // namespace Engine
