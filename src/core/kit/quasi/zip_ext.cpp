#include "core/kit/quasi/zip_ext.h"

#include <unzip.h>

#include "core/kit/utilities/pools.h"
#include "platform/base/files.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

using namespace Engine;

namespace LumoKit::Quasi {
namespace {

constexpr unsigned kBufferBytes = 102'400;
constexpr int64_t kClosingRecordBytes = 22;

class ZipReader {
 public:
  explicit ZipReader(const std::string& path) : archive_(unzOpen64(path.c_str()), unzClose) {
    if (!Files::Exists(path)) throw FileNotFoundError("There is no archive " + path);
    // The library cannot open an archive without entries, which is only its closing record.
    if (Files::Size(path) == kClosingRecordBytes && Files::Read(path).starts_with("PK\5\6")) return;
    Check(archive_ && unzGetGlobalInfo64(archive_.get(), &info_) == UNZ_OK);
  }

  // Moves to the next entry, and gives its name.
  std::optional<std::string> Next() {
    if (visited_ == info_.number_entry) return std::nullopt;
    Check((visited_++ == 0 ? unzGoToFirstFile : unzGoToNextFile)(archive_.get()) == UNZ_OK);
    unz_file_info64 entry;
    Check(unzGetCurrentFileInfo64(archive_.get(), &entry, buffer_.data(), kBufferBytes, nullptr, 0, nullptr, 0) ==
          UNZ_OK);
    return buffer_.substr(0, entry.size_filename);
  }

  // The file appears only when the entry's checksum is right.
  void ExtractTo(const std::string& path) {
    Check(unzOpenCurrentFile(archive_.get()) == UNZ_OK);
    FileWriter file(path, {.durable = false});
    while (const int size = unzReadCurrentFile(archive_.get(), buffer_.data(), kBufferBytes)) {
      Check(size > 0);
      file.Write({buffer_.data(), static_cast<size_t>(size)});
    }
    Check(unzeof(archive_.get()) == 1 && unzCloseCurrentFile(archive_.get()) == UNZ_OK);
    file.Commit();
  }

 private:
  static void Check(bool sound) {
    if (!sound) throw FormatError("The zip archive is damaged");
  }

  std::unique_ptr<void, int (*)(unzFile)> archive_;
  unz_global_info64 info_{};
  uint64_t visited_ = 0;
  std::string buffer_ = std::string(kBufferBytes, '\0');
};

void Extract(const std::string& zip_file, const std::string& folder, std::vector<std::string>& files) {
  ZipReader reader(zip_file);
  Files::CreateDirectories(folder);
  while (const auto entry = reader.Next()) {
    // Some tools write backslashes, and then list no folders.
    const std::string name = Text::Replace(*entry, "\\", "/");
    if (name == "./") continue;  // The folder itself.
    const std::string path = Paths::Inside(folder, name);
    if (name.ends_with('/')) {
      Files::CreateDirectories(path);
      continue;
    }
    if (name == *entry && !Files::DirectoryExists(Paths::Directory(path))) {
      throw IoError("The archive lists no folder for " + name);
    }
    reader.ExtractTo(path);
    files.push_back(name);
  }
}

}  // namespace

bool ZipExt::Unziper::Unzip() {
  using Names = Match3::Core::ListPool<std::string>;
  const List<std::string> names = Names::Get();
  const ScopeExit give_back([&] { Names::Free(names); });
  try {
    Extract(zip_file_, to_directory_, *names);
    files_ = MakeList(*names);
    return true;
  } catch (const Engine::Error& error) {
    error_ = error.Message();
    return false;
  }
}

List<std::string> ZipExt::UnZipToDirectory(std::string zip_file, std::string to_directory) {
  Unziper unziper(std::move(zip_file), std::move(to_directory));
  return unziper.Unzip() ? unziper.UnzipedFiles() : nullptr;
}

}  // namespace LumoKit::Quasi
