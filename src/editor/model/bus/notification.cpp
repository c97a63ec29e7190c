#include "editor/model/bus/notification.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/ref.h"

namespace Match3Editor {

using namespace Engine;

void Notification::ThrowWrongBody(const std::type_info& wanted) const {
  throw InvalidCastError(Format("the body of \"{0}\" is {1}, not {2}", name_,
                                HasBody() ? CppTypeName(body_.type()) : "missing", CppTypeName(wanted)));
}

}  // namespace Match3Editor
