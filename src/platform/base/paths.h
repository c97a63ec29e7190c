// Paths as text, with "/" between names. Nothing here looks at the disk.
#pragma once

#include <string>
#include <string_view>

namespace Engine::Paths {

// Joins with one "/". A name that starts with "/" still goes below the folder. For names from outside, see Inside.
std::string Combine(std::string_view folder, std::string_view name);
template <class... More>
std::string Combine(std::string_view folder, std::string_view name, std::string_view next, const More&... more) {
  return Combine(Combine(folder, name), next, more...);
}

// For "a/b.tar.gz" these give "a", "b.tar.gz", "b.tar", ".gz" and "a/b.tar".
std::string Directory(std::string_view path);
std::string FileName(std::string_view path);
std::string Stem(std::string_view path);
std::string Extension(std::string_view path);
std::string WithoutExtension(std::string_view path);

// Resolves "." and "..", and drops doubled and final slashes.
std::string Normalise(std::string_view path);
// Normalised, and from the working directory if it was relative.
std::string Absolute(std::string_view path);

// Whether `relative` names something below any folder that it is joined to: it is not empty or absolute, and has no
// ".." step, backslash or zero byte.
bool StaysInside(std::string_view relative);
// The same, and a single name.
bool IsPlainName(std::string_view name);
// Combines a folder with a path that came from a script, a file or the network; ArgumentError unless it stays inside.
std::string Inside(std::string_view folder, std::string_view relative);

}  // namespace Engine::Paths
