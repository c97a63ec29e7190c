/*
 * Reads, writes, moves, lists and deletes files through POSIX calls and std::filesystem, and turns
 * their error codes into typed errors in Fail. Write and Copy go through FileWriter, which fills a
 * draft beside the target, waits for the disk if asked, and renames the draft over the target in
 * Commit. CreateParent and CreateDirectories call each other to build missing folders from the top
 * down. CheckFileOperation stands before the main operations, so that the newest FailureHook can
 * make one fail; the hooks form a chain under one mutex that the whole process shares.
 */
#include "platform/base/files.h"

#include <algorithm>
#include <atomic>
#include <climits>
#include <csignal>
#include <filesystem>
#include <memory>
#include <mutex>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/base/checked.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

namespace fs = std::filesystem;

constexpr size_t kPieceSize = 256 * 1024;

// Recursive because the hook's function runs with the lock held and may itself call Failures,
// which locks again.
std::recursive_mutex hook_mutex;
Files::FailureHook* current_hook = nullptr;

// ENOTDIR means that something above the path is a file and not a folder, so the path cannot exist
// either.
bool MeansMissing(int error) { return error == ENOENT || error == ENOTDIR; }
bool SaysNothingOfTheFile(int error) { return error == EMFILE || error == ENFILE || error == ENOMEM; }

// The default reads errno at the call, so nothing that may change errno should come between the
// failed system call and this one.
[[noreturn]] void Fail(std::string_view verb, std::string_view path, int error = errno) {
  const std::string message = Format("cannot {0} {1}: {2}", verb, path, std::generic_category().message(error));
  if (MeansMissing(error)) throw FileNotFoundError(message);
  if (SaysNothingOfTheFile(error)) throw OutOfResourcesError(message);
  throw IoError(message);
}

// The system would cut a path at a zero byte, and so work on another file than the one that was checked.
std::string Native(std::string_view path) {
  if (path.find('\0') != std::string_view::npos) throw IoError("a path holds a zero byte");
  return std::string(path);
}

// Any failure gives nothing, not only a missing file. A link is judged by what it points to.
std::optional<struct stat> TryStatus(std::string_view path) {
  struct stat status;
  if (stat(Native(path).c_str(), &status) != 0) return std::nullopt;
  return status;
}

struct stat Status(std::string_view path) {
  const auto status = TryStatus(path);
  if (!status) Fail("examine", path);
  return *status;
}

// Reads until the buffer is full or the file ends.
size_t Fill(int descriptor, std::span<char> buffer, std::string_view path) {
  size_t filled = 0;
  while (filled < buffer.size()) {
    const ssize_t count = read(descriptor, buffer.data() + filled, buffer.size() - filled);
    if (count == 0) break;
    // A signal may interrupt the read before any byte arrives; the loop then simply tries again.
    if (count < 0 && errno != EINTR) Fail("read", path);
    if (count > 0) filled += static_cast<size_t>(count);
  }
  return filled;
}

void WriteAll(int descriptor, std::string_view bytes, std::string_view path) {
  while (!bytes.empty()) {
    // The system may take only a part of the bytes, so what it took is cut off and the rest is
    // offered again.
    const ssize_t count = write(descriptor, bytes.data(), bytes.size());
    if (count < 0 && errno != EINTR) Fail("write", path);
    if (count > 0) bytes.remove_prefix(static_cast<size_t>(count));
  }
}

// A rename would put an ordinary file in the place of a device such as /dev/null. A missing path
// passes, and so does a folder, which is left for rename to judge.
void RefuseDevice(std::string_view path) {
  const auto status = TryStatus(path);
  if (status && !S_ISREG(status->st_mode) && !S_ISDIR(status->st_mode)) {
    throw IoError(Format("cannot write {0}: it is no ordinary file", path));
  }
}

// What root makes in a player's folder belongs to the player: after "sudo" the game must still run without it.
void GiveToOwnerOf(const std::string& folder, int descriptor) {
  if (geteuid() != 0) return;
  const auto status = TryStatus(folder.empty() ? "." : folder);
  // Some disks know no owners.
  if (status) std::ignore = fchown(descriptor, status->st_uid, status->st_gid);
}

// The recursion ends at a folder that exists or at an empty parent. For a/b/c.txt with neither
// folder there, a is made first and then a/b.
void CreateParent(std::string_view path) {
  if (const std::string parent = Paths::Directory(path); !parent.empty()) Files::CreateDirectories(parent);
}

}  // namespace

// Raises the same typed error that the system's own error number would, so callers cannot tell a
// hook's failure from a real one.
void CheckFileOperation(FileOperation operation, std::string_view path) {
  const std::lock_guard lock(hook_mutex);
  if (!current_hook || !current_hook->should_fail_(operation, path)) return;
  ++current_hook->failures_;
  Fail("use", path, current_hook->error_);
}

