/*
 * Packs each folder of the content into one bundle and writes the bundles with a manifest, its
 * hash and a version file. PackContent checks the options and hands over to Packer, whose Run
 * first compiles all sources in memory, filling the manifest, the texts of the JSON files and the
 * bundles to write. It then checks the whole, works out the dependencies, and only after that
 * touches the output folder. The names gathered in `kept_` on the way decide what a shipping run
 * deletes at the end.
 */
#include "tools/pack/pack.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "config/schemas/table_schema.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/script/script_syntax.h"
#include "tools/pack/pack_rules.h"

namespace Pack {
namespace {

using namespace Engine;

constexpr std::string_view kTableSourceExtension = ".textproto";
constexpr std::string_view kBuildRecord = "BuildInfos.json";
constexpr std::string_view kApplicationRecord = "application.json";
constexpr std::string_view kUpdateFolder = "android_";
constexpr std::string_view kEntryScript = "lua/Bootstrap/main.lua";
// These files can be made again from the content, so the writes do not ask for durability.
constexpr WriteOptions kReproducible{.durable = false};

// Any text in a JSON file may be a location; those that turn out to be one are its dependencies.
void CollectTexts(const Json& json, std::set<std::string>& texts) {
  // A leading "@" is no part of the location, so a text with it and one without count as the same.
  if (json.is_string()) texts.emplace(Text::TrimStart(json.get_ref<const std::string&>(), "@"));
  if (!json.is_structured()) return;
  // Iterating over an object gives its values, so the names of members are not collected.
  for (const Json& element : json) CollectTexts(element, texts);
}

// A game whose revision is not positive never updates, and to a player who has 105, "0105" is nothing new.
bool IsRevision(std::string_view version) {
  // Text that is no number becomes 0 and fails the first test. "0105" parses to 105, which is
  // written "105" again and so fails the second.
  const int32_t number = TryParse<int32_t>(version).value_or(0);
  return number > 0 && ToText(number) == version;
}

// Holds the state of a single run. Run may be called only once, since it moves the manifest into
// its result, and the options must outlive the packer, which keeps a reference to them.
class Packer {
 public:
  explicit Packer(const Options& options) : options_(options), rules_(options.content) {}

  Result Run() {
    manifest_ = {options_.package, options_.version};
    // The map is sorted by folder, so the bundles get the same indices on each run over the same
    // folders.
    for (const auto& [folder, sources] : SourcesByFolder()) AddBundle(folder, sources);
    // Sorting brings equal paths together for the search below: "a/b.textproto" becomes
    // "a/b.bytes" and may meet a real "a/b.bytes". It must also come before FindDependencies,
    // which keeps pointers to the elements.
    std::ranges::sort(manifest_.files, {}, &PackedFile::path);
    if (const auto twin = std::ranges::adjacent_find(manifest_.files, {}, &PackedFile::path);
        twin != manifest_.files.end()) {
      throw FormatError(Format("{0} is both a file of the content and made from a table", twin->path));
    }
    if (ShipsTheGame()) Require(kBuildRecord);
    if (IsTheGame()) Require(kEntryScript);
    FindDependencies();
    // The text is final only now that the files have their dependencies. The comparison with a
    // published manifest, the file and its hash all use this one string.
    const std::string text = manifest_.ToJson();
    // A shipping run skips these checks, so it may replace a manifest of the same version.
    if (!options_.ship) {
      RefuseToReplace(text);
      if (IsTheGame()) {
        WarnOfNewerVersion();
        WarnOfAnotherFolder();
      }
    }

    // Whatever can refuse the content belongs above this line, because from here on the output
    // folder changes.
    WriteVersion(text);
    if (options_.ship) RemoveOtherVersions();
    Result result{std::move(manifest_), Narrow<int32_t>(new_bundles_.size())};
    for (const auto& [name, bytes] : new_bundles_) result.new_bytes += std::ssize(bytes);
    return result;
  }

