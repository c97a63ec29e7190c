/*
 * Turns locations into loaded assets and templates. A location is completed with an extension, the
 * mounted sources are asked for the file, and an importer picked by the wanted type makes the
 * asset, which is cached by path and importer; templates go through ReadTemplate and are cached by
 * path alone. DecodeAhead does the slow part early: it scans raw text for names that a load may
 * want and starts background work, which TakeFile later picks up by path. The two meet in
 * decoded_, whose references are weak, so finished work is found only while somebody holds it.
 */
#include "platform/scene/content.h"

#include <algorithm>
#include <ranges>
#include <set>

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

// One extension of one importer, with the type that carries the importer as an attribute.
struct Candidate {
  const Type* type;
  const Importer* importer;
  std::string_view extension;
};

// Whatever is there, a template first.
bool IsAnything(const Type& type) { return &type == &ClassType<Asset>() || &type == &ClassType<Object>(); }

// The ways to import a `type` or a kind of it. Longer extensions come first, so that ".clip.json" wins over ".json".
std::vector<Candidate> CandidatesFor(const Type& type) {
  std::vector<Candidate> candidates;
  for (const Type* described : Types().All()) {
    // A request for a base type thus gathers the importers of the types derived from it.
    if (!described->IsA(type)) continue;
    for (const Importer* importer : described->attributes.All<Importer>()) {
      for (const std::string_view extension : importer->extensions)
        candidates.push_back({described, importer, extension});
    }
  }
  // Length is measured in dots: ".clip.json" has 2 and ".json" has 1. The sort is stable, so equal
  // counts keep the order in which types and importers were listed.
  std::ranges::stable_sort(candidates, std::greater(),
                           [](const Candidate& c) { return std::ranges::count(c.extension, '.'); });
  return candidates;
}

// Adds the texts of a template's or a scene's file that may be locations. The file is not parsed: a slip would only
// mean that a picture is decoded later.
void AddLocations(std::string_view json, std::vector<std::string>& templates, std::vector<std::string>& assets) {
  bool is_template = false;
  // Each round takes one quoted text, from after the opening quote to the closing one. A backslash
  // skips two characters, so that an escaped quote does not end the text. In an unclosed text
  // `end` may pass the size, which substr and find both accept.
  for (size_t end = 0; (end = json.find('"', end)) != std::string_view::npos; ++end) {
    const size_t begin = ++end;
    while (end < json.size() && json[end] != '"') end += json[end] == '\\' ? 2 : 1;
    const std::string_view text = json.substr(begin, end - begin);
    (is_template || text.starts_with('@') ? templates : assets)
        .emplace_back(Text::SplitOnce(Text::TrimStart(text, "@"), "#").first);
    // Marks the next text as a template's name, which needs no '@'. From {"template": "ui/button"}
    // the key itself goes to the assets, where it will hardly match a file, and "ui/button" to the
    // templates.
    is_template = text == "template";
  }
}

// Visits each name once, with those that are added meanwhile.
template <class Visit>
void VisitNames(std::vector<std::string>& names, Visit visit) {
  for (std::set<std::string> seen; !names.empty();) {
    // Taken out before the visit, since a visit may push to the same vector. The set of seen names
    // ends the loop when templates name each other in a circle.
    const std::string name = std::move(names.back());
    names.pop_back();
    if (!seen.insert(name).second) continue;
    try {
      visit(name);
    } catch (const IoError&) {
      // It may be no location after all. If it is one, the load tells what is wrong.
    }
  }
}

}  // namespace

std::string_view TextAsset::Text() const { return Text::WithoutByteOrderMark(bytes_); }

// Locations named in the JSON are loaded from the same library in the middle of this import;
// WhileLoading catches a file that leads back to itself.
void ImportedFile::ReadJsonInto(const Value& object) const {
  ContentReader(library).ReadInto(ParseJson(bytes), object);
}

bool FolderSource::Contains(std::string_view path) const {
  // The path is checked before it is joined, so one that leads out of the folder counts as missing
  // without a look at the disk.
  return Paths::StaysInside(path) && Files::Exists(Paths::Combine(folder_, path));
}

std::function<Bytes()> FolderSource::Reader(std::string_view path) const {
  // The full path is worked out now and owned by the function, which may therefore run after the
  // caller's view and this source are gone.
  return [path = Paths::Inside(folder_, path)] { return Files::Read(path); };
}

// Reads at once, on the caller's thread. The function only copies the bytes it keeps, so it needs
// nothing of the source when it runs.
std::function<Bytes()> ContentSource::Reader(std::string_view path) const {
  return [bytes = Read(path)] { return bytes; };
}

