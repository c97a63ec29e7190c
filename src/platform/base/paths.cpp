/*
 * Joins paths and takes them apart by searching for slashes and dots; only Normalise and Absolute
 * rely on std::filesystem. Inside is Combine guarded by StaysInside, while Stem, WithoutExtension
 * and Extension build on one another, so a change to what counts as an extension reaches all
 * three.
 */
#include "platform/base/paths.h"

#include <algorithm>
#include <filesystem>

#include "platform/base/errors.h"
#include "platform/base/text.h"

namespace Engine::Paths {

std::string Combine(std::string_view folder, std::string_view name) {
  if (folder.empty()) return std::string(name);
  if (name.empty()) return std::string(folder);
  return std::string(Text::TrimEnd(folder, "/")).append("/").append(Text::TrimStart(name, "/"));
}

std::string Directory(std::string_view path) {
  const size_t slash = path.rfind('/');
  if (slash == std::string_view::npos) return {};
  // Keeps at least one character, so that "/a" gives the root "/" and not an empty text.
  return std::string(path.substr(0, std::max<size_t>(slash, 1)));
}

// Without a slash, npos + 1 wraps to 0 and the whole path is the name.
std::string FileName(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }

std::string Stem(std::string_view path) { return WithoutExtension(FileName(path)); }

std::string Extension(std::string_view path) {
  // Looking for both marks at once keeps a folder's dot out: "a.b/c" stops at the slash and has no
  // extension.
  const size_t mark = path.find_last_of("./");
  return std::string(mark != std::string_view::npos && path[mark] == '.' ? path.substr(mark) : "");
}

std::string WithoutExtension(std::string_view path) {
  return std::string(path.substr(0, path.size() - Extension(path).size()));
}

std::string Normalise(std::string_view path) {
  std::string normal = std::filesystem::path(path).lexically_normal();
  // lexically_normal turns "a/b/.." into "a/"; the size test spares the root.
  if (normal.size() > 1 && normal.ends_with('/')) normal.pop_back();
  return normal;
}

std::string Absolute(std::string_view path) {
  if (path.starts_with('/')) return Normalise(path);
  return Normalise((std::filesystem::current_path() / path).native());
}

bool StaysInside(std::string_view relative) {
  // The explicit length keeps the zero byte in the set.
  if (relative.starts_with('/') || relative.find_first_of(std::string_view("\\\0", 2)) != std::string_view::npos) {
    return false;
  }
  const std::vector<std::string> steps = Text::Split(relative, "/", Text::Empties::Drop);
  // Some step must be other than ".", which refuses "", "." and "./." but lets "a/./b" through.
  return std::ranges::count(steps, "..") == 0 && std::ranges::count(steps, ".") < std::ssize(steps);
}

bool IsPlainName(std::string_view name) { return StaysInside(name) && !Text::Contains(name, "/"); }

std::string Inside(std::string_view folder, std::string_view relative) {
  if (!StaysInside(relative)) throw ArgumentError(Format("the path \"{0}\" leaves its folder", relative));
  return Combine(folder, relative);
}

}  // namespace Engine::Paths
