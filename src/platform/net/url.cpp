/*
 * Splits, builds and escapes web addresses, leaving the splitting to libcurl's own parser.
 * TryParse runs its text through EscapeUrl first, as Transfer does before it hands an address to
 * libcurl, so both see the same form.
 */
#include "platform/net/url.h"

#include <memory>

#include <arpa/inet.h>
#include <curl/curl.h>

#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Engine {

std::optional<Url> Url::TryParse(std::string_view text) {
  const std::unique_ptr<CURLU, void (*)(CURLU*)> parsed(curl_url(), curl_url_cleanup);
  if (curl_url_set(parsed.get(), CURLUPART_URL, EscapeUrl(text).c_str(), 0) != CURLUE_OK) return std::nullopt;
  // The default-port flag makes an https address without a port report 443. A part that is absent
  // comes back as an empty string.
  const auto part = [&](CURLUPart which) {
    char* value = nullptr;
    curl_url_get(parsed.get(), which, &value, CURLU_DEFAULT_PORT);
    const std::string copy = value ? value : "";
    curl_free(value);
    return copy;
  };
  const std::string scheme = part(CURLUPART_SCHEME);
  // The qualifier is needed because Url::TryParse hides the free function here.
  const auto port = Engine::TryParse<uint16_t>(part(CURLUPART_PORT));
  if (!port || (scheme != "http" && scheme != "https")) return std::nullopt;
  return Url{scheme, part(CURLUPART_HOST), *port, part(CURLUPART_PATH), part(CURLUPART_QUERY)};
}

bool Url::IsLoopback() const {
  in_addr address{};
  // The top byte decides, so the whole 127 block counts, not just 127.0.0.1.
  if (inet_pton(AF_INET, host.c_str(), &address) == 1) return ntohl(address.s_addr) >> 24 == IN_LOOPBACKNET;
  return Text::EqualsIgnoreCase(host, "localhost") || host == "[::1]";
}

std::string Url::Authority() const {
  return port == (scheme == "https" ? 443 : 80) ? host : Format("{0}:{1}", host, port);
}

std::string BuildQuery(const QueryParameters& parameters) {
  std::vector<std::string> pairs;
  for (const auto& [name, value] : parameters) {
    pairs.push_back(Text::PercentEncode(name) + "=" + Text::PercentEncode(value));
  }
  return Text::Join("&", pairs);
}

// Plus signs become spaces before decoding, so an escaped plus survives: "a+b%2Bc" gives "a b+c".
// Of repeated names the first is kept.
QueryParameters ParseQuery(std::string_view query) {
  QueryParameters parameters;
  for (const std::string& pair : Text::Split(Text::Replace(query, "+", " "), "&", Text::Empties::Drop)) {
    const auto [name, value] = Text::SplitOnce(pair, "=");
    parameters.try_emplace(Text::PercentDecode(name), Text::PercentDecode(value));
  }
  return parameters;
}

// The percent sign is among the characters kept, so "%20" is not escaped twice, while a bare space
// becomes "%20".
std::string EscapeUrl(std::string_view url) { return Text::PercentEncode(url, "%:/?#[]@!$&'()*+,;="); }

std::optional<std::string> LocalPathOf(std::string_view url) {
  for (const std::string_view scheme : {"file://", "jar:file://"}) {
    if (url.starts_with(scheme)) return Text::PercentDecode(url.substr(scheme.size()));
  }
  return std::nullopt;
}

}  // namespace Engine
