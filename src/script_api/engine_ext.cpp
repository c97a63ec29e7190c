/*
 * Builds POST requests, drives an object's designer tween, waits for a request and finds a
 * component's rectangle transform.
 */
#include "script_api/engine_ext.h"

#include "platform/motion/tween/designer_tween.h"
#include "platform/net/web_request.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/waits.h"
#include "platform/ui/rect_transform.h"

using namespace Engine;

namespace LumoKit {

std::shared_ptr<WebRequest> EngineExt::NewHttpPost(std::string url, std::string json) {
  return WebRequest::Post(std::move(url), std::move(json), "application/json");
}

std::shared_ptr<WebRequest> EngineExt::NewHttpPostBytes(std::string url, Bytes data) {
  return WebRequest::Post(std::move(url), std::move(data));
}

void EngineExt::TweenRestart(Transform& transform) { transform.GetComponent<TweenAnimation>()->Restart(); }
void EngineExt::TweenPlayBackwards(Transform& transform) { transform.GetComponent<TweenAnimation>()->PlayBackwards(); }

}  // namespace LumoKit

namespace Match3 {

// The request is taken by value, so the coroutine's frame shares ownership of it while suspended;
// a reference could dangle.
Task<> ExtensionMethods::GetAwaiter(std::shared_ptr<WebRequest> request) { co_await request; }

Ref<RectTransform> ComponentExtensions::rectTransform(const Component& component) {
  // Casting the pointer gives null for another kind of transform, where casting the reference
  // would throw.
  return dynamic_cast<RectTransform*>(&component.GetTransform());
}

}  // namespace Match3
