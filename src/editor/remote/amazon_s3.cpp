/*
 * Uploads objects to S3 storage with signed PUT requests. Launch registers the service if a host
 * is configured, and the constructor reads the address, bucket and account once. PostObject loads
 * a file and passes it on to PostObjectBytes, which hashes the content, signs the headers and
 * leaves Put to send the request and report through the callback.
 */
#include "editor/remote/amazon_s3.h"

#include "platform/base/clock.h"
#include "platform/base/deployment.h"
#include "platform/base/digest.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/net/handlers.h"
#include "platform/net/url.h"
#include "platform/net/web_request.h"
#include "platform/scene/task.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr std::string_view kContentType = "application/octet-stream";

// Takes its arguments by value, since it goes on after PostObjectBytes has returned.
Task<> Put(std::string key, std::shared_ptr<WebRequest> request, Action<bool> callback) {
  co_await request->Send();
  // Only 200 counts as stored, so another code is logged and reported as false even when the
  // request itself went through.
  const bool stored = request->ResponseCode() == 200;
  if (!stored) {
    Log::Error(Format("S3 - PostObject {0}, {1}", key,
                      request->Ok() ? ToText(request->ResponseCode()) : request->ErrorText()));
  }
  if (callback) callback(stored);
}

}  // namespace

// The host is tested before the constructor runs, because that asks for it without a fallback.
void AmazonS3::Launch() {
  if (LumoKit::Services::Retrieve<LumoKit::IOssService>() || !Deployment::TryHost("s3")) return;
  LumoKit::Services::Register<LumoKit::IOssService>(std::make_shared<AmazonS3>());
}

AmazonS3::AmazonS3()
    : endpoint_(Deployment::Host("s3")),
      bucket_(Deployment::String("s3.bucket")),
      account_{Deployment::Secret("s3AccessId"), Deployment::Secret("s3SecretKey"), Deployment::String("s3.region")} {}

void AmazonS3::PostObject(const std::string& key, const std::string& filepath, Action<bool> callback) {
  PostObjectBytes(key, Files::Read(filepath), std::move(callback));
}

void AmazonS3::PostObjectBytes(const std::string& key, Bytes content, Action<bool> callback) {
  // This encoded path is both signed and sent; the signature would not fit a different spelling.
  const std::string path = Text::PercentEncode("/" + bucket_ + "/" + key, "/");
  // The hash is taken here because the content is moved into the request below.
  HttpHeaders headers = {
      {"Host", Deref(Url::TryParse(endpoint_), "the address of the object storage").Authority()},
      {"Content-Type", std::string(kContentType)},
      {"X-Amz-Acl", "bucket-owner-full-control"},
      {"X-Amz-Content-Sha256", Text::ToHex(Sha256(content))},
      {"X-Amz-Date", Clock::UtcNow().ToString("yyyyMMdd'T'HHmmss'Z'")},
  };
  // Comes after the other headers are set, since the signature is made from them.
  headers.Set("Authorization", SignStorageRequest(account_, "PUT", path, headers));

  const auto request = WebRequest::Post(endpoint_ + path, std::move(content), std::string(kContentType));
  // Must be the method that was signed above.
  request->method = "PUT";
  request->headers = std::move(headers);
  // The signature is for this address alone.
  request->redirect_limit = 0;
  Put(key, request, std::move(callback));
}

}  // namespace Match3Editor
