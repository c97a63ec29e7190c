/*
 * Wraps OpenSSL's hashes, message signatures and random numbers. Results are raw bytes and not
 * hexadecimal text, except for NewGuid. Failures that the library reports go through Check and
 * become InvalidOperationError, so a half-made result is not returned.
 */
#include "platform/base/digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

// The library writes this many bytes without knowing the buffer's size, so the buffers for HMAC
// and the stream must be at least this long.
constexpr size_t kSha256Size = 32;

void Check(bool succeeded) {
  if (!succeeded) throw InvalidOperationError("the cryptography library failed");
}

uint8_t* Raw(Bytes& bytes) { return reinterpret_cast<uint8_t*>(bytes.data()); }

Bytes Digest(const EVP_MD* kind, std::string_view bytes) {
  // The size follows the algorithm: 16 bytes for MD5 and 32 for SHA-256.
  Bytes digest(static_cast<size_t>(EVP_MD_get_size(kind)), '\0');
  Check(EVP_Digest(bytes.data(), bytes.size(), Raw(digest), nullptr, kind, nullptr) == 1);
  return digest;
}

}  // namespace

Bytes Md5(std::string_view bytes) { return Digest(EVP_md5(), bytes); }
Bytes Sha256(std::string_view bytes) { return Digest(EVP_sha256(), bytes); }

Bytes HmacSha256(std::string_view key, std::string_view message) {
  Bytes signature(kSha256Size, '\0');
  // A null key would mean "the former key" to the library.
  Check(HMAC(EVP_sha256(), key.empty() ? "" : key.data(), Narrow<int>(key.size()),
             reinterpret_cast<const uint8_t*>(message.data()), message.size(), Raw(signature), nullptr) != nullptr);
  return signature;
}

Sha256Stream::Sha256Stream() : context_(EVP_MD_CTX_new(), EVP_MD_CTX_free) {
  Check(context_ && EVP_DigestInit_ex(context_.get(), EVP_sha256(), nullptr) == 1);
}

void Sha256Stream::Add(std::string_view bytes) {
  Check(EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size()) == 1);
}

// A finished context takes no more data until it is set up again, so the stream replaces itself
// with a new one and can then begin another digest.
Bytes Sha256Stream::Finish() {
  Bytes digest(kSha256Size, '\0');
  Check(EVP_DigestFinal_ex(context_.get(), Raw(digest), nullptr) == 1);
  *this = Sha256Stream();
  return digest;
}

// The sizes must match first, as the comparison reads a.size() bytes from both. Its time depends
// on that length and not on where the bytes differ.
bool SecretsEqual(std::string_view a, std::string_view b) {
  return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

Bytes SecureRandomBytes(size_t count) {
  Bytes bytes(count, '\0');
  Check(RAND_bytes(Raw(bytes), Narrow<int>(count)) == 1);
  return bytes;
}

std::string NewGuid() {
  Bytes bytes = SecureRandomBytes(16);
  bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);  // Version 4.
  bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);  // The standard variant.
  std::string text = Text::ToHex(bytes);
  // The positions count the dashes already put in, so they must stay in rising order. They split
  // the 32 digits into 8-4-4-4-12.
  for (const size_t at : {8, 13, 18, 23}) text.insert(at, "-");
  return text;
}

}  // namespace Engine
