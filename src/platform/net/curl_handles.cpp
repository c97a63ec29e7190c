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

// Parsing the system's roots takes longer than a frame. libcurl keeps them from one connection of a multi handle to the
// next, but only if it has no folder of roots beside the file.
void TrustOneFile(CURL* handle) {
  const char* system_roots = nullptr;
  curl_easy_getinfo(handle, CURLINFO_CAINFO, &system_roots);
  const auto own_roots = TrustedCertificatesFile();
  if (!own_roots && !system_roots) return;
  CheckCurl(curl_easy_setopt(handle, CURLOPT_CAINFO, own_roots ? own_roots->c_str() : system_roots));
  CheckCurl(curl_easy_setopt(handle, CURLOPT_CAPATH, static_cast<const char*>(nullptr)));
}

}  // namespace

CURL* NewCurlHandle() {
  std::unique_ptr<CURL, void (*)(CURL*)> handle(Make(curl_easy_init), curl_easy_cleanup);
  CheckCurl(curl_easy_setopt(handle.get(), CURLOPT_NOSIGNAL, 1L));
  // Otherwise whoever ends a request that is still looking its host up waits for the system's resolver, which takes
  // many seconds when the name servers are silent. Its thread cleans up after itself.
  CheckCurl(curl_easy_setopt(handle.get(), CURLOPT_QUICK_EXIT, 1L));
  TrustOneFile(handle.get());
  return handle.release();
}

CURLM* NewCurlMultiHandle() { return Make(curl_multi_init); }

void CheckCurl(CURLcode code) {
  if (code != CURLE_OK) throw IoError(curl_easy_strerror(code));
}

}  // namespace Engine
