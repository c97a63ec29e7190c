/*
 * Computes the signature in three stages: the request is written out in a fixed text form, its
 * hash is put into a second text with the time and scope, and that text is signed with a key
 * derived from the secret. It keeps no state, so equal input gives an equal result.
 */
#include "platform/net/signature_v4.h"

#include <map>
#include <ranges>

#include "platform/base/digest.h"
#include "platform/base/errors.h"
#include "platform/base/text.h"

namespace Engine {

namespace {

constexpr std::string_view kAlgorithm = "AWS4-HMAC-SHA256";

// Only a missing header raises; an empty value passes.
std::string Required(const HttpHeaders& headers, std::string_view name) {
  if (auto value = headers.Get(name)) return *value;
  throw ArgumentError(Format("a signed request needs the header {0}", name));
}

}  // namespace

std::string SignStorageRequest(const StorageAccount& account, std::string_view method, std::string_view path,
                               const HttpHeaders& headers) {
  // Checks presence only. The value enters the signature through the loop below.
  Required(headers, "Host");
  // The map sorts the lower-case names, and both the header lines and the name list are read from
  // it, so they cannot disagree.
  std::map<std::string, std::string> sorted;
  for (const auto& [name, value] : headers) sorted[Text::ToLower(name)] = Text::Trim(value);
  std::string lines;
  for (const auto& [name, value] : sorted) lines += name + ":" + value + "\n";
  const std::string names = Text::Join(";", std::views::keys(sorted));
  // The empty line after the path stands for the absent query.
  const std::string request =
      Format("{0}\n{1}\n\n{2}\n{3}\n{4}", method, path, lines, names, Required(headers, "X-Amz-Content-Sha256"));

  const std::string time = Required(headers, "X-Amz-Date");
  // The first eight characters of the time are the day. The order matters twice: for the key chain
  // and for the scope.
  const std::vector<std::string> steps = {time.substr(0, 8), account.region, "s3", "aws4_request"};
  Bytes key = "AWS4" + account.secret_key;
  for (const std::string& step : steps) key = HmacSha256(key, step);

  const std::string scope = Text::Join("/", steps);
  const std::string to_sign = Format("{0}\n{1}\n{2}\n{3}", kAlgorithm, time, scope, Text::ToHex(Sha256(request)));
  return Format("{0} Credential={1}/{2}, SignedHeaders={3}, Signature={4}", kAlgorithm, account.access_id, scope, names,
                Text::ToHex(HmacSha256(key, to_sign)));
}

}  // namespace Engine
