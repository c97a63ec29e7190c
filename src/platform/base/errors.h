// The typed errors that the whole host raises. They are caught and logged at the edges: a frame callback, a task, a
// thread, a C callback. A further kind is one line:
//
//   LUMO_ERROR(DownloadError, Engine::IoError);
#pragma once

#include <exception>
#include <string>
#include <string_view>

namespace Engine {

class Error : public std::exception {
 public:
  explicit Error(std::string message, std::exception_ptr inner = nullptr);

  virtual std::string_view TypeName() const;
  const std::string& Message() const { return message_; }
  // The error that caused this one, if any.
  const std::exception_ptr& Inner() const { return inner_; }
  // "TypeName: message", then " ---> " and the same for each inner error.
  std::string ToString() const;

  const char* what() const noexcept override;

 private:
  std::string message_;
  std::exception_ptr inner_;
};

#define LUMO_ERROR(Name, Base)                                   \
  class Name : public Base {                                     \
    using Parent = Base;                                         \
                                                                 \
   public:                                                       \
    using Parent::Parent;                                        \
    std::string_view TypeName() const override { return #Name; } \
  }

LUMO_ERROR(ArgumentError, Error);
LUMO_ERROR(OutOfRangeError, Error);
LUMO_ERROR(InvalidOperationError, Error);
LUMO_ERROR(InvalidCastError, Error);
LUMO_ERROR(NullReferenceError, Error);
LUMO_ERROR(MissingKeyError, Error);
LUMO_ERROR(MissingMethodError, Error);
LUMO_ERROR(FormatError, Error);
LUMO_ERROR(OverflowError, Error);
LUMO_ERROR(TimeoutError, Error);
LUMO_ERROR(IoError, Error);
LUMO_ERROR(FileNotFoundError, IoError);

// These take anything that was thrown, ours or not, and give "" for no error.
std::string DescribeError(const std::exception_ptr& error);
std::string ErrorMessage(const std::exception_ptr& error);
std::string ErrorTypeName(const std::exception_ptr& error);

}  // namespace Engine
