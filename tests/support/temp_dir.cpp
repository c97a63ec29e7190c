/*
 * Owns a uniquely named folder under the system's temporary directory, from construction until
 * destruction. Paths given to its methods are taken relative to that folder.
 */
#include "tests/support/temp_dir.h"

#include <cstdlib>
#include <filesystem>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/paths.h"

namespace Testing {

TempDir::TempDir() : path_(std::filesystem::temp_directory_path() / "lumo-test-XXXXXX") {
  // mkdtemp replaces the six X's in place, so path_ holds the real name from here on.
  if (!mkdtemp(path_.data())) throw Engine::IoError("cannot create " + path_);
}

// Not through the file layer, which the test may have told to fail.
TempDir::~TempDir() {
  std::error_code ignored;
  // With an error code this reports failure without throwing, which a destructor must not do.
  std::filesystem::remove_all(path_, ignored);
}

std::string TempDir::Path(std::string_view relative) const { return Engine::Paths::Combine(path_, relative); }

std::string TempDir::Write(std::string_view relative, std::string_view bytes) const {
  Engine::Files::Write(Path(relative), bytes, {.durable = false});
  return Path(relative);
}

std::string TempDir::Read(std::string_view relative) const { return Engine::Files::Read(Path(relative)); }

}  // namespace Testing