namespace {

template <class Walk>
std::vector<std::string> ListEntries(std::string_view directory, fs::file_type type) {
  CheckFileOperation(FileOperation::List, directory);
  const fs::path root = Native(directory);
  // Joining with an empty name adds a slash only where none is: "data" and "data/" both give 5,
  // and "data/a.txt" is cut to "a.txt".
  const size_t name_start = (root / "").native().size();
  std::vector<std::string> names;
  std::error_code error;
  for (Walk entry(root, error); !error && entry != Walk(); entry.increment(error)) {
    // An entry that is deleted during the walk counts as not wanted and does not end the listing.
    std::error_code vanished;
    // Unlike status(), these two take the type from the listing, and ask the system only about a link.
    const bool wanted =
        type == fs::file_type::regular ? entry->is_regular_file(vanished) : entry->is_directory(vanished);
    if (wanted) names.push_back(entry->path().native().substr(name_start));
  }
  if (error && !MeansMissing(error.value())) Fail("list", directory, error.value());
  std::ranges::sort(names);
  return names;
}

// Leaves a failed open to the caller, because TryRead treats a missing file as an answer and the
// others raise.
int OpenToRead(std::string_view path) {
  CheckFileOperation(FileOperation::Read, path);
  return open(Native(path).c_str(), O_RDONLY | O_CLOEXEC);
}

void Sync(std::string_view path, int (*wait_for)(int descriptor)) {
  CheckFileOperation(FileOperation::Write, path);
  // Opened for reading because a folder cannot be opened for writing, and waiting for the disk
  // does not need it.
  const int descriptor = open(Native(path).c_str(), O_RDONLY | O_CLOEXEC);
  if (descriptor < 0) Fail("write", path);
  const ScopeExit closer([&] { close(descriptor); });
  if (wait_for(descriptor) != 0) Fail("write", path);
}

}  // namespace

Bytes Files::Read(std::string_view path) {
  std::optional<Bytes> bytes = TryRead(path);
  // TryRead has already used up the reason, so it is given here outright.
  if (!bytes) Fail("read", path, ENOENT);
  return *std::move(bytes);
}

std::optional<Bytes> Files::TryRead(std::string_view path) {
  const int descriptor = OpenToRead(path);
  if (descriptor < 0 && MeansMissing(errno)) return std::nullopt;
  if (descriptor < 0) Fail("read", path);
  const ScopeExit closer([&] { close(descriptor); });
  struct stat status;
  if (fstat(descriptor, &status) != 0) Fail("read", path);
  // The size is only a hint: files of the system report none, and others may grow.
  Bytes bytes(Narrow<size_t>(status.st_size) + 1, '\0');
  size_t filled = 0;
  while ((filled += Fill(descriptor, std::span(bytes).subspan(filled), path)) == bytes.size()) {
    bytes.resize(filled * 2 + 4096);
  }
  bytes.resize(filled);
  return bytes;
}

std::string Files::ReadText(std::string_view path) { return std::string(Text::WithoutByteOrderMark(Read(path))); }

Bytes Files::ReadRange(std::string_view path, int64_t offset, size_t size) {
  const int descriptor = OpenToRead(path);
  if (descriptor < 0) Fail("read", path);
  const ScopeExit closer([&] { close(descriptor); });
  if (lseek(descriptor, Narrow<off_t>(offset), SEEK_SET) < 0) Fail("read", path);
  Bytes bytes(size, '\0');
  if (Fill(descriptor, bytes, path) != size) throw IoError(Format("cannot read {0}: it is too short", path));
  return bytes;
}

void Files::ReadInPieces(std::string_view path, const std::function<void(std::string_view)>& take) {
  FileReader reader(path);
  // Left as it is, since clearing it takes longer than reading a small file.
  const auto buffer = std::make_unique_for_overwrite<char[]>(kPieceSize);
  while (const size_t count = reader.Read({buffer.get(), kPieceSize})) take({buffer.get(), count});
}

void Files::Write(std::string_view path, std::string_view bytes, WriteOptions options) {
  // If anything raises before Commit is through, the writer's destructor removes the draft and the
  // old file stays as it was.
  FileWriter writer(path, options);
  writer.Write(bytes);
  writer.Commit();
}

