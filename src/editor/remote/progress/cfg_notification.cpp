/*
 * Keeps a list of handlers under each message name and calls those whose argument type fits the
 * message. The header's templates reduce a handler to a type_info and an untyped body; Deliver
 * hands each fitting body to the sender's callback, which casts it back. The lists live in the
 * World, and Add clears out expired handlers as it goes.
 */
#include "editor/remote/progress/cfg_notification.h"

#include <algorithm>
#include <string>
#include <vector>

#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/ordered_map.h"
#include "platform/scene/world.h"

namespace Match3Editor {

using namespace Engine;

namespace {

struct Handler {
  // Compares the type_info objects by value, as one type may have several at different addresses.
  bool operator==(const Handler& other) const { return *argument == *other.argument && body->SameAs(*other.body); }

  const std::type_info* argument;
  std::shared_ptr<DelegateBody> body;
};

struct CfgBusState {
  OrderedMap<std::string, std::vector<Handler>> handlers;
};

auto& Handlers() { return World::Get<CfgBusState>().handlers; }

}  // namespace

void CfgNotification::Add(std::string_view name, const std::type_info& argument, const std::shared_ptr<Body>& body) {
  if (name.empty()) return Log::Warning("CfgNotification: 消息名称不能为空");
  if (!body) return Log::Warning(Format("CfgNotification: 消息 {0} 的处理器不能为 null", name));
  const Handler handler{&argument, body};
  std::vector<Handler>& list = Handlers()[name];
  std::erase_if(list, [](const Handler& entry) { return entry.body->Expired(); });
  if (std::ranges::find(list, handler) == list.end()) list.push_back(handler);
}

void CfgNotification::Remove(std::string_view name, const std::type_info& argument, const std::shared_ptr<Body>& body) {
  std::vector<Handler>* list = Handlers().TryGet(name);
  if (!list || !body) return;
  std::erase(*list, Handler{&argument, body});
  // The last handler takes the name with it, so no empty lists pile up.
  if (list->empty()) UnregisterAll(name);
}

void CfgNotification::UnregisterAll(std::string_view name) { Handlers().erase(name); }

void CfgNotification::Clear() { Handlers().clear(); }

void CfgNotification::Deliver(std::string_view name, const std::type_info& argument,
                              const std::function<void(Body&)>& call) {
  for (const Handler& handler : Handlers().GetOr(name)) {
    // Must come before the call: the callback casts the body without a check, and a wrong type
    // would be undefined behaviour.
    if (*handler.argument != argument) continue;
    try {
      call(*handler.body);
    } catch (const std::exception&) {
      Log::Error(
          Format("CfgNotification: 发送消息 {0} 时发生异常: {1}", name, DescribeError(std::current_exception())));
    }
  }
}

// Expired handlers stay in the list until the next Add for the name, so they are left out here.
int32_t CfgNotification::GetListenerCount(std::string_view name) {
  return static_cast<int32_t>(
      std::ranges::count_if(Handlers().GetOr(name), [](const Handler& handler) { return !handler.body->Expired(); }));
}

}  // namespace Match3Editor
