/*
 * Raises the error for a call through an empty delegate.
 */
#include "platform/base/delegate.h"

#include "platform/base/errors.h"

namespace Engine {

void Detail::ThrowEmptyDelegate() { throw NullReferenceError("The callback is not set"); }

}  // namespace Engine
