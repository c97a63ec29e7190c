/*
 * Formats and raises the key errors out of line, so the table's header need not include errors.h.
 */
#include "platform/base/ordered_table.h"

#include "platform/base/errors.h"

namespace Engine {

void ThrowMissingKey(std::string_view key) { throw MissingKeyError(Format("the key '{0}' is not present", key)); }

void ThrowDuplicateKey(std::string_view key) { throw ArgumentError(Format("the key '{0}' is already present", key)); }

}  // namespace Engine