 private:
  std::map<std::string, std::vector<std::string>> SourcesByFolder() const {
    RefuseLinksThatAreNotFollowed();
    std::map<std::string, std::vector<std::string>> folders;
    for (const std::string& path : Files::ListRecursive(options_.content)) {
      // Excluded files are passed over before the check of names, so they may be called anything.
      if (rules_.Excludes(path)) continue;
      if (!Paths::StaysInside(path) || !Text::IsValidUtf8(path) || Text::Contains(path, "#")) {
        throw FormatError(Format("{0}: a name must be UTF-8, with no backslash and no #", path));
      }
      // Subfolders get entries of their own: "a/x" goes to "a", and "a/b/y" to "a/b".
      folders[Paths::Directory(path)].push_back(path);
    }
    // This also catches a folder whose files are all excluded.
    if (folders.empty()) throw FileNotFoundError(Format("there is no content in {0}", options_.content));
    return folders;
  }

  // The listing passes over these, so the version would lack what the content seems to have.
  void RefuseLinksThatAreNotFollowed() const {
    // The iterator below would throw an error of its own for a folder that does not exist.
    if (!Files::DirectoryExists(options_.content)) return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(options_.content)) {
      if (!entry.is_symlink() || Files::Exists(entry.path().native())) continue;
      const std::string path = entry.path().lexically_relative(options_.content);
      if (!rules_.Excludes(path)) throw FormatError(Format("{0}: a link must lead to a file", path));
    }
  }

  // The path and the bytes that a source has in the package.
  std::pair<std::string, Bytes> Compile(const std::string& source) {
    Bytes bytes = Files::Read(Paths::Combine(options_.content, source));
    try {
      if (source.ends_with(kTableSourceExtension)) {
        // "config/items.textproto" is encoded as the table "items" and packed as
        // "config/items.bytes".
        return {Paths::WithoutExtension(source) + ".bytes", gen::conf::EncodeTable(Paths::Stem(source), bytes)};
      }
      // The JSON is parsed for its texts, and the bytes are packed as they are. The key is the
      // source's path, which a JSON file keeps in the package, so FindDependencies can look it up
      // by the packed path.
      if (source.ends_with(".json")) CollectTexts(ParseJson(bytes), texts_[source]);
      if (source.ends_with(".lua")) CheckScriptSyntax(bytes);
      if (source == kBuildRecord && ShipsTheGame()) CheckBuildCode(ParseJson(bytes));
      return {source, std::move(bytes)};
    } catch (const Error& error) {
      // The source's path is put in front, since an error from a parser or the encoder need not
      // know which file it was given.
      throw FormatError(Format("{0}: {1}", source, error.Message()));
    }
  }

  bool IsTheGame() const { return options_.package == kDefaultPackage; }
  bool ShipsTheGame() const { return options_.ship && IsTheGame(); }

  void Require(std::string_view path) const {
    const PackedFile* file = manifest_.FindFile(path);
    if (!file || file->size == 0)
      throw FormatError(Format("{0} is missing, excluded or empty, so the game would not start", path));
    // Only a shipping run leaves on-demand bundles out, so only there does the tag matter.
    if (options_.ship && manifest_.bundles[file->bundle].on_demand)
      throw FormatError(Format("{0} is on demand, so the game would not start without a server", path));
  }

  // The game asks its built-in package for the version that the build record names.
  void CheckBuildCode(const Json& record) const {
    const auto code = RequiredMember<std::string>(record, "buildCode");
    if (code != options_.version) {
      throw FormatError(
          Format("buildCode is {0}, so the game would not start with version {1} shipped", code, options_.version));
    }
  }

