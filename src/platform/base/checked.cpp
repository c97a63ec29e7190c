/*
 * Throws for the inline checks, so that the header with their templates does not need the
 * formatter.
 */
#include "platform/base/checked.h"

#include "platform/base/format.h"

namespace Engine {

void ThrowOutOfRange(int64_t index, size_t size) {
  throw OutOfRangeError(Format("index {0} is out of range: the count is {1}", index, size));
}

void ThrowNullReference(std::string_view what) { throw NullReferenceError(Format("{0} is null", what)); }

}  // namespace Engine
