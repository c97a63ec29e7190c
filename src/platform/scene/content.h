// Loading assets and templates by location: a file's path below the content's root, with or without its extension, such
// as "ui/button". "location#name" is a part of that asset. The same location and type give the same asset until it is
// unloaded. Main thread only.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/ref.h"
#include "platform/reflect/class_type.h"
#include "platform/scene/asset.h"
#include "platform/scene/background.h"

namespace Engine {

class SceneObject;

inline constexpr std::string_view kSceneExtension = ".scene.json";
inline constexpr std::string_view kTemplateExtension = ".template.json";

// Where the files come from: a folder, or a package.
class ContentSource {
 public:
  virtual ~ContentSource() = default;
  virtual bool Contains(std::string_view path) const = 0;
  virtual Bytes Read(std::string_view path) const = 0;
  // Reads the file when it is called, on any thread.
  virtual std::function<Bytes()> Reader(std::string_view path) const;
};

// No path leads out of the folder.
class FolderSource final : public ContentSource {
 public:
  explicit FolderSource(std::string folder) : folder_(std::move(folder)) {}
  bool Contains(std::string_view path) const override;
  Bytes Read(std::string_view path) const override { return Reader(path)(); }
  std::function<Bytes()> Reader(std::string_view path) const override;

 private:
  std::string folder_;
};

class ContentLibrary {
 public:
  // What an importer's `decode` makes of a file, or else its bytes.
  struct DecodedFile {
    Bytes bytes;
    std::shared_ptr<Asset> asset;
  };
  using DecodedAsset = BackgroundWork<DecodedFile>;
  using DecodedAssets = std::vector<std::shared_ptr<DecodedAsset>>;

  ContentLibrary() = default;
  explicit ContentLibrary(std::shared_ptr<const ContentSource> source) { Mount(std::move(source)); }
  ContentLibrary(const ContentLibrary&) = delete;
  ContentLibrary& operator=(const ContentLibrary&) = delete;

  // A later source hides the files of earlier ones.
  void Mount(std::shared_ptr<const ContentSource> source) { sources_.push_back(std::move(source)); }
  void UnmountAll() { sources_.clear(); }
  // The path of the file that has this location and extension.
  std::optional<std::string> Locate(std::string_view location, std::string_view extension) const;
  std::optional<Bytes> TryRead(std::string_view path) const;
  Bytes Read(std::string_view path) const;
  // See ContentSource.
  std::function<Bytes()> Reader(std::string_view path) const;

  // `type` is a kind of Asset; SceneObject or a component for a template; or Asset or Object for whatever is there.
  // Nil when there is no such file. A bad file is a FormatError that names it.
  Value TryLoad(std::string_view location, const Type& type);
  // A missing file is a FileNotFoundError.
  Value Load(std::string_view location, const Type& type);

  template <std::derived_from<Asset> T>
  std::shared_ptr<T> TryLoad(std::string_view location) {
    return std::dynamic_pointer_cast<T>(TryLoadAsset(location, ClassType<T>()));
  }
  template <std::derived_from<Asset> T>
  std::shared_ptr<T> Load(std::string_view location) {
    auto asset = TryLoad<T>(location);
    if (!asset) ThrowMissing(location, ClassType<T>());
    return asset;
  }
  // A tree that belongs to no scene and never runs: pass it to Instantiate.
  Ref<SceneObject> TryLoadTemplate(std::string_view location);
  Ref<SceneObject> LoadTemplate(std::string_view location);

  // Begins to read and decode on other threads what a load of this location will need, with the pictures that a
  // template or a scene names. A load takes from the result what is done, as long as somebody holds it, and does the
  // rest itself.
  DecodedAssets DecodeAhead(std::string_view location, const Type& type);
  // Whether a thread is still at work on what has been unloaded, though nobody holds the result.
  bool IsDecodingUnloaded() const;

  // Forgets the assets that nobody else holds.
  void UnloadUnused();
  // Forgets every asset and destroys the templates, so that the next load reads the files again.
  void UnloadAll();

 private:
  [[noreturn]] static void ThrowMissing(std::string_view location, const Type& type);
  std::shared_ptr<Asset> TryLoadAsset(std::string_view location, const Type& type);
  std::shared_ptr<Asset> TryLoadPart(std::string_view location, std::string_view name, const Type& type);
  std::shared_ptr<Asset> Import(const std::string& path, const Importer& importer);
  // The source whose file of that path counts; null when there is none.
  const ContentSource* FindSource(std::string_view path) const;
  // The bytes are read here unless other threads have read or decoded the file ahead.
  ImportedFile TakeFile(const std::string& path, const Importer& importer);
  template <class Make>
  auto WhileLoading(const std::string& path, const void* kind, Make make);

  std::vector<std::shared_ptr<const ContentSource>> sources_;
  std::map<std::pair<std::string, const Importer*>, std::shared_ptr<Asset>> assets_;
  std::map<std::string, Ref<SceneObject>> templates_;
  std::map<std::string, std::weak_ptr<DecodedAsset>> decoded_;  // By path, for one import each.
  std::vector<std::weak_ptr<DecodedAsset>> unloaded_;           // What was in there when all was unloaded.
  std::vector<std::pair<std::string, const void*>> loading_;
};

// The content that is built into the application: its first scene, its shaders, its fonts.
class Resources {
 public:
  static ContentLibrary& Library();

  template <class T>
  static std::shared_ptr<T> Load(std::string_view location) {
    return Library().Load<T>(location);
  }
  template <class T>
  static std::shared_ptr<T> TryLoad(std::string_view location) {
    return Library().TryLoad<T>(location);
  }
};

}  // namespace Engine
