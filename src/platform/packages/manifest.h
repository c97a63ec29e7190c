// One version of a package: its content files, and the bundles that hold them. docs/packages.md gives the format.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// The names of a package's files. They are the same in the application, in the cache and on a server.
namespace PackageFiles {

// Below the content directory it holds a folder for each built-in package; below the home directory it is the cache.
inline constexpr std::string_view kDefaultFolderName = "packages";
// The folder of the cache that holds the version markers, hash files and manifests.
inline constexpr std::string_view kManifestFolderName = "ManifestFiles";

std::string VersionFileName(std::string_view package);
std::string HashFileName(std::string_view package, std::string_view version);
std::string ManifestFileName(std::string_view package, std::string_view version);

// Raises ArgumentError unless the text is fit to be a package's name or version, and so part of a file's name.
void CheckName(std::string_view name);
// SHA-256 in hexadecimal: a bundle's name, and the whole of a hash file.
std::string HashOf(std::string_view bytes);

}  // namespace PackageFiles

struct Bundle {
  std::string FileName() const { return hash + ".bundle"; }

  std::string name;  // The content folder that it was made from.
  std::string hash;
  int64_t size = 0;
  std::vector<std::string> tags;
  bool on_demand = false;  // Scripts download it before they use it; they count on every other bundle being there.
};

struct PackedFile {
  std::string path;
  uint32_t bundle = 0;
  int64_t offset = 0;
  int64_t size = 0;
  std::vector<uint32_t> dependencies;  // The other bundles that loading it reads, however indirectly.
};

struct Manifest {
  // Raises FormatError unless the text matches its hash file and all that it says is consistent and safe to act on.
  static Manifest Parse(std::string_view text, std::string_view hash_file);
  std::string ToJson() const;

  const PackedFile* FindFile(std::string_view path) const;
  // A location is a path with or without its extension, and perhaps "#part"; several files may share one.
  std::vector<const PackedFile*> FilesAt(std::string_view location) const;

  // These name each stored bundle once, also where two folders have the same bytes.
  std::vector<Bundle> AllBundles() const;
  // Those that are not on demand, and those of this location.
  std::vector<Bundle> RequiredBundles(std::string_view location) const;
  std::vector<Bundle> BundlesTagged(std::span<const std::string> tags) const;
  // With the dependencies.
  std::vector<Bundle> BundlesFor(std::string_view location) const;

  std::string package;
  std::string version;
  std::vector<Bundle> bundles;
  std::vector<PackedFile> files;  // Sorted by path.
};

}  // namespace Engine
