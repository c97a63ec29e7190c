// The kit's HTTP client, and the owner of tasks that have none of their own. It adds no headers, time-outs, retries or
// queueing: each call is one request, at once. Stopping all its tasks abandons their requests without a callback.
#pragma once

#include <functional>

#include "core/kit/registry/service_interfaces.h"
#include "platform/scene/component.h"
#include "platform/scene/task.h"

namespace LumoKit {

class NetworkService final : public Engine::Component, public ICoroutineService, public IHttpService {
 public:
  // Makes and registers the service unless there is one, and places it under `root` if that is given.
  static void Launch(Engine::Ref<Engine::SceneObject> root = nullptr);

  Engine::TaskHandle StartCoroutine(const Engine::TaskHandle& routine) override {
    return Component::StartCoroutine(routine);
  }
  void StopCoroutine(const Engine::TaskHandle& handle) override { handle.Stop(); }
  void StopAllCoroutines() override { Component::StopAllCoroutines(); }

  void HttpGet(const std::string& url, HttpResult result) override;
  void HttpPost(const std::string& url, const Engine::Bytes& data, HttpResult result) override;
  void Request(std::shared_ptr<Engine::WebRequest> request, HttpResult result) override;
  int32_t DownloadSync(const std::string& url, const std::string& filepath) override { return Download(url, filepath); }

  // DownloadSync for a worker thread that may outlast the service. `cancelled` is asked at least once a second.
  static int32_t Download(const std::string& url, const std::string& filepath, std::function<bool()> cancelled = {});
};

}  // namespace LumoKit
