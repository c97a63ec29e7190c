/*
 * Builds the replies that several services need: JSON, redirects, and files with support for a
 * single byte range.
 */
#include "tools/servers/replies.h"

#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/regex.h"

namespace Servers {

using namespace Engine;

Reply JsonReply(const Json& document, int32_t status) {
  return {status, DumpJson(document), {{"Content-Type", "application/json"}}};
}

Reply Redirect(std::string_view location) { return {302, "", {{"Location", std::string(location)}}}; }

Reply FileReply(const Request& request, std::string_view folder, std::string_view relative) {
  const std::string path = Paths::Combine(folder, relative);
  // The path is checked before anything is read, and a path that leaves the folder gets the same
  // 404 as a missing file.
  if (!Paths::StaysInside(relative) || !Files::Exists(path)) return {404, "not found"};
  Bytes bytes = Files::Read(path);

  static const Regex one_range(R"(bytes=(\d+)-(\d*))");
  const auto range = one_range.MatchWhole(request.headers.Get("Range").value_or(""));
  // Other forms, such as "bytes=-5" or several ranges, do not match and get the whole file.
  if (!range) return {200, std::move(bytes)};
  const size_t first = TryParse<size_t>(range->Group(1)).value_or(SIZE_MAX);
  // An open or overlong end becomes the last byte: for 10 bytes, "bytes=4-" gives 4 to 9, which is
  // 6 bytes. For an empty file the subtraction wraps around, but the check below then refuses
  // every start.
  const size_t last = std::min(TryParse<size_t>(range->Group(2)).value_or(SIZE_MAX), bytes.size() - 1);
  if (first >= bytes.size() || last < first) return {416, "", {{"Content-Range", Format("bytes */{0}", bytes.size())}}};
  return {206,
          bytes.substr(first, last - first + 1),
          {{"Content-Range", Format("bytes {0}-{1}/{2}", first, last, bytes.size())}}};
}

}  // namespace Servers
