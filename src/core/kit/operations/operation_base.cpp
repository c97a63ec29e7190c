/*
 * Keeps the two records of a failure in step, the base operation's code and text and the KQError.
 * A code and text are made into a KQError, and a given KQError supplies its own code and JSON
 * text.
 */
#include "core/kit/operations/operation_base.h"

#include "platform/base/checked.h"
#include "platform/base/text.h"
#include "platform/reflect/type.h"

using namespace Engine;
using brisvanegame::KQError;

namespace Supports {
namespace {

std::string FullTypeName(const std::type_info& type) {
  const Type* described = FindDescribedType(type);
  return Text::Replace(described ? described->Name() : CppTypeName(type), "::", ".");
}

}  // namespace

void OperationBase::SetFailure(int32_t code, std::optional<std::string> info) {
  // Copies the text, because the next line moves it away.
  Operation::SetFailure(code, info);
  error_ = KQError::E(code, std::move(info));
}

void OperationBase::SetFailure(std::shared_ptr<KQError> error) { Fail("", std::move(error)); }

void OperationBase::SetFailure(const Operation& step, std::shared_ptr<KQError> error) {
  Fail(FullTypeName(typeid(step)) + " : ", std::move(error));
}

void OperationBase::Fail(std::string info_prefix, std::shared_ptr<KQError> error) {
  // The reference stays valid after the move below, which hands over the pointer and not the
  // object.
  const KQError& cause = Deref(error, "the error");
  Operation::SetFailure(cause.GetErrorCode(), info_prefix + cause.ToJsonString());
  error_ = std::move(error);
}

}  // namespace Supports
