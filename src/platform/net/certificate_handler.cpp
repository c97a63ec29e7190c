#include "platform/net/certificate_handler.h"

#include <memory>

#include <openssl/ssl.h>
#include <openssl/x509_vfy.h>

#include "platform/base/bytes.h"
#include "platform/base/deployment.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"

namespace Engine {
namespace {

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

thread_local X509_STORE_CTX* handshake = nullptr;

Bytes ToDer(X509* certificate) {
  Bytes der(Narrow<size_t>(i2d_X509(certificate, nullptr)), '\0');
  auto* out = reinterpret_cast<uint8_t*>(der.data());
  i2d_X509(certificate, &out);
  return der;
}

int VerifyHandshake(X509_STORE_CTX* check, void* handler) {
  if (X509_verify_cert(check) != 1) return 0;
  bool accepted = false;
  handshake = check;
  CatchAndLog([&] {
    accepted = static_cast<CertificateHandler*>(handler)->ValidateCertificate(ToDer(X509_STORE_CTX_get0_cert(check)));
  });
  handshake = nullptr;
  if (!accepted) X509_STORE_CTX_set_error(check, X509_V_ERR_APPLICATION_VERIFICATION);
  return accepted ? 1 : 0;
}

// Parsing the system's roots takes longer than a frame, and a handshake has them at hand. Null when they cannot be
// read.
Owned<X509_STORE> TrustedRoots() {
  if (handshake) {
    X509_STORE* const roots = X509_STORE_CTX_get0_store(handshake);
    X509_STORE_up_ref(roots);
    return {roots, X509_STORE_free};
  }
  Owned<X509_STORE> roots(X509_STORE_new(), X509_STORE_free);
  const auto file = TrustedCertificatesFile();
  const int loaded =
      file ? X509_STORE_load_file(roots.get(), file->c_str()) : X509_STORE_set_default_paths(roots.get());
  if (loaded != 1) roots.reset();
  return roots;
}

}  // namespace

bool CertificateHandler::ValidateCertificate(std::string_view certificate) {
  const auto* der = reinterpret_cast<const uint8_t*>(certificate.data());
  const Owned<X509> leaf(d2i_X509(nullptr, &der, Narrow<long>(certificate.size())), X509_free);
  const Owned<X509_STORE> roots = TrustedRoots();
  const Owned<X509_STORE_CTX> check(X509_STORE_CTX_new(), X509_STORE_CTX_free);
  STACK_OF(X509)* const intermediates = handshake ? X509_STORE_CTX_get0_untrusted(handshake) : nullptr;
  return leaf && roots && check && X509_STORE_CTX_init(check.get(), roots.get(), leaf.get(), intermediates) == 1 &&
         X509_verify_cert(check.get()) == 1;
}

void CertificateHandler::Attach(ssl_ctx_st* connection) {
  SSL_CTX_set_cert_verify_callback(connection, VerifyHandshake, this);
}

std::optional<std::string> TrustedCertificatesFile() { return Deployment::TryString("trustedCertificates"); }

}  // namespace Engine
