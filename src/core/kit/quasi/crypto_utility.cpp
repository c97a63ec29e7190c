/*
 * Turns texts into encrypted tokens and back, and makes digests. Encrypt and Decrypt refuse an
 * empty text, fetch the deployment's key at each call and pass both to AesToken and ReadAesToken,
 * which also serve callers with a key of their own. Both directions end in Aes. The file functions
 * put FileUtility in front of or behind these steps, and an absent file travels on as an absent
 * text.
 */
#include "core/kit/quasi/crypto_utility.h"

#include <openssl/err.h>
#include <openssl/evp.h>

#include "core/kit/quasi/file_utility.h"
#include "platform/base/deployment.h"
#include "platform/base/digest.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

using namespace Engine;

namespace LumoKit::Quasi {
namespace {

constexpr size_t kBlock = 16;

enum class Direction { Decrypt, Encrypt };

const EVP_CIPHER* CipherFor(std::string_view key) {
  switch (key.size()) {
    case 16: return EVP_aes_128_cbc();
    case 24: return EVP_aes_192_cbc();
    case 32: return EVP_aes_256_cbc();
    // OpenSSL gets the key as a bare pointer without a length, so a wrong size must be stopped
    // here.
    default: throw CipherError(Format("An AES key has 16, 24 or 32 bytes, not {0}", key.size()));
  }
}

Bytes Aes(Direction direction, std::string_view key, std::string_view vector, std::string_view input) {
  const auto raw = [](std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); };
  const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  // Padding adds 1 to 16 bytes, so one spare block is enough: 20 bytes become 32, and 32 become
  // 48.
  Bytes output(input.size() + kBlock, '\0');
  auto* const out = reinterpret_cast<unsigned char*>(output.data());
  int body = 0, tail = 0;
  // The chain stops at the first step that fails. In decryption the final step checks the padding,
  // which is where a wrong key usually shows.
  const bool done = context &&
                    EVP_CipherInit_ex(context.get(), CipherFor(key), nullptr, raw(key), raw(vector),
                                      direction == Direction::Encrypt) &&
                    EVP_CipherUpdate(context.get(), out, &body, raw(input), Narrow<int>(input.size())) &&
                    EVP_CipherFinal_ex(context.get(), out + body, &tail);
  if (!done) {
    // Or the next TLS call on this thread would take the error for its own.
    ERR_clear_error();
    throw CipherError("The cipher failed: the key is wrong or the data is damaged");
  }
  output.resize(static_cast<size_t>(body + tail));
  return output;
}

std::string_view RequireText(CryptoUtility::OptionalText text, std::string_view name) {
  if (!text || text->empty()) throw ArgumentError(Format("{0} must not be empty", name));
  return *text;
}

}  // namespace

std::string CryptoUtility::KEY() {
  std::string key = Deployment::Secret("textKey");
  if (key.size() != 32) throw CipherError("The deployment setting secrets.textKey must have 32 characters");
  return key;
}

std::string CryptoUtility::Encrypt(OptionalText plain_text) {
  const std::string_view text = RequireText(plain_text, "plainText");
  return AesToken(text, KEY());
}

std::string CryptoUtility::Decrypt(OptionalText cipher_text) {
  const auto text = RequireText(cipher_text, "cipherText");
  return ReadAesToken(text, KEY());
}

std::string CryptoUtility::ReadAesToken(std::string_view token, std::string_view key) {
  const Bytes bytes = Text::FromBase64(token);
  // The least a token can hold is the 16-byte vector and one block, as padding fills a block even
  // for an empty text.
  if (bytes.size() < 2 * kBlock) throw CipherError("The cipher text is too short");
  return Aes(Direction::Decrypt, key, bytes.substr(0, kBlock), std::string_view(bytes).substr(kBlock));
}

std::string CryptoUtility::AesToken(std::string_view text, std::string_view key) {
  // A new vector each time makes two tokens of the same text differ. It is no secret and goes in
  // front: 5 bytes of text give 16 + 16 bytes, or 44 Base64 characters.
  const Bytes vector = SecureRandomBytes(kBlock);
  return Text::ToBase64(vector + Aes(Direction::Encrypt, key, vector, text));
}

void CryptoUtility::WriteFileWithEncrypt(std::string_view dst_file, OptionalText text) {
  if (text && !text->empty()) FileUtility::WriteString(dst_file, Encrypt(text));
}

void CryptoUtility::EncryptLuaFile(std::string_view src_file, std::string_view dst_file) {
  WriteFileWithEncrypt(dst_file, FileUtility::ReadString(src_file));
}

std::string CryptoUtility::ReadFileWithDecrypt(std::string_view filename) {
  return Decrypt(FileUtility::ReadString(filename));
}

std::optional<std::string> CryptoUtility::MD5Byte(OptionalText bytes) {
  // Only an absent input gives nothing; an empty one has a digest like any other.
  return bytes ? std::optional(Text::ToHex(Md5(*bytes))) : std::nullopt;
}

std::optional<std::string> CryptoUtility::MD5String(OptionalText text) {
  if (!text) return std::nullopt;
  std::string ascii;
  // Works on decoded characters and not on bytes, so "é" becomes one "?", and texts that differ
  // only in such characters share a digest.
  for (const char32_t character : Text::Decode(*text)) ascii += character < 0x80 ? static_cast<char>(character) : '?';
  return MD5Byte(ascii);
}

std::optional<std::string> CryptoUtility::MD5File(std::string_view path) {
  return MD5Byte(FileUtility::ReadAllBytes(path));
}

}  // namespace LumoKit::Quasi
