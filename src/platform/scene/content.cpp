#include "platform/scene/content.h"

#include <algorithm>
#include <ranges>

#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/reflect/convert.h"
#include "platform/reflect/type_registry.h"
#include "platform/scene/scene_file.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

struct BuiltInContent {
  ContentLibrary library;
};

struct Candidate {
  const Importer* importer;
  std::string_view extension;
};

// The ways to import a `type` or a kind of it. Longer extensions come first, so that ".clip.json" wins over ".json".
std::vector<Candidate> CandidatesFor(const Type& type) {
  std::vector<Candidate> candidates;
  for (const Type* described : Types().All()) {
    if (!described->IsA(type)) continue;
    for (const Importer* importer : described->attributes.All<Importer>()) {
      for (const std::string_view extension : importer->extensions) candidates.push_back({importer, extension});
    }
  }
  std::ranges::stable_sort(candidates, std::greater(),
                           [](const Candidate& c) { return std::ranges::count(c.extension, '.'); });
  return candidates;
}

}  // namespace

std::string_view TextAsset::Text() const { return Text::WithoutByteOrderMark(bytes_); }

void ImportedFile::ReadJsonInto(const Value& object) const {
  ContentReader(library).ReadInto(ParseJson(bytes), object);
}

bool FolderSource::Contains(std::string_view path) const {
  return Paths::StaysInside(path) && Files::Exists(Paths::Combine(folder_, path));
}

Bytes FolderSource::Read(std::string_view path) const { return Files::Read(Paths::Inside(folder_, path)); }

std::optional<std::string> ContentLibrary::Locate(std::string_view location, std::string_view extension) const {
  std::string path(location);
  if (!path.ends_with(extension)) path += extension;
  if (std::ranges::none_of(sources_, [&](const auto& source) { return source->Contains(path); })) return std::nullopt;
  return path;
}

std::optional<Bytes> ContentLibrary::TryRead(std::string_view path) const {
  for (const auto& source : sources_ | std::views::reverse) {
    if (source->Contains(path)) return source->Read(path);
  }
  return std::nullopt;
}

Bytes ContentLibrary::Read(std::string_view path) const {
  if (auto bytes = TryRead(path)) return std::move(*bytes);
  throw FileNotFoundError(Format("The content has no file '{0}'", path));
}

void ContentLibrary::ThrowMissing(std::string_view location, const Type& type) {
  throw FileNotFoundError(Format("The content has no {0} at '{1}'", type.ShortName(), location));
}

Value ContentLibrary::TryLoad(std::string_view location, const Type& type) {
  const bool anything = &type == &ClassType<Asset>() || &type == &ClassType<Object>();
  if (type.is_handle || anything) {
    const Ref<SceneObject> root = TryLoadTemplate(location);
    if (root && (anything || &type == &ClassType<SceneObject>())) return ToValue(root);
    if (!anything) return root ? ToValue(root->FindComponent(type)) : Value();
  }
  return ToValue(TryLoadAsset(location, anything ? ClassType<Asset>() : type));
}

Value ContentLibrary::Load(std::string_view location, const Type& type) {
  Value loaded = TryLoad(location, type);
  if (loaded.IsNil()) ThrowMissing(location, type);
  return loaded;
}

template <class Make>
auto ContentLibrary::WhileLoading(const std::string& path, const void* kind, Make make) {
  const std::pair key(path, kind);
  if (std::ranges::count(loading_, key) > 0) throw FormatError(Format("'{0}' refers to itself", path));
  loading_.push_back(key);
  const ScopeExit done([this] { loading_.pop_back(); });
  return make();
}

Ref<SceneObject> ContentLibrary::TryLoadTemplate(std::string_view location) {
  const auto path = Locate(location, kTemplateExtension);
  if (!path) return nullptr;
  if (const auto known = templates_.find(*path); known != templates_.end() && known->second) return known->second;
  return templates_[*path] = WhileLoading(*path, nullptr, [&] { return ReadTemplate(*this, *path); });
}

Ref<SceneObject> ContentLibrary::LoadTemplate(std::string_view location) {
  const Ref<SceneObject> root = TryLoadTemplate(location);
  if (!root) throw FileNotFoundError(Format("The content has no template at '{0}'", location));
  return root;
}

std::shared_ptr<Asset> ContentLibrary::TryLoadAsset(std::string_view location, const Type& type) {
  if (const auto [whole, part] = Text::SplitOnce(location, "#"); !part.empty()) return TryLoadPart(whole, part, type);
  for (const auto& [importer, extension] : CandidatesFor(type)) {
    if (const auto path = Locate(location, extension)) return Import(*path, *importer);
  }
  return nullptr;
}

std::shared_ptr<Asset> ContentLibrary::TryLoadPart(std::string_view location, std::string_view name, const Type& type) {
  const auto whole = TryLoadAsset(location, ClassType<Asset>());
  if (!whole) return nullptr;
  for (const auto& part : whole->SubAssets()) {
    if (part->Name() == name && ToValue(part).GetType()->IsA(type)) return part;
  }
  return nullptr;
}

std::shared_ptr<Asset> ContentLibrary::Import(const std::string& path, const Importer& importer) {
  const std::pair key(path, &importer);
  if (const auto known = assets_.find(key); known != assets_.end()) return known->second;
  const ImportedFile file{*this, path, Read(path)};
  auto asset = WhileLoading(path, &importer, [&] { return ReadAt(path, [&] { return importer.import(file); }); });
  if (!asset) return nullptr;
  if (asset->Name().empty()) asset->SetName(std::string(Text::SplitOnce(Paths::FileName(path), ".").first));
  return assets_[key] = std::move(asset);
}

void ContentLibrary::UnloadUnused() {
  // An asset that goes may have been the last to hold another.
  while (std::erase_if(assets_, [](const auto& entry) { return entry.second.use_count() == 1; }) > 0) continue;
}

void ContentLibrary::UnloadAll() {
  for (const auto& [path, root] : std::exchange(templates_, {})) DestroyImmediate(root);
  assets_.clear();
}

ContentLibrary& Resources::Library() { return World::Get<BuiltInContent>().library; }

}  // namespace Engine
