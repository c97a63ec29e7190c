#include "platform/net/curl_handles.h"

#include <memory>

#include "platform/base/errors.h"
#include "platform/net/certificate_handler.h"

namespace Engine {
namespace {

void InitialiseCurl() {
  static const CURLcode code = curl_global_init(CURL_GLOBAL_DEFAULT);
  CheckCurl(code);
}

template <class Handle>
Handle* Make(Handle* (*make)()) {
  InitialiseCurl();
  Handle* handle = make();
  if (!handle) CheckCurl(CURLE_FAILED_INIT);
  return handle;
}

}  // namespace

CURL* NewCurlHandle() {
  std::unique_ptr<CURL, void (*)(CURL*)> handle(Make(curl_easy_init), curl_easy_cleanup);
  CheckCurl(curl_easy_setopt(handle.get(), CURLOPT_NOSIGNAL, 1L));
  if (const auto roots = TrustedCertificatesFile()) {
    CheckCurl(curl_easy_setopt(handle.get(), CURLOPT_CAINFO, roots->c_str()));
    CheckCurl(curl_easy_setopt(handle.get(), CURLOPT_CAPATH, static_cast<const char*>(nullptr)));
  }
  return handle.release();
}

CURLM* NewCurlMultiHandle() { return Make(curl_multi_init); }

void CheckCurl(CURLcode code) {
  if (code != CURLE_OK) throw IoError(curl_easy_strerror(code));
}

}  // namespace Engine
