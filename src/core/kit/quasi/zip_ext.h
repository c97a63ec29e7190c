// Extracts a zip archive into a folder. An entry that would land outside the folder fails the extraction, and so does a
// file whose folder is neither there nor listed before it. Files written before a failure stay. Main thread only.
#pragma once

#include <optional>
#include <string>

#include "platform/base/list.h"

namespace LumoKit::Quasi {

class ZipExt {
 public:
  class Unziper {
   public:
    Unziper(std::string zip_file, std::string to_directory)
        : zip_file_(std::move(zip_file)), to_directory_(std::move(to_directory)) {}

    bool Unzip();

    const std::string& ZipFilePath() const { return zip_file_; }
    const std::string& ToDirectory() const { return to_directory_; }
    // The names of the file entries, as stored and in order; null until an extraction has succeeded.
    Engine::List<std::string> UnzipedFiles() const { return files_; }
    const std::optional<std::string>& Error() const { return error_; }

   private:
    std::string zip_file_;
    std::string to_directory_;
    Engine::List<std::string> files_;
    std::optional<std::string> error_;
  };

  // The files, or null when it failed.
  static Engine::List<std::string> UnZipToDirectory(std::string zip_file, std::string to_directory);
};

}  // namespace LumoKit::Quasi