  void AddBundle(const std::string& folder, const std::vector<std::string>& sources) {
    // Taken before the bundle is added, this is the position that it is about to get.
    const auto index = static_cast<uint32_t>(manifest_.bundles.size());
    Bytes packed;
    for (const std::string& source : sources) {
      const auto [path, bytes] = Compile(source);
      // The bytes gathered so far give the file's offset: sources of 10 and 5 bytes start at 0 and
      // 10, and the bundle has 15.
      manifest_.files.push_back({path, index, std::ssize(packed), std::ssize(bytes)});
      packed += bytes;
    }
    const std::vector<std::string> tags = rules_.TagsOf(folder);
    const Bundle& bundle = manifest_.bundles.emplace_back(folder, PackageFiles::HashOf(packed), std::ssize(packed),
                                                          tags, rules_.IsOnDemand(tags));
    // The bundle stays in the manifest, but its name is not kept, so RemoveOtherVersions deletes a
    // file of it that an earlier run left.
    if (options_.ship && bundle.on_demand) return;
    kept_.insert(bundle.FileName());
    // The bytes are compared, and not just the name, so a file that was cut short is written
    // again. Two folders with equal bytes share one file name and thus one entry, which counts
    // once in the result.
    if (Files::TryRead(OutPath(bundle.FileName())) != packed) new_bundles_[bundle.FileName()] = std::move(packed);
  }

  // Walks back from each bundle's files to all that refer to them, however indirectly.
  void FindDependencies() {
    std::map<const PackedFile*, std::vector<PackedFile*>> referrers;
    for (PackedFile& file : manifest_.files) {
      const auto texts = texts_.find(file.path);
      if (texts == texts_.end()) continue;
      for (const std::string& text : texts->second) {
        // A text that is no location finds no files and adds nothing.
        for (const PackedFile* target : manifest_.FilesAt(text)) referrers[target].push_back(&file);
      }
    }
    std::vector<std::vector<const PackedFile*>> files_of(manifest_.bundles.size());
    for (const PackedFile& file : manifest_.files) files_of[file.bundle].push_back(&file);
    // If a.json in bundle 0 names b.json in bundle 1, which names c.json in bundle 2, the walk
    // from bundle 1 gives a.json the dependency 1, and the walk from bundle 2 gives b.json and
    // a.json the dependency 2. Each list is therefore in ascending order.
    for (uint32_t bundle = 0; bundle < files_of.size(); ++bundle) {
      std::set<const PackedFile*> seen;
      for (std::vector<const PackedFile*>& open = files_of[bundle]; !open.empty();) {
        const auto found = referrers.find(open.back());
        open.pop_back();
        if (found == referrers.end()) continue;
        for (PackedFile* referrer : found->second) {
          // This ends the walk where files refer to each other, and keeps a bundle from entering a
          // file's list twice.
          if (!seen.insert(referrer).second) continue;
          open.push_back(referrer);
          // A referrer inside the bundle itself gets no dependency, but the walk still goes on
          // through it, as files elsewhere may refer to it.
          if (referrer->bundle != bundle) referrer->dependencies.push_back(bundle);
        }
      }
    }
  }

  std::string OutPath(const std::string& name) const { return Paths::Inside(options_.out, name); }

  // Players who have a version never ask for it again.
  void RefuseToReplace(std::string_view text) const {
    const auto published = Files::TryRead(OutPath(PackageFiles::ManifestFileName(options_.package, options_.version)));
    // An equal manifest passes, so the same version can be packed again over its own output.
    if (published && *published != text) {
      throw ArgumentError(Format("{0} {1} is published in {2} already, with other content: give this one a new version",
                                 options_.package, options_.version, options_.out));
    }
  }

