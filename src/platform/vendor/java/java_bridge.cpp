#include "platform/vendor/java/java_bridge.h"

#include <ctime>

#include "platform/base/text.h"
#include "platform/scene/world.h"
#include "platform/vendor/call_record.h"

namespace Engine {
namespace {

Value MillisecondsSinceBoot(const std::vector<Value>&) {
  timespec time{};
  if (clock_gettime(CLOCK_BOOTTIME, &time) != 0) throw JavaError("The system has no boot clock");
  return int64_t{time.tv_sec} * 1000 + time.tv_nsec / 1'000'000;
}

struct JavaSide {
  JavaSide() { Class("android.os.SystemClock")->Define("elapsedRealtime", MillisecondsSinceBoot); }

  std::shared_ptr<JavaObject> Class(const std::string& name) {
    auto& found = classes[name];
    if (!found) found = std::make_shared<JavaObject>(name);
    return found;
  }

  std::map<std::string, std::shared_ptr<JavaObject>> classes;
  CallRecord record;
};

}  // namespace

std::shared_ptr<JavaObject> JavaObject::Field(std::string_view name) const {
  const auto found = fields_.find(name);
  return found != fields_.end() ? found->second : nullptr;
}

Value JavaObject::Invoke(std::string_view method, const std::vector<Value>& arguments, bool wants_result) {
  World::Get<JavaSide>().record.Add(Format("{0}.{1}({2})", name_, method, Text::Join(", ", arguments)));
  if (const auto found = methods_.find(method); found != methods_.end()) return found->second(arguments);
  if (wants_result) throw JavaError(Format("{0}.{1} has no answer on this device", name_, method));
  return {};
}

std::shared_ptr<JavaObject> JavaBridge::Class(const std::string& name) { return World::Get<JavaSide>().Class(name); }

std::vector<std::string> JavaBridge::Calls() { return World::Get<JavaSide>().record.Calls(); }

}  // namespace Engine