// "ui/button" with ".template.json" becomes "ui/button.template.json", and a location that already
// ends so stays as it is. The result is also the key of the caches, so both spellings share one
// entry.
std::optional<std::string> ContentLibrary::Locate(std::string_view location, std::string_view extension) const {
  std::string path(location);
  if (!path.ends_with(extension)) path += extension;
  if (std::ranges::none_of(sources_, [&](const auto& source) { return source->Contains(path); })) return std::nullopt;
  return path;
}

const ContentSource* ContentLibrary::FindSource(std::string_view path) const {
  // Searching from the back lets the source that was mounted last win.
  const auto last = std::ranges::find_if(sources_.rbegin(), sources_.rend(),
                                         [&](const auto& source) { return source->Contains(path); });
  return last != sources_.rend() ? last->get() : nullptr;
}

std::optional<Bytes> ContentLibrary::TryRead(std::string_view path) const {
  if (const ContentSource* source = FindSource(path)) return source->Read(path);
  return std::nullopt;
}

Bytes ContentLibrary::Read(std::string_view path) const {
  if (auto bytes = TryRead(path)) return std::move(*bytes);
  throw FileNotFoundError(Format("The content has no file '{0}'", path));
}

std::function<Bytes()> ContentLibrary::Reader(std::string_view path) const {
  if (const ContentSource* source = FindSource(path)) return source->Reader(path);
  throw FileNotFoundError(Format("The content has no file '{0}'", path));
}

void ContentLibrary::ThrowMissing(std::string_view location, const Type& type) {
  throw FileNotFoundError(Format("The content has no {0} at '{1}'", type.ShortName(), location));
}

Value ContentLibrary::TryLoad(std::string_view location, const Type& type) {
  // A handle type is sought in templates only, a component on the template's root. Asset and
  // Object try a template first and go on to the assets when there is none.
  const bool anything = IsAnything(type);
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
  // loading_ is the stack of loads under way. If "a" names "b" and "b" names "a", the second
  // request for "a" finds its key there and throws instead of recursing forever. The kind is the
  // importer, or null for a template, so one path may be loading as two kinds.
  const std::pair key(path, kind);
  if (std::ranges::count(loading_, key) > 0) throw FormatError(Format("'{0}' refers to itself", path));
  loading_.push_back(key);
  const ScopeExit done([this] { loading_.pop_back(); });
  return make();
}

Ref<SceneObject> ContentLibrary::TryLoadTemplate(std::string_view location) {
  const auto path = Locate(location, kTemplateExtension);
  if (!path) return nullptr;
  // A Ref is empty once its object has been destroyed; such a template is read again.
  if (const auto known = templates_.find(*path); known != templates_.end() && known->second) return known->second;
  // The right side is evaluated before the map makes an entry, so a read that throws leaves none
  // behind.
  return templates_[*path] = WhileLoading(*path, nullptr, [&] { return ReadTemplate(*this, *path); });
}

Ref<SceneObject> ContentLibrary::LoadTemplate(std::string_view location) {
  const Ref<SceneObject> root = TryLoadTemplate(location);
  if (!root) throw FileNotFoundError(Format("The content has no template at '{0}'", location));
  return root;
}

std::shared_ptr<Asset> ContentLibrary::TryLoadAsset(std::string_view location, const Type& type) {
  if (const auto [whole, part] = Text::SplitOnce(location, "#"); !part.empty()) return TryLoadPart(whole, part, type);
  for (const auto& [_, importer, extension] : CandidatesFor(type)) {
    // The first extension with a file decides, even if its import yields null.
    if (const auto path = Locate(location, extension)) return Import(*path, *importer);
  }
  return nullptr;
}

std::shared_ptr<Asset> ContentLibrary::TryLoadPart(std::string_view location, std::string_view name, const Type& type) {
  // The type of a part says nothing about the asset around it, so "ui/icons#ok" loads "ui/icons"
  // as any asset and then matches name and type among its parts.
  const auto whole = TryLoadAsset(location, ClassType<Asset>());
  if (!whole) return nullptr;
  for (const auto& part : whole->SubAssets()) {
    if (part->Name() == name && ToValue(part).GetType()->IsA(type)) return part;
  }
  return nullptr;
}

std::shared_ptr<Asset> ContentLibrary::Import(const std::string& path, const Importer& importer) {
  // Two importers make two assets of the same file, so the path alone would not do as a key.
  const std::pair key(path, &importer);
  if (const auto known = assets_.find(key); known != assets_.end()) return known->second;
  ImportedFile file = TakeFile(path, importer);
  const auto import = [&] {
    // Skipped when the decoding was done ahead.
    if (importer.decode && !file.decoded) file.decoded = importer.decode(file.bytes);
    return importer.import(file);
  };
  auto asset = WhileLoading(path, &importer, [&] { return ReadAt(path, import); });
  // Null is not cached, so the next request tries the import again.
  if (!asset) return nullptr;
  // An asset that the importer left unnamed is called after its file up to the first dot:
  // "ui/walk.clip.json" gives "walk".
  if (asset->Name().empty()) asset->SetName(std::string(Text::SplitOnce(Paths::FileName(path), ".").first));
  return assets_[key] = std::move(asset);
}