  void WarnOfNewerVersion() const {
    int32_t newest = 0;
    for (const std::string& name : Files::List(options_.out)) {
      // The stem "Default_105" gives 105, and anything without a number gives 0. Building the file
      // name again from that number then rules out other packages, other kinds of file and numbers
      // with leading zeros.
      const int32_t version = TryParse<int32_t>(Text::SplitOnce(Paths::Stem(name), "_").second).value_or(0);
      if (name == PackageFiles::ManifestFileName(options_.package, ToText(version))) newest = std::max(newest, version);
    }
    // Parse cannot fail here: this runs for the game's own package only, whose version PackContent
    // has checked with IsRevision.
    if (newest <= Parse<int32_t>(options_.version)) return;
    Log::Warning(Format("{0} {1} is published already, and players who have it will not take the lower {2}",
                        options_.package, newest, options_.version));
  }

  // The game looks for updates in the folder of its own major and minor version only.
  void WarnOfAnotherFolder() const {
    const std::string folder = Paths::FileName(Paths::Absolute(options_.out));
    const auto record = Files::TryRead(Paths::Combine(options_.content, kApplicationRecord));
    if (!folder.starts_with(kUpdateFolder) || !record) return;
    const std::string version = OptionalMember<std::string>(ParseJson(*record), "version").value_or("");
    // The dots make whole numbers compare: version "1.20.3" does not match the folder
    // "android_1.2", because "1.20.3." does not start with "1.2.". Without them it would.
    if ((version + ".").starts_with(folder.substr(kUpdateFolder.size()) + ".")) return;
    Log::Warning(
        Format("players of version {0}, which application.json has, look for updates in {1}<major>.<minor>, "
               "and not in {2}",
               version, kUpdateFolder, folder));
  }

  // Each file comes after all that it refers to, so a server can serve the folder while it is being written.
  void WriteVersion(std::string_view text) {
    for (const auto& [name, bytes] : new_bundles_) Files::Write(OutPath(name), bytes, kReproducible);
    Write(PackageFiles::ManifestFileName(options_.package, options_.version), text);
    Write(PackageFiles::HashFileName(options_.package, options_.version), PackageFiles::HashOf(text));
    // This name holds no version, so each run overwrites the file of the one before, and that is
    // what announces the new version.
    Write(PackageFiles::VersionFileName(options_.package), options_.version);
  }

  void Write(const std::string& name, std::string_view bytes) {
    // The name is kept even if the file is up to date and not written, or a shipping run would
    // delete it.
    kept_.insert(name);
    if (Files::TryRead(OutPath(name)) != bytes) Files::Write(OutPath(name), bytes, kReproducible);
  }

  void RemoveOtherVersions() const {
    // Runs after WriteVersion, which adds the manifest and its hash to the kept names. Files with
    // other endings stay, whatever they are.
    for (const std::string& name : Files::List(options_.out)) {
      const bool ours = name.ends_with(".bundle") || name.ends_with(".manifest") || name.ends_with(".hash");
      if (ours && !kept_.contains(name)) Files::Delete(Paths::Combine(options_.out, name));
    }
  }

  const Options& options_;
  PackRules rules_;
  Manifest manifest_;
  std::map<std::string, std::set<std::string>> texts_;  // By the path of a JSON file.
  std::set<std::string> kept_;                          // The names of this version's files.
  std::map<std::string, Bytes> new_bundles_;            // By name. They wait here until nothing is left to refuse.
};

}  // namespace

Result PackContent(const Options& options) {
  // Both names become parts of file names in the output folder, so they are checked before
  // anything else.
  PackageFiles::CheckName(options.package);
  PackageFiles::CheckName(options.version);
  if (options.package == kDefaultPackage && !IsRevision(options.version)) {
    throw ArgumentError(
        Format("the version of {0} must be a positive 32-bit integer with no leading zero, and \"{1}\" is none",
               kDefaultPackage, options.version));
  }
  // With the slashes "/a/content-out" does not count as inside "/a/content", while the content
  // folder itself does. Output in there would be packed as content by the next run.
  if ((Paths::Absolute(options.out) + "/").starts_with(Paths::Absolute(options.content) + "/")) {
    throw ArgumentError("the output folder must not lie inside the content");
  }
  return Packer(options).Run();
}

}  // namespace Pack
