/*
 * Hands a web address to an external program, once it is clear that it names no local file. A
 * living override receives the address instead, and each override remembers the one before it.
 */
#include "platform/base/browser.h"

#include <cctype>
#include <cstdlib>
#include <system_error>
#include <thread>
#include <utility>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/text.h"

namespace Engine {

namespace {

Browser::Override* current_override = nullptr;

bool HasSchemeOtherThanFile(std::string_view url) {
  // The first character that a scheme cannot contain must be the colon. "web:x" stops at 3 and
  // passes, while "/tmp/x" stops at 0 on a slash and fails.
  const size_t end = url.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789+-.");
  return end != url.npos && url[end] == ':' && std::isalpha(static_cast<unsigned char>(url[0])) &&
         !Text::EqualsIgnoreCase(url.substr(0, end), "file");
}

}  // namespace

void Browser::Open(const std::string& url) {
  // Checked ahead of the override, so that both routes refuse the same addresses.
  if (!HasSchemeOtherThanFile(url)) throw ArgumentError("the address could name a local file");
  if (current_override) return current_override->open_(url);

  const char* chosen = std::getenv("BROWSER");
  // An empty BROWSER counts as unset. Its value is taken whole as the program, not split into
  // arguments.
  std::string program = chosen && *chosen ? chosen : "xdg-open";
  std::string address = url;
  char* const arguments[] = {program.data(), address.data(), nullptr};
  pid_t child = 0;
  // The error is the return value here, not errno.
  if (const int error = posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ)) {
    throw IoError(Format("cannot start {0}: {1}", program, std::generic_category().message(error)));
  }
  // The browser may run for hours, and somebody must collect its exit.
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
}

Browser::Override::Override(std::function<void(const std::string&)> open)
    : open_(std::move(open)), previous_(std::exchange(current_override, this)) {}

// Overrides must end in the reverse order of their creation, or the pointer would be left on a
// dead one.
Browser::Override::~Override() { current_override = previous_; }

}  // namespace Engine
