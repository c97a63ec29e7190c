// What is made from a content file and shared by all who use it: a texture, a font, a clip. A clone shares it too.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/reflect/value.h"

namespace Engine {

class ContentLibrary;

class Asset : public std::enable_shared_from_this<Asset> {
 public:
  virtual ~Asset() = default;

  // Of a loaded asset, its file's name up to the first dot.
  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  // What "location#name" chooses from, such as the sprites of an atlas.
  virtual std::vector<std::shared_ptr<Asset>> SubAssets() const { return {}; }

 private:
  std::string name_;
};

class TextAsset final : public Asset {
 public:
  explicit TextAsset(Bytes bytes = {}) : bytes_(std::move(bytes)) {}

  const Bytes& GetBytes() const { return bytes_; }
  // Without a byte order mark.
  std::string_view Text() const;

 private:
  Bytes bytes_;
};

// The file that an importer is given, and may take apart. `library` loads what the file refers to.
struct ImportedFile {
  // Fills a described object from the file's JSON, in which other assets are written as their locations.
  void ReadJsonInto(const Value& object) const;

  ContentLibrary& library;
  std::string path;
  Bytes bytes;
  // What an importer's `decode` has made of the bytes, which may be gone then. Null when there is none.
  std::shared_ptr<Asset> decoded;
};

// The attribute of an asset's type that says how to make one. Its errors get the file's path added.
//
//   types.Class<Font, Asset>("Engine.Font").With(Importer{{".ttf", ".otf"}, &ImportFont})
struct Importer {
  std::vector<std::string_view> extensions;
  std::shared_ptr<Asset> (*import)(ImportedFile& file);
  // The slow part, if it needs nothing but the bytes: other threads can do it ahead. Another type's importer of such a
  // file may then get the result, too, in place of the bytes.
  std::shared_ptr<Asset> (*decode)(std::string_view bytes) = nullptr;
};

}  // namespace Engine
