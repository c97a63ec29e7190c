// What the scripts need round their web requests.
#pragma once

#include <string>

#include "platform/net/certificate_handler.h"

namespace Match3::Lua::Proxy {

// Accepts a certificate that is within its dates and leads to a trusted root. The request checks the host name as well.
class LuaCertificateHandler final : public Engine::CertificateHandler {};

// File names for downloads. Different addresses can give the same name. A text that is no absolute address is a
// FormatError.
class SystemInvokeProxy {
 public:
  // The word characters and full stops of the path.
  static std::string UriToLocalFile(std::string_view url);
  // The word characters of the path and the query.
  static std::string UriToLocalFileFull(std::string_view url);
};

}  // namespace Match3::Lua::Proxy
