/*
 * Puts a relative path under the source or build folder, both fixed when the tests are compiled.
 */
#include "tests/support/paths.h"

namespace Testing {

std::string SourcePath(std::string_view relative) { return LUMO_SOURCE_DIR "/" + std::string(relative); }
std::string BuildPath(std::string_view relative) { return LUMO_BINARY_DIR "/" + std::string(relative); }

}  // namespace Testing
