// Changes the process's working directory for as long as it lives, for code that writes beside it.
#pragma once

#include <filesystem>
#include <string>

namespace Testing {

class WorkingDirectory {
 public:
  // Makes the folder if need be.
  explicit WorkingDirectory(const std::string& folder) {
    std::filesystem::create_directories(folder);
    std::filesystem::current_path(folder);
  }
  WorkingDirectory(const WorkingDirectory&) = delete;
  WorkingDirectory& operator=(const WorkingDirectory&) = delete;
  ~WorkingDirectory() { std::filesystem::current_path(former_); }

 private:
  const std::filesystem::path former_ = std::filesystem::current_path();
};

}  // namespace Testing
