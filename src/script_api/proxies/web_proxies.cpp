/*
 * Turns an address into a flat file name by parsing it and deleting the characters outside a small
 * allowed set, path separators included.
 */
#include "script_api/proxies/web_proxies.h"

#include "platform/base/errors.h"
#include "platform/base/regex.h"
#include "platform/base/text.h"
#include "platform/net/url.h"

using namespace Engine;

namespace Match3::Lua::Proxy {
namespace {

Url ParseAbsolute(std::string_view text) {
  if (const auto url = Url::TryParse(EscapeUrl(text))) return *url;
  if (const auto path = LocalPathOf(text)) return {.path = *path};
  throw FormatError(Format("\"{0}\" is not an absolute address", text));
}

}  // namespace

std::string SystemInvokeProxy::UriToLocalFile(std::string_view url) {
  // Decoding comes before the filter: "/a/b%20c.png" becomes "abc.png", where an undecoded "%20"
  // would leave its "20" behind.
  static const Regex ReUriToLocalFile(R"([^\w_.])");
  return ReUriToLocalFile.Replace(Text::PercentDecode(ParseAbsolute(url).path), "");
}

std::string SystemInvokeProxy::UriToLocalFileFull(std::string_view url) {
  static const Regex ReUriToLocalFileFull(R"(\W)");
  const Url parsed = ParseAbsolute(url);
  // Full stops go too: "/a/b.png?v=2" becomes "abpngv2".
  return ReUriToLocalFileFull.Replace(parsed.path + parsed.query, "");
}

}  // namespace Match3::Lua::Proxy
