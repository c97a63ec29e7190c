// Where every libcurl handle is made, so that all connections trust the same roots. Each function raises IoError.
#pragma once

#include <curl/curl.h>

namespace Engine {

// Safe on any thread: it raises no signals. The caller cleans it up.
CURL* NewCurlHandle();
CURLM* NewCurlMultiHandle();

void CheckCurl(CURLcode code);

}  // namespace Engine
