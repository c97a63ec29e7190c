#include "core/kit/network/network_service.h"

#include "core/kit/logging/lumo_log.h"
#include "core/kit/registry/service_object.h"
#include "platform/base/paths.h"
#include "platform/net/web_request.h"
#include "platform/scene/waits.h"

using namespace Engine;

namespace LumoKit {
namespace {

constexpr int32_t kLocalFailure = -1;

Task<> Report(std::shared_ptr<WebRequest> request, HttpResult result) {
  co_await request;
  if (request->Ok()) {
    LumoLog::DebugFormat("Response: succ, {0}", request->url);
    if (result) result(0, request->Data());
    co_return;
  }
  LumoLog::WarningFormat("Response: fail, {0}", request->url);
  const bool answered = request->Result() == WebResult::ProtocolError;
  if (result)
    result(answered ? request->ResponseCode() : static_cast<int32_t>(request->Result()), request->ErrorText());
}

int32_t DownloadCode(const HttpResponse& response) {
  if (response.result == WebResult::DataProcessingError) return kLocalFailure;
  if (response.result == WebResult::ConnectionError) {
    return static_cast<int32_t>(response.failure == TransportFailure::None ? TransportFailure::Unknown
                                                                           : response.failure);
  }
  return response.status == 200 ? 0 : response.status;
}

}  // namespace

void NetworkService::Launch(Ref<SceneObject> root) {
  ServiceObject<NetworkService>::Launch<ICoroutineService, IHttpService>("NetworkService", root);
}

void NetworkService::HttpGet(const std::string& url, HttpResult result) {
  Request(WebRequest::Get(url), std::move(result));
}

void NetworkService::HttpPost(const std::string& url, const Bytes& data, HttpResult result) {
  const auto body = data.empty() ? nullptr : std::make_shared<RawUploadHandler>(data);
  Request(std::make_shared<WebRequest>(url, "POST", std::make_shared<BufferDownloadHandler>(), body),
          std::move(result));
}

void NetworkService::Request(std::shared_ptr<WebRequest> request, HttpResult result) {
  StartCoroutine(Report(Deref(request, "the request").Send(), std::move(result)));
}

int32_t NetworkService::Download(const std::string& url, const std::string& filepath, std::function<bool()> cancelled) {
  LumoLog::DebugFormat("DownloadSync: {0} to {1}", url, filepath);
  try {
    const std::string folder = Paths::Directory(Paths::Absolute(filepath));
    if (!Files::DirectoryExists(folder)) throw FileNotFoundError("There is no folder " + folder);
    const HttpResponse response =
        Fetch({.url = url, .download = std::make_shared<FileDownloadHandler>(filepath)}, std::move(cancelled));
    if (!response.Ok()) LumoLog::Warning("DownloadSync failed: " + response.error);
    return DownloadCode(response);
  } catch (const Error& error) {
    LumoLog::Warning("DownloadSync failed: " + error.ToString());
    return kLocalFailure;
  }
}

}  // namespace LumoKit
