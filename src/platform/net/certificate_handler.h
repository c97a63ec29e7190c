// A request's own check of the server's certificate. It comes on top of the checks of the chain and the host name, so
// it can refuse a server but never admit one.
#pragma once

#include <optional>
#include <string>
#include <string_view>

struct ssl_ctx_st;

namespace Engine {

class CertificateHandler {
 public:
  virtual ~CertificateHandler() = default;

  // Takes the certificate in DER form. Unless overridden: whether it is within its dates and leads to a trusted root,
  // by way of the intermediates that the server sent if this is called during a handshake.
  virtual bool ValidateCertificate(std::string_view certificate);

  // Has the handshakes of a connection ask this handler, which must outlive them.
  void Attach(ssl_ctx_st* connection);
};

// The deployment's own roots, which replace the system's.
std::optional<std::string> TrustedCertificatesFile();

}  // namespace Engine