ImportedFile ContentLibrary::TakeFile(const std::string& path, const Importer& importer) {
  const auto entry = decoded_.find(path);
  const auto ahead = entry != decoded_.end() ? entry->second.lock() : nullptr;
  // What could not be decoded is left to the load, which raises the error.
  if (!ahead || !ahead->HasSucceeded()) return {*this, path, Read(path)};
  auto& [bytes, asset] = ahead->Result();
  // An importer without `decode` only shares the decoded asset and leaves the entry for the one
  // that decodes. There are no bytes to pass on, since DecodeAhead drops them after decoding.
  if (asset && !importer.decode) return {*this, path, {}, asset};
  // The result is moved out, so the entry has to go, or a further import would find it empty.
  decoded_.erase(entry);
  return {*this, path, std::move(bytes), std::move(asset)};
}

ContentLibrary::DecodedAssets ContentLibrary::DecodeAhead(std::string_view location, const Type& type) {
  const bool anything = IsAnything(type);
  const std::string whole(Text::SplitOnce(location, "#").first);
  std::vector<std::string> templates, assets{whole};
  if (type.is_handle || anything) templates.push_back(whole);
  VisitNames(templates, [&](const std::string& name) {
    for (const std::string_view extension : {kTemplateExtension, kSceneExtension}) {
      const auto path = Locate(name, extension);
      // A template that is already loaded is not scanned, nor are the names in it followed.
      if (path && !templates_.contains(*path)) AddLocations(Read(*path), templates, assets);
    }
  });

  DecodedAssets works;
  const auto start = [&](const std::string& path, auto decode) {
    std::weak_ptr<DecodedAsset>& known = decoded_[path];
    auto work = known.lock();
    if (!work) {
      // Reader runs here and picks the source on the main thread; the other thread only calls the
      // function it returned.
      const auto read_and_decode = [decode, read = Reader(path)]() -> DecodedFile {
        Bytes bytes = read();
        return decode ? DecodedFile{{}, decode(bytes)} : DecodedFile{std::move(bytes)};
      };
      // A text need not wait for all the pictures.
      known = work = Background::Start(read_and_decode, !decode);
    }
    works.push_back(std::move(work));
  };
  std::vector<Candidate> candidates = CandidatesFor(ClassType<Asset>());
  // Whoever starts work on a path first decides whether it is decoded, and later importers of that
  // path share it. Those with `decode` must therefore come first.
  std::ranges::stable_partition(candidates, [](const Candidate& c) { return c.importer->decode != nullptr; });
  VisitNames(assets, [&](const std::string& name) {
    for (const auto& [described, importer, extension] : candidates) {
      // Without `decode` there is only reading to gain, so it is done for the requested location
      // alone, and only if the importer makes the wanted type.
      if (!importer->decode && (name != whole || !(anything || described->IsA(type)))) continue;
      const auto path = Locate(name, extension);
      if (path && !assets_.contains({*path, importer})) start(*path, importer->decode);
    }
  });
  return works;
}

bool ContentLibrary::IsDecodingUnloaded() const {
  return std::ranges::any_of(unloaded_, [](const auto& unloaded) {
    const auto asset = unloaded.lock();
    return asset && !asset->IsDone();
  });
}

// A use count of 1 is the map's own reference. Templates stay, and so do the assets they hold.
void ContentLibrary::UnloadUnused() {
  // An asset that goes may have been the last to hold another.
  while (std::erase_if(assets_, [](const auto& entry) { return entry.second.use_count() == 1; }) > 0) continue;
}

void ContentLibrary::UnloadAll() {
  // The map is emptied first, so that a load set off by a destruction does not change the map
  // being walked.
  for (const auto& [path, root] : std::exchange(templates_, {})) DestroyImmediate(root);
  assets_.clear();
  std::erase_if(unloaded_, [](const auto& asset) { return asset.expired(); });
  // Later loads must not pick up work from before the unloading, yet IsDecodingUnloaded still has
  // to see it.
  for (auto& [path, asset] : std::exchange(decoded_, {})) unloaded_.push_back(std::move(asset));
}

ContentLibrary& Resources::Library() { return World::Get<BuiltInContent>().library; }

}  // namespace Engine
