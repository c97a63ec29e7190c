/*
 * Adds the owner's write permission, leaves the other permission bits as they are, and turns a
 * failure into an IoError.
 */
#include "platform/base/file_permissions.h"

#include <filesystem>

#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Engine {

void MakeWritable(std::string_view path) {
  namespace fs = std::filesystem;
  std::error_code error;
  fs::permissions(path, fs::perms::owner_write, fs::perm_options::add, error);
  if (error) throw IoError(Format("Cannot make {0} writable: {1}", path, error.message()));
}

}  // namespace Engine
