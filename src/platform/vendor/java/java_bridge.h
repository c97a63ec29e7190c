// The way to the Java side of an Android build. There is none here: every call is recorded, and is answered by what the
// host has defined in that side's place. Only android.os.SystemClock is defined from the start. Main thread only.
//
//   JavaBridge::Class(activity)->Call("ShowFaq", {id});
//   const auto milliseconds = JavaBridge::Class("android.os.SystemClock")->Call<int64_t>("elapsedRealtime");
#pragma once

#include <map>

#include "platform/base/errors.h"
#include "platform/reflect/convert.h"

namespace Engine {

LUMO_ERROR(JavaError, Error);

// An instance, or a class with its static members.
class JavaObject {
 public:
  using Method = Delegate<Value(const std::vector<Value>& arguments)>;

  explicit JavaObject(std::string name) : name_(std::move(name)) {}

  // A method that is not defined does nothing, and is a JavaError for a caller that wants a result.
  template <class R = void>
  R Call(std::string_view method, const std::vector<Value>& arguments = {}) {
    [[maybe_unused]] const Value result = Invoke(method, arguments, !std::is_void_v<R>);
    if constexpr (!std::is_void_v<R>) return FromValue<R>(result);
  }
  // Null when the field holds nothing.
  std::shared_ptr<JavaObject> Field(std::string_view name) const;

  void Define(std::string name, Method method) { methods_[std::move(name)] = std::move(method); }
  void SetField(std::string name, std::shared_ptr<JavaObject> value) { fields_[std::move(name)] = std::move(value); }

 private:
  Value Invoke(std::string_view method, const std::vector<Value>& arguments, bool wants_result);

  std::string name_;
  std::map<std::string, Method, std::less<>> methods_;
  std::map<std::string, std::shared_ptr<JavaObject>, std::less<>> fields_;
};

class JavaBridge {
 public:
  // Never null, and the same for the same name.
  static std::shared_ptr<JavaObject> Class(const std::string& name);
  // The latest calls, such as "vibrator.play(3)".
  static std::vector<std::string> Calls();
};

}  // namespace Engine
