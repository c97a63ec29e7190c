/*
 * Wraps the platform's file calls and makes missing parent folders before it writes, copies or
 * moves. Failure shows in different ways: the readers return nothing for an absent file, while
 * MoveFile, DeleteFile, DeleteDirectory and CreateFile log a platform error and return false or
 * null. The remaining writers and copiers let errors through to the caller. An optional path that
 * is absent or empty counts as naming nothing. Behind FileList::Walk, a FileWalk holds the state
 * of a walk through a folder tree.
 */
#include "core/kit/quasi/file_utility.h"

#include <ranges>

#include "core/kit/logging/lumo_log.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

using namespace Engine;

namespace LumoKit::Quasi {
namespace {

bool IsGiven(FileUtility::OptionalPath path) { return path && !path->empty(); }

void RequireDirectory(std::string_view path) {
  if (!Files::DirectoryExists(path)) throw FileNotFoundError(Format("There is no folder {0}", path));
}

// Gives one file path per call, and nothing at the end. The stacks stand in for recursion, so a
// folder is listed only when the walk reaches it. A folder's own files come first, then each
// subfolder with all that lies below it.
class FileWalk {
 public:
  explicit FileWalk(std::string folder) : folders_{std::move(folder)} {}

  std::optional<std::string> operator()() {
    // Loops because a folder may hold no files: it goes on until one yields a file or no folder is
    // left.
    while (files_.empty() && !folders_.empty()) {
      const std::string folder = Pop(folders_);
      Push(files_, folder, Files::List(folder));
      Push(folders_, folder, Files::ListDirectories(folder));
    }
    return files_.empty() ? std::nullopt : std::optional(Pop(files_));
  }

 private:
  using Stack = std::vector<std::string>;

  static void Push(Stack& stack, std::string_view folder, const std::vector<std::string>& names) {
    // Pop takes from the back, so the names go in reversed: "a", "b" are pushed as "b", "a" and
    // come out as "a", "b".
    for (const std::string& name : names | std::views::reverse) stack.push_back(Paths::Combine(folder, name));
  }
  static std::string Pop(Stack& stack) {
    std::string top = std::move(stack.back());
    stack.pop_back();
    return top;
  }

