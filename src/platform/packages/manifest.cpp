#include "platform/packages/manifest.h"

#include <algorithm>

#include "platform/base/digest.h"
#include "platform/base/json.h"
#include "platform/base/ordered_map.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

constexpr int32_t kFormat = 1;
// Far beyond any real bundle, and small enough that sums of sizes cannot overflow.
constexpr int64_t kMaxBundleSize = int64_t{1} << 36;

void Require(bool condition, std::string_view fault) {
  if (!condition) throw FormatError(Format("the manifest {0}", fault));
}

const Json& ArrayMember(const Json& object, std::string_view name) {
  static const Json empty = Json::array();
  const Json* member = FindMember(object, name);
  Require(!member || member->is_array(), "has a member that should be a list");
  return member ? *member : empty;
}

Bundle ReadBundle(const Json& json) {
  Bundle bundle{RequiredMember<std::string>(json, "name"), RequiredMember<std::string>(json, "hash"),
                RequiredMember<int64_t>(json, "size")};
  Require(bundle.hash.size() == 64 && Text::Trim(bundle.hash, "0123456789abcdef").empty(),
          "names a bundle by something other than a hash");
  Require(bundle.size >= 0 && bundle.size <= kMaxBundleSize, "has a bundle of an impossible size");
  for (const Json& tag : ArrayMember(json, "tags")) {
    Require(tag.is_string(), "has a tag that is no text");
    bundle.tags.push_back(tag);
  }
  bundle.on_demand = OptionalMember<bool>(json, "onDemand").value_or(false);
  return bundle;
}

PackedFile ReadFile(const Json& json, const std::vector<Bundle>& bundles) {
  PackedFile file{RequiredMember<std::string>(json, "path"), RequiredMember<uint32_t>(json, "bundle"),
                  RequiredMember<int64_t>(json, "offset"), RequiredMember<int64_t>(json, "size")};
  Require(Paths::StaysInside(file.path), "has a path that leaves the package");
  Require(file.bundle < bundles.size(), "puts a file in an unknown bundle");
  Require(file.offset >= 0 && file.size >= 0 && file.size <= bundles[file.bundle].size - file.offset,
          "puts a file outside its bundle");
  for (const Json& needed : ArrayMember(json, "needs")) {
    Require(needed.is_number_unsigned() && needed.get<uint64_t>() < bundles.size(), "depends on an unknown bundle");
    file.dependencies.push_back(needed);
  }
  return file;
}

std::vector<Bundle> Distinct(std::vector<Bundle> bundles) {
  OrderedSet<std::string> seen;
  std::erase_if(bundles, [&](const Bundle& bundle) { return !seen.Add(bundle.hash); });
  return bundles;
}

auto FirstFrom(const std::vector<PackedFile>& files, std::string_view path) {
  return std::ranges::lower_bound(files, path, std::less(), &PackedFile::path);
}

}  // namespace

namespace PackageFiles {

std::string VersionFileName(std::string_view package) { return Format("{0}.version", package); }

std::string HashFileName(std::string_view package, std::string_view version) {
  return Format("{0}_{1}.hash", package, version);
}

std::string ManifestFileName(std::string_view package, std::string_view version) {
  return Format("{0}_{1}.manifest", package, version);
}

void CheckName(std::string_view name) {
  if (name.empty() || name.starts_with('.') || Text::PercentEncode(name) != name) {
    throw ArgumentError(Format("\"{0}\" cannot be a package's name or version: use letters, digits and -._", name));
  }
}

std::string HashOf(std::string_view bytes) { return Text::ToHex(Sha256(bytes)); }

}  // namespace PackageFiles

Manifest Manifest::Parse(std::string_view text, std::string_view hash_file) {
  Require(PackageFiles::HashOf(text) == Text::Trim(hash_file), "does not match its hash file");
  const Json json = ParseJson(text, "the manifest");
  Require(RequiredMember<int32_t>(json, "format") == kFormat, "is of a format that this program does not know");
  Manifest manifest{RequiredMember<std::string>(json, "package"), RequiredMember<std::string>(json, "version")};
  for (const Json& bundle : ArrayMember(json, "bundles")) manifest.bundles.push_back(ReadBundle(bundle));
  for (const Json& file : ArrayMember(json, "files")) manifest.files.push_back(ReadFile(file, manifest.bundles));
  Require(std::ranges::adjacent_find(manifest.files, std::greater_equal(), &PackedFile::path) == manifest.files.end(),
          "does not list its files once each, in order");
  return manifest;
}

std::string Manifest::ToJson() const {
  Json json = {{"format", kFormat}, {"package", package}, {"version", version}};
  for (const Bundle& bundle : bundles) {
    Json& entry =
        json["bundles"].emplace_back(Json{{"name", bundle.name}, {"hash", bundle.hash}, {"size", bundle.size}});
    if (!bundle.tags.empty()) entry["tags"] = bundle.tags;
    if (bundle.on_demand) entry["onDemand"] = true;
  }
  for (const PackedFile& file : files) {
    Json& entry = json["files"].emplace_back(
        Json{{"path", file.path}, {"bundle", file.bundle}, {"offset", file.offset}, {"size", file.size}});
    if (!file.dependencies.empty()) entry["needs"] = file.dependencies;
  }
  return DumpJson(json);
}

const PackedFile* Manifest::FindFile(std::string_view path) const {
  const auto file = FirstFrom(files, path);
  return file != files.end() && file->path == path ? &*file : nullptr;
}

std::vector<const PackedFile*> Manifest::FilesAt(std::string_view location) const {
  location = Text::SplitOnce(location, "#").first;
  std::vector<const PackedFile*> found;
  if (const PackedFile* exact = FindFile(location)) found.push_back(exact);
  const std::string stem = std::string(location) + ".";
  for (auto file = FirstFrom(files, stem); file != files.end() && file->path.starts_with(stem); ++file) {
    if (file->path.find('/', stem.size()) == std::string::npos) found.push_back(&*file);
  }
  return found;
}

std::vector<Bundle> Manifest::AllBundles() const { return Distinct(bundles); }

std::vector<Bundle> Manifest::RequiredBundles(std::string_view location) const {
  std::vector<Bundle> required = BundlesFor(location);
  std::ranges::copy_if(bundles, std::back_inserter(required), [](const Bundle& bundle) { return !bundle.on_demand; });
  return Distinct(std::move(required));
}

std::vector<Bundle> Manifest::BundlesTagged(std::span<const std::string> tags) const {
  std::vector<Bundle> tagged;
  for (const Bundle& bundle : bundles) {
    if (std::ranges::find_first_of(bundle.tags, tags) != bundle.tags.end()) tagged.push_back(bundle);
  }
  return Distinct(std::move(tagged));
}

std::vector<Bundle> Manifest::BundlesFor(std::string_view location) const {
  std::vector<Bundle> needed;
  for (const PackedFile* file : FilesAt(location)) {
    needed.push_back(bundles[file->bundle]);
    for (const uint32_t dependency : file->dependencies) needed.push_back(bundles[dependency]);
  }
  return Distinct(std::move(needed));
}

}  // namespace Engine
