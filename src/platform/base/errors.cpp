/*
 * Keeps a message and a cause for each error, and turns anything that was thrown into text. The
 * functions that take an exception pointer hand a question to Ask, which rethrows to learn the
 * type and wraps a foreign exception in an Error. ToString and DescribeError call each other and
 * so walk the chain of causes.
 */
#include "platform/base/errors.h"

namespace Engine {
namespace {

std::string Ask(const std::exception_ptr& thrown, std::string (*question)(const Error&)) {
  // Rethrowing a null pointer is undefined, so "no error" is answered first.
  if (!thrown) return {};
  try {
    std::rethrow_exception(thrown);
  } catch (const Error& error) {
    return question(error);
  } catch (const std::exception& foreign) {
    return question(Error(foreign.what()));
  } catch (...) {
    return question(Error("unknown error"));
  }
}

}  // namespace

Error::Error(std::string message, std::exception_ptr inner) : message_(std::move(message)), inner_(std::move(inner)) {}

std::string_view Error::TypeName() const { return "Error"; }

std::string Error::ToString() const {
  std::string text = std::string(TypeName()) + ": " + message_;
  if (inner_) text += " ---> " + DescribeError(inner_);
  return text;
}

const char* Error::what() const noexcept { return message_.c_str(); }

std::string DescribeError(const std::exception_ptr& error) {
  return Ask(error, [](const Error& e) { return e.ToString(); });
}

std::string ErrorMessage(const std::exception_ptr& error) {
  return Ask(error, [](const Error& e) { return e.Message(); });
}

std::string ErrorTypeName(const std::exception_ptr& error) {
  return Ask(error, [](const Error& e) { return std::string(e.TypeName()); });
}

}  // namespace Engine