  Stack folders_;
  Stack files_;
};

}  // namespace

void FileStream::Write(std::string_view bytes) {
  // A stream is just a path, and having none means closed. Each write is an append of its own.
  if (!path_) throw InvalidOperationError("The file is closed");
  Files::Append(*path_, bytes);
}

Delegate<std::optional<std::string>()> FileList::Walk() const { return FileWalk(folder); }

std::optional<std::string> FileUtility::ReadString(Path file) {
  return Files::Exists(file) ? std::optional(Files::ReadText(file)) : std::nullopt;
}

std::optional<Bytes> FileUtility::ReadAllBytes(Path file) {
  return Files::Exists(file) ? std::optional(Files::Read(file)) : std::nullopt;
}

void FileUtility::WriteBytes(Path file, std::string_view data) {
  CreateParentDirectoryIfNeed(file);
  Files::Write(file, data);
}

void FileUtility::WriteAllLines(Path file, const std::vector<std::string>& lines) {
  // The last line gets its line break too. Without the special case, an empty list would write one
  // blank line instead of an empty file.
  WriteBytes(file, lines.empty() ? "" : Text::Join("\n", lines) + "\n");
}

void FileUtility::CreateDirectory(Path path, bool path_is_file) {
  // With path_is_file, "x/y.txt" makes the folder "x"; without it, the whole path is taken as the
  // folder.
  const std::string folder = path_is_file ? Paths::Directory(path) : std::string(path);
  if (folder.empty()) throw ArgumentError(Format("The path \"{0}\" names no folder", path));
  Files::CreateDirectories(folder);
}

void FileUtility::CreateParentDirectoryIfNeed(Path file) { CreateDirectory(file, true); }

void FileUtility::DirectoryDelete(Path path) {
  // A missing folder is no error here, unlike in DeleteDirectory, but a failed deletion reaches
  // the caller.
  if (Files::DirectoryExists(path)) Files::DeleteDirectory(path);
}

void FileUtility::CopyFile(Path from, Path to, bool overwrite) {
  CreateParentDirectoryIfNeed(to);
  // Files::Copy is not told about `overwrite`, so the rule is enforced here. The parent folder has
  // been made by then, even if the copy is refused.
  if (!overwrite && Files::Exists(to)) throw IoError(Format("The file {0} exists already", to));
  Files::Copy(from, to);
}

// Copies the files of a folder before it descends into the subfolders. The first error ends the
// whole copy, and what was copied before it stays.
void FileUtility::CopyDirContentIntoDestDirectory(Path src_dir, Path dst_dir, bool overwrite) {
  RequireDirectory(src_dir);
  // The added slash keeps siblings apart: "/a/bc" begins with "/a/b" but not with "/a/b/".
  // Absolute paths make a relative and a full spelling comparable.
  if (Paths::Absolute(dst_dir).starts_with(Paths::Absolute(src_dir) + "/")) {
    throw ArgumentError(Format("Copying {0} into a folder inside it would never end", src_dir));
  }
  CreateDirectory(dst_dir);
  for (const std::string& name : Files::List(src_dir)) {
    CopyFile(Paths::Combine(src_dir, name), Paths::Combine(dst_dir, name), overwrite);
  }
  for (const std::string& name : Files::ListDirectories(src_dir)) {
    CopyDirContentIntoDestDirectory(Paths::Combine(src_dir, name), Paths::Combine(dst_dir, name), overwrite);
  }
}

void FileUtility::CopySpecifyFile(Path file, Path init_folder, Path target_folder) {
  // Only the length of init_folder is used, so `file` must begin with it. With "in/" and the
  // target "out", "in/x/a.txt" is copied to "out/x/a.txt".
  const size_t prefix = Text::Length(init_folder);
  if (Text::Length(file) < prefix) throw OutOfRangeError(Format("The path {0} is shorter than {1}", file, init_folder));
  const Path relative = Text::Substring(file, prefix);
  // Nothing is left when the two are equally long, and then nothing is copied. A file that exists
  // at the target raises IoError.
  if (!relative.empty()) CopyFile(file, Format("{0}/{1}", target_folder, relative), false);
}

bool FileUtility::MoveFile(OptionalPath src_file, OptionalPath dst_file) {
  if (!IsGiven(src_file) || !IsGiven(dst_file)) return false;
  try {
    // Checked before the parent folder is made, so that a missing source leaves no new folder
    // behind.
    if (!Files::Exists(*src_file)) throw FileNotFoundError("There is no such file");
    CreateParentDirectoryIfNeed(*dst_file);
    // The move itself replaces the destination, and leaves a file that is moved onto itself.
    Files::Move(*src_file, *dst_file);
    return true;
  } catch (const Error& error) {
    LumoLog::ErrorFormat("FileUtility.MoveFile failed : {0} {1} {2}", src_file, dst_file, error.Message());
    return false;
  }
}

bool FileUtility::DeleteFile(OptionalPath file) {
  try {
    // A file that is not there gives false without a warning; only a raised error is logged.
    return IsFileExist(file) && Files::Delete(*file);
  } catch (const Error& error) {
    LumoLog::WarningFormat("FileUtility.DeleteFile failed : {0} {1}", file, error.Message());
    return false;
  }
}

bool FileUtility::DeleteDirectory(Path path) {
  try {
    // Raised inside the try, so a missing folder ends as a warning and false.
    RequireDirectory(path);
    return Files::DeleteDirectory(path);
  } catch (const Error& error) {
    LumoLog::WarningFormat("FileUtility.DeleteDirectory failed : {0} {1}", path, error.Message());
    return false;
  }
}

std::shared_ptr<FileStream> FileUtility::CreateFile(OptionalPath file) {
  if (!IsGiven(file)) return nullptr;
  try {
    // Writing no bytes makes the file or empties an existing one, so that the stream's appends
    // begin at its start.
    WriteBytes(*file, {});
    return std::make_shared<FileStream>(std::string(*file));
  } catch (const Error& error) {
    LumoLog::WarningFormat("CreateFile Failed : {0} {1}", file, error.Message());
    return nullptr;
  }
}

int64_t FileUtility::GetFileSize(Path file) { return Files::Size(file); }
bool FileUtility::IsFileExist(OptionalPath path) { return IsGiven(path) && Files::Exists(*path); }
bool FileUtility::IsDirectoryExist(OptionalPath path) { return IsGiven(path) && Files::DirectoryExists(*path); }

void FileUtility::RemoveAttribute(Path file, int32_t attributes) {
  // Only the read-only bit has an effect; other bits are ignored.
  if ((attributes & kReadOnly) != 0 && Files::Exists(file)) Files::MakeWritable(file);
}

std::string FileUtility::GetFileName(Path path) { return Paths::FileName(path); }
std::string FileUtility::GetExtension(Path path) { return Paths::Extension(path); }
std::string FileUtility::GetDirectoryNameSafe(Path file) { return Paths::Directory(file); }

std::string FileUtility::ReplaceExtension(Path file, std::string_view extension) {
  // The extension is appended as given, and no dot is added.
  return Paths::WithoutExtension(file).append(extension);
}

std::string FileUtility::PathCombine(std::string root, const std::vector<std::string>& segments) {
  for (const std::string& segment : segments) {
    // Adds a slash only where one is missing: "a" with "b" and "c" gives "a/b/c", and so does
    // "a/". An empty root gets none, so that a relative path does not become absolute.
    if (!root.empty() && !root.ends_with('/')) root += '/';
    root += segment;
  }
  return root;
}

void IoExt::MakeDirectory(std::string_view directory) { FileUtility::CreateDirectory(directory); }

void IoExt::MakeParentDirectory(std::string_view path) {
  // CreateDirectory raises ArgumentError for a path without a folder part, so such a path is
  // passed over here.
  if (!Paths::Directory(path).empty()) FileUtility::CreateParentDirectoryIfNeed(path);
}

}  // namespace LumoKit::Quasi