void Files::Append(std::string_view path, std::string_view bytes, bool owner_only) {
  CreateParent(path);
  CheckFileOperation(FileOperation::Write, path);
  // With O_APPEND the system puts each write at the current end, even when others add to the same
  // file.
  const auto open_with = [&](int flags) {
    return open(Native(path).c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC | flags, 0666);
  };
  // O_EXCL succeeds only if this call makes the file, so an existing file keeps its owner. The
  // second try still has O_CREAT, in case the file is deleted in between.
  int descriptor = open_with(O_EXCL);
  if (descriptor >= 0) {
    GiveToOwnerOf(Paths::Directory(path), descriptor);
  } else if (errno == EEXIST) {
    descriptor = open_with(0);
  }
  if (descriptor < 0) Fail("write", path);
  const ScopeExit closer([&] { close(descriptor); });
  // Done before the bytes go in, and for a file that already existed as well.
  if (owner_only && fchmod(descriptor, 0600) != 0) Fail("protect", path);
  WriteAll(descriptor, bytes, path);
}

void Files::Move(std::string_view from, std::string_view to) {
  CreateParent(to);
  RefuseDevice(to);
  CheckFileOperation(FileOperation::Move, to);
  if (rename(Native(from).c_str(), Native(to).c_str()) == 0) return;
  // A rename cannot cross from one file system to another (EXDEV); only then are the bytes copied.
  // The error is saved first because Format may change errno.
  if (const int error = errno; error != EXDEV) Fail(Format("move {0} to", from), to, error);
  // Keeps a private file private: mode 0600 has no group or other bits and gives true, 0644 gives
  // false. The source is deleted only after the copy is in place.
  Copy(from, to, {.owner_only = (Status(from).st_mode & (S_IRWXG | S_IRWXO)) == 0});
  Delete(from);
}

void Files::Copy(std::string_view from, std::string_view to, WriteOptions options) {
  FileWriter writer(to, options);
  // Each piece is a Write of its own for the failure hook, and an error in reading leaves the
  // target untouched.
  ReadInPieces(from, [&](std::string_view piece) { writer.Write(piece); });
  writer.Commit();
}

bool Files::Delete(std::string_view path) {
  CheckFileOperation(FileOperation::Delete, path);
  if (unlink(Native(path).c_str()) == 0) return true;
  if (!MeansMissing(errno)) Fail("delete", path);
  return false;
}

void Files::MakeWritable(std::string_view path) {
  std::error_code error;
  fs::permissions(Native(path), fs::perms::owner_write, fs::perm_options::add, error);
  if (error) Fail("make writable", path, error.value());
}

bool Files::Exists(std::string_view path) {
  const auto status = TryStatus(path);
  return status && S_ISREG(status->st_mode);
}

bool Files::DirectoryExists(std::string_view path) {
  const auto status = TryStatus(path);
  return status && S_ISDIR(status->st_mode);
}

int64_t Files::Size(std::string_view path) { return Status(path).st_size; }

int64_t Files::FreeSpace(std::string_view path) {
  // Climbs to the nearest path that exists: for /data/a/b with only /data there, it measures the
  // disk of /data. The root ends the climb.
  std::string existing = Paths::Absolute(path);
  while (existing != "/" && !TryStatus(existing)) existing = Paths::Directory(existing);
  std::error_code error;
  const fs::space_info space = fs::space(existing, error);
  if (error) Fail("measure the disk of", path, error.value());
  return Narrow<int64_t>(space.available);
}

void Files::CreateDirectories(std::string_view path) {
  if (DirectoryExists(path)) return;
  // No disk takes it, and each folder on the way takes some of the stack.
  if (path.size() >= PATH_MAX) Fail("create", path, ENAMETOOLONG);
  // The parents come first, since mkdir makes a single level.
  CreateParent(path);
  CheckFileOperation(FileOperation::CreateDirectory, path);
  const std::string folder = Native(path);
  // The error is kept at once because the DirectoryExists check below may overwrite errno.
  const int error = mkdir(folder.c_str(), 0777) == 0 ? 0 : errno;
  // Another thread or program may have been quicker.
  if (error && !DirectoryExists(path)) Fail("create", path, error);
  // A folder that somebody else made in the meantime keeps its owner.
  if (error) return;
  // O_NOFOLLOW keeps the change of owner from reaching the target of a link.
  const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
  GiveToOwnerOf(Paths::Directory(path), descriptor);
  close(descriptor);
}

bool Files::DeleteDirectory(std::string_view path) {
  if (!DirectoryExists(path)) return false;
  CheckFileOperation(FileOperation::Delete, path);
  std::error_code error;
  fs::remove_all(Native(path), error);
  if (error) Fail("delete", path, error.value());
  return true;
}

std::vector<std::string> Files::List(std::string_view directory) {
  return ListEntries<fs::directory_iterator>(directory, fs::file_type::regular);
}

std::vector<std::string> Files::ListDirectories(std::string_view directory) {
  return ListEntries<fs::directory_iterator>(directory, fs::file_type::directory);
}

