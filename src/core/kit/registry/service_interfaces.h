// The kit's services, as Services hands them out. Their callbacks run on the main thread.
#pragma once

#include <memory>
#include <string>

#include "core/kit/registry/services.h"
#include "platform/base/bytes.h"
#include "platform/base/delegate.h"
#include "platform/base/list.h"

namespace Engine {
class TaskHandle;
class WebRequest;
}  // namespace Engine

namespace LumoKit {

class IOperation;

class IOperationService : public virtual IService {
 public:
  // Calls the operation's Start before it returns.
  virtual void StartOperation(std::shared_ptr<IOperation> operation) = 0;
};

// An owner for tasks that have no component of their own.
class ICoroutineService : public virtual IService {
 public:
  virtual Engine::TaskHandle StartCoroutine(const Engine::TaskHandle& routine) = 0;
  virtual void StopCoroutine(const Engine::TaskHandle& handle) = 0;
  virtual void StopAllCoroutines() = 0;
};

// Code 0 with the response's bytes; or else the HTTP status or the request's result code, with the error's text.
using HttpResult = Engine::Action<int32_t /*code*/, const Engine::Bytes& /*data*/>;

// A result comes once, and never inside the call.
class IHttpService : public virtual IService {
 public:
  virtual void HttpGet(const std::string& url, HttpResult result) = 0;
  // The body is text or bytes alike; an empty one is not sent.
  virtual void HttpPost(const std::string& url, const Engine::Bytes& data, HttpResult result) = 0;
  virtual void Request(std::shared_ptr<Engine::WebRequest> request, HttpResult result) = 0;
  // Blocks, and may be called on any thread. Gives 0 for the status 200; otherwise the status, the TransportFailure, or
  // -1 when the file cannot be written.
  virtual int32_t DownloadSync(const std::string& url, const std::string& filepath) = 0;
};

class INetworkStateService : public virtual IService {
 public:
  using Listener = Engine::Action<int32_t /*state_code*/>;

  virtual int32_t StateCode() const = 0;
  virtual bool Connected() const = 0;
  // A listener is given the new state's code. The result is its id.
  virtual int32_t AddStateChangeListener(Listener listener) = 0;
  virtual void RemoveStateChangeListener(int32_t listener_id) = 0;
  virtual void RemoveStateChangeListener(const Listener& listener) = 0;
};

class IProfilingService : public virtual IService {
 public:
  virtual double FrameTime() const = 0;
  virtual double FPS() const = 0;
  virtual double GCMemory() const = 0;
  virtual double SystemMemory() const = 0;
  virtual int32_t Batches() const = 0;
  virtual int32_t SetPassCalls() const = 0;
  virtual std::string StatsText() const = 0;
  virtual bool Toggle() = 0;
};

// Object storage. The level editor provides it; during normal play there is none.
class IOssService : public virtual IService {
 public:
  using ListResult = Engine::Action<bool /*ok*/, Engine::List<std::string> /*keys*/>;

  virtual void ListObjects(const std::string& prefix, ListResult callback) = 0;
  virtual void PostObject(const std::string& key, const std::string& filepath,
                          Engine::Action<bool /*ok*/> callback) = 0;
  // The same for content that is in memory.
  virtual void PostObjectBytes(const std::string& key, Engine::Bytes content, Engine::Action<bool /*ok*/> callback) = 0;
};

}  // namespace LumoKit
