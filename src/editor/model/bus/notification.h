// What travels on the editor's bus: a name, a body of any type, and a type string that the editor leaves empty.
#pragma once

#include <any>
#include <string>
#include <string_view>
#include <typeinfo>

namespace Match3Editor {

class Notification {
 public:
  Notification(std::string_view name, std::any body, std::string_view type)
      : name_(name), body_(std::move(body)), type_(type) {}

  const std::string& Name() const { return name_; }
  const std::string& Type() const { return type_; }
  bool HasBody() const { return body_.has_value(); }
  // For messages.
  std::string BodyTypeName() const;

  template <class T>
  bool BodyIs() const {
    return body_.type() == typeid(T);
  }

  // The body must be exactly a T; anything else, or none, is an InvalidCastError.
  template <class T>
  const T& Body() const {
    const T* body = std::any_cast<T>(&body_);
    if (!body) ThrowWrongBody(typeid(T));
    return *body;
  }

  // For a notification that may come without a body.
  template <class T>
  T BodyOr(T fallback = T()) const {
    return HasBody() ? Body<T>() : fallback;
  }

 private:
  [[noreturn]] void ThrowWrongBody(const std::type_info& wanted) const;

  std::string name_;
  std::any body_;
  std::string type_;
};

}  // namespace Match3Editor
