#include "platform/render/importers.h"

#include <algorithm>

#include "platform/base/format.h"
#include "platform/base/json.h"
#include "platform/base/paths.h"
#include "platform/render/material.h"
#include "platform/render/sprite.h"
#include "platform/scene/content.h"
#include "platform/scene/scene_file.h"

namespace Engine {
namespace {

constexpr std::string_view kSettingsExtension = ".picture.json";
constexpr std::string_view kAtlasExtension = ".atlas.json";

// A JSON object that may hold the given keys and no others.
class Fields {
 public:
  Fields(ContentLibrary& content, const Json& json, std::initializer_list<std::string_view> keys)
      : reader_(content), json_(json) {
    if (!json.is_object()) throw FormatError("expected { ... }");
    for (const auto& member : json.items()) {
      if (std::ranges::count(keys, member.key()) == 0) throw FormatError(Format("unknown key '{0}'", member.key()));
    }
  }

  template <class T>
  T Get(std::string_view key, T fallback) {
    const Json* member = FindMember(json_, key);
    return member ? ReadAt(key, [&] { return FromValue<T>(reader_.Read(*member, TypeOf<T>())); }) : fallback;
  }

  // Calls `visit(name, value)` for each member of the object under `key`.
  template <class Visit>
  void ForEach(std::string_view key, Visit visit) const {
    const Json* members = FindMember(json_, key);
    if (!members) return;
    if (!members->is_object()) throw FormatError(Format("'{0}' must be {{ ... }}", key));
    for (const auto& member : members->items()) ReadAt(member.key(), [&] { visit(member.key(), member.value()); });
  }

 private:
  ContentReader reader_;
  const Json& json_;
};

// Calls `use` with the settings in the file beside a picture, or with none.
template <class Use>
auto WithPictureSettings(const ImportedFile& picture, Use use) {
  const std::string path = Paths::WithoutExtension(picture.path).append(kSettingsExtension);
  const Json json = ParseJson(picture.library.TryRead(path).value_or("{}"), path);
  return ReadAt(path, [&] {
    return use(Fields(picture.library, json, {"FilterMode", "WrapMode", "Pivot", "PixelsPerUnit", "Border"}));
  });
}

Rect WholeOf(const Texture& texture) {
  return {0, 0, static_cast<float>(texture.Width()), static_cast<float>(texture.Height())};
}

std::shared_ptr<Sprite> MakeSprite(std::shared_ptr<Texture2D> texture, Rect area, Fields& fields,
                                   float pixels_per_unit) {
  return std::make_shared<Sprite>(std::move(texture), area, fields.Get("Pivot", Vector2{0.5f, 0.5f}),
                                  fields.Get("PixelsPerUnit", pixels_per_unit), fields.Get("Border", Vector4{}),
                                  fields.Get("Padding", Vector4{}));
}

void ReadProperty(ContentLibrary& content, Material& material, const std::string& name, const Json& json) {
  const Shader::Property* property = material.Shader()->FindProperty(name);
  if (!property) throw FormatError(Format("the shader '{0}' has no such property", material.Shader()->Name()));
  const auto read = [&]<class T>(T) { return FromValue<T>(ContentReader(content).Read(json, TypeOf<T>())); };
  switch (property->type) {
    case PropertyType::Float: return material.SetFloat(name, read(0.0f));
    case PropertyType::Vector: return material.SetVector(name, read(Vector4{}));
    case PropertyType::Color: return material.SetColor(name, read(Color{}));
    case PropertyType::Texture: return material.SetTexture(name, read(std::shared_ptr<Texture>()));
  }
}

}  // namespace

std::shared_ptr<Asset> DecodeTexture(std::string_view bytes) { return Texture2D::Decode(bytes); }

std::shared_ptr<Asset> ImportTexture(ImportedFile& file) {
  auto texture = std::static_pointer_cast<Texture2D>(file.decoded);
  WithPictureSettings(file, [&](Fields settings) {
    texture->SetFilter(settings.Get("FilterMode", texture->Filter()));
    texture->SetWrapMode(settings.Get("WrapMode", texture->WrapMode()));
  });
  return texture;
}

std::shared_ptr<Asset> ImportSprite(ImportedFile& file) {
  const auto texture = file.library.Load<Texture2D>(file.path);
  return WithPictureSettings(file, [&](Fields settings) {
    return MakeSprite(texture, WholeOf(*texture), settings, Sprite::kDefaultPixelsPerUnit);
  });
}

std::shared_ptr<Asset> ImportAtlas(ImportedFile& file) {
  const Json json = ParseJson(file.bytes);
  Fields fields(file.library, json, {"PixelsPerUnit", "Sprites"});
  const auto texture = file.library.Load<Texture2D>(file.path.substr(0, file.path.size() - kAtlasExtension.size()));
  const float pixels_per_unit = fields.Get("PixelsPerUnit", Sprite::kDefaultPixelsPerUnit);
  const auto atlas = std::make_shared<SpriteAtlas>();
  fields.ForEach("Sprites", [&](const std::string& name, const Json& entry) {
    Fields settings(file.library, entry, {"Rect", "Pivot", "PixelsPerUnit", "Border", "Padding"});
    // The file counts rows from the top, as picture editors do.
    Rect area = settings.Get("Rect", WholeOf(*texture));
    area.y = WholeOf(*texture).height - area.YMax();
    const std::shared_ptr<Sprite> sprite = MakeSprite(texture, area, settings, pixels_per_unit);
    sprite->SetName(name);
    atlas->Add(sprite);
  });
  return atlas;
}

std::shared_ptr<Asset> ImportShader(ImportedFile& file) { return Shader::Parse(file.bytes, file.path); }

std::shared_ptr<Asset> ImportMaterial(ImportedFile& file) {
  const Json json = ParseJson(file.bytes);
  Fields fields(file.library, json, {"Shader", "RenderQueue", "Properties"});
  const auto name = RequiredMember<std::string>(json, "Shader");
  std::shared_ptr<Shader> shader = Shader::FindIn(file.library, name);
  if (!shader) shader = Shader::Find(name);
  if (!shader) throw FormatError(Format("there is no shader '{0}'", name));
  const auto material = std::make_shared<Material>(shader);
  material->SetRenderQueue(fields.Get("RenderQueue", material->RenderQueue()));
  fields.ForEach("Properties",
                 [&](const std::string& key, const Json& value) { ReadProperty(file.library, *material, key, value); });
  return material;
}

}  // namespace Engine
