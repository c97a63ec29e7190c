/*
 * Holds the parts of Notification that build its error messages, apart from the templates in the
 * header.
 */
#include "editor/model/bus/notification.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/ref.h"

namespace Match3Editor {

using namespace Engine;

// An empty std::any reports the type void, hence the separate word.
std::string Notification::BodyTypeName() const { return HasBody() ? CppTypeName(body_.type()) : "missing"; }

void Notification::ThrowWrongBody(const std::type_info& wanted) const {
  throw InvalidCastError(Format("the body of \"{0}\" is {1}, not {2}", name_, BodyTypeName(), CppTypeName(wanted)));
}

}  // namespace Match3Editor