std::vector<std::string> Files::ListRecursive(std::string_view directory) {
  return ListEntries<fs::recursive_directory_iterator>(directory, fs::file_type::regular);
}

void Files::SyncToDisk(std::string_view path) { Sync(path, fsync); }

void Files::SyncWholeDisk(std::string_view path) { Sync(path, syncfs); }

Files::FailureHook::FailureHook(ShouldFail should_fail, int error)
    : should_fail_(std::move(should_fail)), error_(error) {
  const std::lock_guard lock(hook_mutex);
  // Only the newest hook is asked. The destructor puts the previous one back, so hooks must be
  // destroyed in the reverse order of their making.
  previous_ = std::exchange(current_hook, this);
}

Files::FailureHook::FailureHook(int32_t nth_change)
    : FailureHook([left = nth_change](FileOperation operation, std::string_view) mutable {
        // Reads and listings return before the countdown. With 2, the first change leaves 1, the
        // second reaches 0 and fails, and later ones pass; for a file stored in one piece, that
        // second change is the Move.
        return operation != FileOperation::Read && operation != FileOperation::List && --left == 0;
      }) {}

Files::FailureHook::~FailureHook() {
  const std::lock_guard lock(hook_mutex);
  current_hook = previous_;
}

int32_t Files::FailureHook::Failures() const {
  const std::lock_guard lock(hook_mutex);
  return failures_;
}

FileReader::FileReader(std::string_view path) : path_(path), descriptor_(OpenToRead(path)) {
  if (descriptor_ < 0) Fail("read", path_);
}

FileReader::~FileReader() { close(descriptor_); }

size_t FileReader::Read(std::span<char> buffer) { return Fill(descriptor_, buffer, path_); }

// For ".123-4.draft" the writer is process 123. A name with no readable number counts as
// abandoned, and so do this process's own drafts, so ask before it starts writing there. Only
// ESRCH proves that a process is gone; a refusal for lack of rights means that it lives.
bool FileWriter::IsAbandonedDraft(std::string_view name) {
  if (!name.starts_with('.') || !name.ends_with(kDraftExtension)) return false;
  const auto writer = TryParse<pid_t>(Text::SplitOnce(name.substr(1), "-").first);
  // The signal 0 only asks for the process.
  return !writer || *writer == getpid() || (kill(*writer, 0) != 0 && errno == ESRCH);
}

FileWriter::FileWriter(std::string_view path, WriteOptions options) : path_(Native(path)), durable_(options.durable) {
  // Shared by all threads, so that two writers in one process never try the same number at once.
  static std::atomic<uint32_t> drafts = 0;
  CreateParent(path_);
  RefuseDevice(path_);
  // A name may be taken by what a crashed process with the same id left behind.
  do {
    // The draft lies in the target's own folder because the rename must stay within one file
    // system. Process 4242 writing saves/a.json might use saves/.4242-1.draft.
    draft_path_ = Paths::Combine(Paths::Directory(path_), Format(".{0}-{1}{2}", getpid(), ++drafts, kDraftExtension));
    descriptor_ = open(draft_path_.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, options.owner_only ? 0600 : 0666);
  } while (descriptor_ < 0 && errno == EEXIST);
  if (descriptor_ < 0) Fail("write", path_);
  GiveToOwnerOf(Paths::Directory(path_), descriptor_);
}

// The two members record how far the writer came: the descriptor is -1 after Finish, and the draft
// path is empty after Commit.
FileWriter::~FileWriter() {
  if (descriptor_ >= 0) close(descriptor_);
  if (!draft_path_.empty()) unlink(draft_path_.c_str());
}

// Must come before Finish or Commit, which give up the descriptor.
void FileWriter::Write(std::string_view bytes) {
  CheckFileOperation(FileOperation::Write, path_);
  WriteAll(descriptor_, bytes, path_);
}

void FileWriter::Finish() {
  // The bytes must reach the disk before the rename, or a power cut could leave the final name on
  // an incomplete file.
  if (durable_ && fdatasync(descriptor_) != 0) Fail("write", path_);
  // The descriptor is given up before the result is known, so the destructor cannot close a number
  // that another thread may have been handed since.
  if (close(std::exchange(descriptor_, -1)) != 0) Fail("write", path_);
}

void FileWriter::Commit() {
  if (descriptor_ >= 0) Finish();
  CheckFileOperation(FileOperation::Move, path_);
  if (rename(draft_path_.c_str(), path_.c_str()) != 0) Fail("write", path_);
  // Cleared only after the rename succeeds, so a failed Commit still has its draft removed by the
  // destructor.
  draft_path_.clear();
}

}  // namespace Engine
