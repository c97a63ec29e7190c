// Digests, signatures and unguessable bytes. Results are raw bytes: Text::ToHex or Text::ToBase64 prints them.
#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

#include "platform/base/bytes.h"

struct evp_md_ctx_st;

namespace Engine {

// MD5 is for names and for peers that require it; it proves nothing about who made the bytes.
Bytes Md5(std::string_view bytes);
Bytes Sha256(std::string_view bytes);
Bytes HmacSha256(std::string_view key, std::string_view message);

// SHA-256 of bytes that arrive in pieces.
class Sha256Stream {
 public:
  Sha256Stream();
  void Add(std::string_view bytes);
  // Gives the digest and starts afresh.
  Bytes Finish();

 private:
  std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> context_;
};

// Compares secrets in a time that does not tell where they differ.
bool SecretsEqual(std::string_view a, std::string_view b);

// From the system's secure generator.
Bytes SecureRandomBytes(size_t count);
// A random UUID in lower case, with hyphens.
std::string NewGuid();

}  // namespace Engine
