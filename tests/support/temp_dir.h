// A fresh folder that goes away, with all that it holds, when the test ends.
#pragma once

#include <string>
#include <string_view>

namespace Testing {

class TempDir {
 public:
  TempDir();
  TempDir(const TempDir&) = delete;
  TempDir& operator=(const TempDir&) = delete;
  ~TempDir();

  const std::string& Path() const { return path_; }
  std::string Path(std::string_view relative) const;
  // Makes the folders on the way, and returns the file's full path.
  std::string Write(std::string_view relative, std::string_view bytes) const;
  std::string Read(std::string_view relative) const;

 private:
  std::string path_;
};

}  // namespace Testing
