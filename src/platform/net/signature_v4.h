// Signature Version 4, with which S3 object stores authenticate a request.
#pragma once

#include <string>
#include <string_view>

#include "platform/net/http.h"

namespace Engine {

struct StorageAccount {
  std::string access_id;
  std::string secret_key;
  std::string region;
};

// The Authorization header of a request without a query. `path` is as it is sent, with its escapes. All of `headers`
// are signed; they must include Host, X-Amz-Date and X-Amz-Content-Sha256, or it is an ArgumentError.
std::string SignStorageRequest(const StorageAccount& account, std::string_view method, std::string_view path,
                               const HttpHeaders& headers);

}  // namespace Engine
