// Text encryption with the deployment's key, request tokens and MD5 digests. Safe on any thread.
//
// A cipher text is the Base64 of a random 16-byte initialisation vector and then AES-CBC with PKCS#7 padding. It has no
// MAC: it hides a text, and does not prove that nobody changed it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/base/errors.h"

namespace LumoKit::Quasi {

LUMO_ERROR(CipherError, Engine::Error);

class CryptoUtility {
 public:
  using OptionalText = std::optional<std::string_view>;

  // The 32 bytes of "secrets.textKey". They must stay the same while files encrypted with them are to be read.
  static std::string KEY();

  // An absent or empty text is an ArgumentError; a bad cipher text is a FormatError or a CipherError.
  static std::string Encrypt(OptionalText plain_text);
  static std::string Decrypt(OptionalText cipher_text);
  // A key of 16, 24 or 32 bytes chooses AES-128, -192 or -256.
  static std::string AesToken(std::string_view text, std::string_view key);
  static std::string ReadAesToken(std::string_view token, std::string_view key);

  // With nothing to encrypt, the two writers leave the file as it is.
  static void WriteFileWithEncrypt(std::string_view dst_file, OptionalText text);
  static void EncryptLuaFile(std::string_view src_file, std::string_view dst_file);
  static std::string ReadFileWithDecrypt(std::string_view filename);

  // In lower-case hexadecimal; nothing for no input or no file. MD5String counts each non-ASCII character as "?".
  static std::optional<std::string> MD5Byte(OptionalText bytes);
  static std::optional<std::string> MD5String(OptionalText text);
  static std::optional<std::string> MD5File(std::string_view path);
};

}  // namespace LumoKit::Quasi
