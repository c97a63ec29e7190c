// What following an empty Ref raises.
#pragma once

#include <typeinfo>

#include "platform/base/errors.h"

namespace Engine {

class EmptyRefError : public NullReferenceError {
 public:
  EmptyRefError(std::string message, const std::type_info& object_type)
      : NullReferenceError(std::move(message)), object_type_(&object_type) {}

  // Of the object that was wanted.
  const std::type_info& ObjectType() const { return *object_type_; }

 private:
  const std::type_info* object_type_;
};

}  // namespace Engine
