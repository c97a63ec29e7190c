// Small conveniences on the engine's web requests, designer tweens and components.
#pragma once

#include "platform/base/bytes.h"
#include "platform/scene/task.h"

namespace Engine {
class Component;
class RectTransform;
class Transform;
class WebRequest;
}  // namespace Engine

namespace LumoKit {

class EngineExt {
 public:
  // Not sent yet; the reply is buffered.
  static std::shared_ptr<Engine::WebRequest> NewHttpPost(std::string url, std::string json);
  static std::shared_ptr<Engine::WebRequest> NewHttpPostBytes(std::string url, Engine::Bytes data);

  // An object without a designer tween is a NullReferenceError.
  static void TweenRestart(Engine::Transform& transform);
  static void TweenPlayBackwards(Engine::Transform& transform);
};

}  // namespace LumoKit

namespace Match3 {

struct ExtensionMethods {
  // Ends when a request that was sent does, however that went. In a coroutine, `co_await request->Send()` does the
  // same.
  static Engine::Task<> GetAwaiter(std::shared_ptr<Engine::WebRequest> request);
};

struct ComponentExtensions {
  // Empty for a component of a plain object.
  static Engine::Ref<Engine::RectTransform> rectTransform(const Engine::Component& component);
};

}  // namespace Match3
