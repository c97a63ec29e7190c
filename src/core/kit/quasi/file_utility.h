// File and folder operations for the scripts. Texts are UTF-8 without a byte order mark. Safe on any thread.
//
// Whatever writes a file makes its folder first, and raises ArgumentError for a path that names none. A failure is an
// IoError, except in the four operations that say that they log it.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/delegate.h"

namespace LumoKit::Quasi {

// A file that is open for writing. Each Write is on disk when it returns.
class FileStream {
 public:
  explicit FileStream(std::string path) : path_(std::move(path)) {}
  void Write(std::string_view bytes);
  void Close() { path_.reset(); }

 private:
  std::optional<std::string> path_;
};

// The paths of all files below a folder: its own first, then those of each subfolder, depth first.
struct FileList {
  // Begins a walk: each call of the result gives the next path, or nothing. A folder is read when the walk reaches it.
  Engine::Delegate<std::optional<std::string>()> Walk() const;

  std::string folder;
};

class FileUtility {
 public:
  using Path = std::string_view;
  using OptionalPath = std::optional<Path>;

  // The one attribute that this file system has.
  static constexpr int32_t kReadOnly = 1;

  // Nothing when the file is missing.
  static std::optional<std::string> ReadString(Path file);
  static std::optional<Engine::Bytes> ReadAllBytes(Path file);
  static void WriteString(Path file, std::string_view content) { WriteBytes(file, content); }
  static void WriteBytes(Path file, std::string_view data);
  static void WriteAllLines(Path file, const std::vector<std::string>& lines);

  static void CreateDirectory(Path path, bool path_is_file = false);
  static void CreateParentDirectoryIfNeed(Path file);
  // A missing folder is no failure.
  static void DirectoryDelete(Path path);

  static void CopyFile(Path from, Path to, bool overwrite);
  static void CopyDirContentIntoDestDirectory(Path src_dir, Path dst_dir, bool overwrite);
  // Copies `file` to where it would be if `init_folder`, with which it begins, were `target_folder`.
  static void CopySpecifyFile(Path file, Path init_folder, Path target_folder);

  // These log a failure, and give false or null. A failed move leaves both files as they were.
  static bool MoveFile(OptionalPath src_file, OptionalPath dst_file);
  static bool DeleteFile(OptionalPath file);
  static bool DeleteDirectory(Path path);
  static std::shared_ptr<FileStream> CreateFile(OptionalPath file);

  static int64_t GetFileSize(Path file);
  static bool IsFileExist(OptionalPath path);
  static bool IsDirectoryExist(OptionalPath path);
  static FileList GetFileList(std::string folder) { return {std::move(folder)}; }
  static void RemoveAttribute(Path file, int32_t attributes);
  static void RemoveReadonlyAttribute(Path file) { RemoveAttribute(file, kReadOnly); }

  static std::string GetFileName(Path path);
  // With its dot, as `extension` is below.
  static std::string GetExtension(Path path);
  static std::string GetDirectoryNameSafe(Path file);
  static std::string ReplaceExtension(Path file, std::string_view extension);
  // Puts a "/" before each segment, an empty one too, unless the text so far is empty or ends in one.
  static std::string PathCombine(std::string root, const std::vector<std::string>& segments);
};

class IoExt {
 public:
  static void MakeDirectory(std::string_view directory);
  // A bare file name does nothing.
  static void MakeParentDirectory(std::string_view path);
};

}  // namespace LumoKit::Quasi
