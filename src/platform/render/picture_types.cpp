/*
 * Registers textures, sprites and atlases, with the names that scripts and scene files use for
 * them and the importers that load them from files. The calls form chains in which a modifier such
 * as Defaults belongs to the constructor or method just before it, so the order within a chain
 * matters.
 */
#include "platform/reflect/describe.h"
#include "platform/render/importers.h"
#include "platform/render/render_types.h"
#include "platform/render/sprite.h"
#include "platform/render/texture.h"
#include "platform/scene/content.h"

namespace Engine {

void RegisterPictureTypes(TypeRegistry& types) {
  types.Enum<TextureFormat>("Engine.TextureFormat");
  types.Enum<FilterMode>("Engine.FilterMode");
  types.Enum<TextureWrapMode>("Engine.TextureWrapMode");
  // Texture has no constructor here; Texture2D and RenderTexture name it as their base and each
  // add their own.
  types.Class<Texture, Asset>("Engine.Texture")
      .Property<&Texture::Width>("Width")
      .Property<&Texture::Height>("Height")
      .Property<&Texture::Filter, &Texture::SetFilter>("FilterMode")
      .Property<&Texture::WrapMode, &Texture::SetWrapMode>("WrapMode");
  // The first Defaults supplies the format when the constructor gets just a width and a height.
  // The one at the end supplies 75 as the quality of EncodeToJPG, so a method added between the
  // two would take that value instead.
  types.Class<Texture2D, Texture>("Engine.Texture2D")
      .With(Importer{{".png", ".jpg", ".jpeg"}, &ImportTexture, &DecodeTexture})
      .Constructor<int32_t, int32_t, TextureFormat>()
      .Defaults(TextureFormat::RGBA32)
      .StaticProperty<&Texture2D::WhiteTexture>("WhiteTexture")
      .Property<&Texture2D::Format>("Format")
      .Method<&Texture2D::Reinitialize>("Reinitialize")
      .Method<&Texture2D::LoadImage>("LoadImage")
      .Method<&Texture2D::ReadPixels>("ReadPixels")
      .Method<&Texture2D::GetPixel>("GetPixel")
      .Method<&Texture2D::GetPixelBilinear>("GetPixelBilinear")
      .Method<&Texture2D::SetPixel>("SetPixel")
      .Method<&Texture2D::GetPixels>("GetPixels")
      .Method<&Texture2D::SetPixels>("SetPixels")
      .Method<&Texture2D::EncodeToPNG>("EncodeToPNG")
      .Method<&Texture2D::EncodeToJPG>("EncodeToJPG")
      .Defaults(75);
  types.Class<RenderTexture, Texture>("Engine.RenderTexture")
      .Constructor<int32_t, int32_t>()
      .StaticProperty<&RenderTexture::Active, &RenderTexture::SetActive>("Active")
      .Method<&RenderTexture::IsCreated>("IsCreated")
      .Method<&RenderTexture::Release>("Release");

  // Sprite lists the same extensions as Texture2D, so an extension alone does not tell which of
  // the two a picture becomes. The three defaults fill the last three parameters: a texture and a
  // rectangle are enough, and the pivot is then (0.5, 0.5).
  types.Class<Sprite, Asset>("Engine.Sprite")
      .With(Importer{{".png", ".jpg", ".jpeg"}, &ImportSprite})
      .Constructor<std::shared_ptr<Texture2D>, Rect, Vector2, float, Vector4>()
      .Defaults(Vector2{0.5f, 0.5f}, Sprite::kDefaultPixelsPerUnit, Vector4{})
      .Property<&Sprite::Texture>("Texture")
      .Property<&Sprite::TextureRect>("TextureRect")
      .Property<&Sprite::Rect>("Rect")
      .Property<&Sprite::Pivot>("Pivot")
      .Property<&Sprite::PixelsPerUnit>("PixelsPerUnit")
      .Property<&Sprite::Border>("Border")
      .Property<&Sprite::Padding>("Padding")
      .Property<&Sprite::Bounds>("Bounds");
  types.Class<SpriteAtlas, Asset>("Engine.SpriteAtlas")
      .With(Importer{{".atlas.json"}, &ImportAtlas})
      .Property<&SpriteAtlas::SpriteCount>("SpriteCount")
      .Method<&SpriteAtlas::GetSprite>("GetSprite")
      .Method<&SpriteAtlas::GetSprites>("GetSprites");
}

}  // namespace Engine
