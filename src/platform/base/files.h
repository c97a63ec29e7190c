// The one file layer. A failure raises IoError (FileNotFoundError for what is missing) with the path and the reason.
// A file is written beside its place and then renamed, so a reader or a crash sees the old one or the new, never a
// part. Only an ordinary file is ever replaced, never a device or a pipe. Whatever writes a file makes the folders
// above it. Safe on any thread.
#pragma once

#include <cerrno>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/errors.h"

namespace Engine {

// The system has no file descriptor or no memory left, which says nothing about the file.
LUMO_ERROR(OutOfResourcesError, IoError);

struct WriteOptions {
  bool owner_only = false;
  // Waits until the disk has the bytes, so that they survive a power cut. Turn it off for what can be made again.
  bool durable = true;
};

enum class FileOperation { Read, Write, Move, Delete, CreateDirectory, List };

class Files {
 public:
  static Bytes Read(std::string_view path);
  // Nothing when the file is missing; other failures still raise.
  static std::optional<Bytes> TryRead(std::string_view path);
  // Without a byte order mark.
  static std::string ReadText(std::string_view path);
  // Exactly these bytes: a file that ends sooner is an error.
  static Bytes ReadRange(std::string_view path, int64_t offset, size_t size);
  // For files too large to hold.
  static void ReadInPieces(std::string_view path, const std::function<void(std::string_view piece)>& take);

  static void Write(std::string_view path, std::string_view bytes, WriteOptions options = {});
  // Adds to the file in place, making it if need be. It does not wait for the disk.
  static void Append(std::string_view path, std::string_view bytes, bool owner_only = false);
  // These two replace a file that is at `to`. Move takes a folder as well.
  static void Move(std::string_view from, std::string_view to);
  static void Copy(std::string_view from, std::string_view to, WriteOptions options = {});
  // False when there was nothing to delete.
  static bool Delete(std::string_view path);
  // Lets the owner write it.
  static void MakeWritable(std::string_view path);

  // Exists is true for files only.
  static bool Exists(std::string_view path);
  static bool DirectoryExists(std::string_view path);
  static int64_t Size(std::string_view path);
  // The bytes that may still be written on the disk that holds `path`, or would hold it.
  static int64_t FreeSpace(std::string_view path);

  static void CreateDirectories(std::string_view path);
  // With all that it holds. False when there was nothing to delete.
  static bool DeleteDirectory(std::string_view path);
  // Sorted paths relative to `directory`, none if it is missing: its files, its folders, or all the files below it.
  static std::vector<std::string> List(std::string_view directory);
  static std::vector<std::string> ListDirectories(std::string_view directory);
  static std::vector<std::string> ListRecursive(std::string_view directory);

  // For what was written without waiting: waits until the disk has this file's bytes, or this folder's names.
  static void SyncToDisk(std::string_view path);
  // The same for all that anybody has written to the disk that holds `path`: one wait in place of thousands.
  static void SyncWholeDisk(std::string_view path);

  // While one lives, its function is asked before each operation, and the operation fails if it answers true.
  // A stored file takes a Write for each piece and then a Move, all under the file's final path.
  class FailureHook {
   public:
    using ShouldFail = std::function<bool(FileOperation operation, std::string_view path)>;

    explicit FailureHook(ShouldFail should_fail, int error = EIO);
    // Fails the n-th operation from now that changes the disk, counting from 1.
    explicit FailureHook(int32_t nth_change);
    FailureHook(const FailureHook&) = delete;
    FailureHook& operator=(const FailureHook&) = delete;
    ~FailureHook();

    int32_t Failures() const;

   private:
    friend void CheckFileOperation(FileOperation operation, std::string_view path);

    ShouldFail should_fail_;
    int error_;
    FailureHook* previous_;
    int32_t failures_ = 0;
  };
};

// Reads a file piece by piece, as it was opened: not one that takes its place meanwhile.
class FileReader {
 public:
  explicit FileReader(std::string_view path);
  FileReader(const FileReader&) = delete;
  FileReader& operator=(const FileReader&) = delete;
  ~FileReader();

  // Fills the buffer, except at the end of the file. Gives the number of bytes.
  size_t Read(std::span<char> buffer);

 private:
  std::string path_;
  int descriptor_;
};

// Writes a file piece by piece. It appears at its path with Commit; without that, nothing is left behind.
class FileWriter {
 public:
  // Of the file that is being written. Only a process that is killed leaves one behind.
  static constexpr std::string_view kDraftExtension = ".draft";
  // Whether the file has the name of such a draft, and no other process is still writing it.
  static bool IsAbandonedDraft(std::string_view name);

  explicit FileWriter(std::string_view path, WriteOptions options = {});
  FileWriter(const FileWriter&) = delete;
  FileWriter& operator=(const FileWriter&) = delete;
  ~FileWriter();

  void Write(std::string_view bytes);
  // Ends the writing and waits for the disk, so that Commit, which would do it too, only puts the file in its place.
  void Finish();
  void Commit();

 private:
  std::string path_;
  std::string draft_path_;
  bool durable_;
  int descriptor_ = -1;
};

}  // namespace Engine
